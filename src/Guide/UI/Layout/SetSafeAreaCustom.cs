using System.Numerics;

namespace Lumavo.UI.Helpers;

/// <summary>Moves an element down by what the screen keeps free at its foot, so that it reaches the edge. Nothing here creates it.</summary>
public sealed class SetSafeAreaCustom : Component
{
    private UiRect? _rectTransform;
    private Vector2 _localPosition;
    private Rectangle lastSafeArea;

    protected override void OnEnabled() => DetectDeviceOrientationChange.Listen(RefreshSafeArea);

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(RefreshSafeArea);

    protected override void OnStarted()
    {
        if (!Node.HasRect)
        {
            Log.Error("RectTransform not found for " + Node.Name);
            Destroy();
            return;
        }
        _rectTransform = Node.Rect;
        _localPosition = _rectTransform.Anchored;
    }

    public void RefreshSafeArea()
    {
        if (lastSafeArea != Screen.SafeArea) ApplySafeArea();
    }

    public void ApplySafeArea()
    {
        if (_rectTransform is null) return;
        lastSafeArea = Screen.SafeArea;
        float scale = Node.Above<Canvas>()?.ScaleFactor ?? 1;
        _rectTransform.Anchored = _localPosition with { Y = _localPosition.Y - scale * lastSafeArea.Y };
    }
}
