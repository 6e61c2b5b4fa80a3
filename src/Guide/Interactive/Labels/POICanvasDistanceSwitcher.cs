/*
 * Shows a point's name either on its canvas in the room or on a flat copy over the screen, by the
 * camera's distance. OnUpdate makes the copy when it is first needed, moves it to the point's
 * place, copies texts and colours over, and then checks what lies in the way. Enabled instances
 * stand in the static list Shown, which IsCrowded walks to let names give way to each other. For
 * that they read each other's distance, isNear and isReadable, as each one's last update left
 * them.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// A point's name stands in the room when the visitor is near. From farther off the first part of its canvas lies flat on
/// the screen instead, above the same place; that part should be a frame with the name in its middle.
/// </summary>
[Content("POICanvasDistanceSwitcher")]
public sealed partial class POICanvasDistanceSwitcher : Component
{
    private const float FadeSeconds = 0.25f;

    /// <summary>What is written to be read at arm's length needs larger letters on the screen.</summary>
    private const float Enlarged = 1.4f;

    [Setting] public ARPOISceneObjectBehaviour? ARPOISceneObjectBehaviour;

    /// <summary>
    /// Graphics of the sign and of its copy, paired by their order in the two trees.
    /// </summary>
    private readonly List<(Graphic From, Graphic To)> twins = [];
    private Canvas? _worldSpaceCanvasComponent, _screenSpaceCanvasComponent;
    private UiRect? _worldSpaceCanvasTransform, _screenSpaceContainerTransform;
    private CanvasGroup? _worldSpaceCanvasGroupComponent;
    private CanvasGroup? screenGroup;
    private ScreenCanvasPositioner? _screenCanvasPositioner;
    private Tween? fade;
    /// <summary>
    /// isReadable is where the fade is heading, not whether it has arrived.
    /// </summary>
    private bool isNear, isReadable;

    private bool IsOnScreen => _screenSpaceCanvasComponent is { IsDestroyed: false, Enabled: true };

    protected override void OnCreated()
    {
        _worldSpaceCanvasComponent = Node.Find<Canvas>(includeInactive: true);
        _worldSpaceCanvasTransform = _worldSpaceCanvasComponent?.Node.Rect;
        _worldSpaceCanvasGroupComponent = _worldSpaceCanvasComponent?.Node.Get<CanvasGroup>();
        _screenCanvasPositioner = new();
    }

    protected override void OnUpdate()
    {
        if (_worldSpaceCanvasTransform is not { } sign || !PlaceCamera.SeesScene || Surroundings.Camera is not { } camera) return;
        if (!_screenSpaceCanvasComponent.Exists()) CopyToScreen(_worldSpaceCanvasComponent!);
        if (_screenSpaceContainerTransform is not { } container) return;
        if (_worldSpaceCanvasGroupComponent is { Interactable: false })
        {
            ShowOnScreen(false);
            return;
        }
        distance = Vector3.Distance(camera.Node.Position, Node.Position);
        // Without a behaviour to ask, the threshold is 1.
        isNear = distance <= (ARPOISceneObjectBehaviour.OrNull()?.DistanceThreshold ?? 1);
        var place = _screenCanvasPositioner!.CalculateOnScreenPosition(sign.Node);
        ShowOnScreen(!isNear && place.Z > 0);
        if (!isNear) container.Node.Position = place;
        Resemble();
        // Measured after the copy has been moved and its text renewed, since the area of a far
        // name is read from the copy.
        var area = AreaFor(camera);
        bool isCovered = IsCovered(area, camera);
        // The sign in the room gives way only to what another point has opened; the name on the
        // screen also gives way to other names.
        _worldSpaceCanvasComponent!.Enabled = isNear && !isCovered;
        FadeTo(IsOnScreen && !isCovered && !IsCrowded(area, camera));
    }

    protected override void OnEnabled() => Shown.Add(this);

    protected override void OnDisabled()
    {
        // A disabled name must leave the list, or others would go on making way for it.
        Shown.Remove(this);
        ShowOnScreen(false);
    }

    private void CopyToScreen(Canvas sign)
    {
        var screen = sign.Node.Clone(sign.Node.Parent).SizedForDevice();
        screen.Name = sign.Node.Name + " on the screen";
        // The array is needed because destroying parts changes the children that are being walked.
        foreach (var part in screen.Children.Skip(1).ToArray()) part.DestroyNow();
        var canvas = _screenSpaceCanvasComponent = screen.Get<Canvas>()!;
        (canvas.Kind, canvas.SortOrder, canvas.Enabled) = (CanvasKind.Overlay, (int)CanvasOrder.Camera - 1, false);
        // Without a first part no container is set, and OnUpdate goes no further.
        if (screen.Children is not [var container, ..]) return;
        _screenSpaceContainerTransform = container.Rect;
        screenGroup = screen.GetOrAdd<CanvasGroup>();
        // With the pivot in the middle of the left edge, the name begins at the point's place and
        // runs to the right.
        container.Rect.Pivot = new(0, 0.5f);
        container.LocalScale = new(Enlarged);
        twins.AddRange(sign.Node.Children[0].FindAll<Graphic>(includeInactive: true).Zip(container.FindAll<Graphic>(includeInactive: true)));
    }

    private void ShowOnScreen(bool show)
    {
        if (!_screenSpaceCanvasComponent.Exists() || _screenSpaceCanvasComponent.Enabled == show) return;
        _screenSpaceCanvasComponent.Enabled = show;
        if (!show) return;
        _screenSpaceCanvasComponent.Node.OverCamera();
        // Divides out both scales that enlarge the container later. If Width were 840 and the
        // scale factor 2, it would get 300 units, and 300 * 1.4 * 2 is 840 again.
        _screenSpaceContainerTransform!.SetSize(Axis.Horizontal, ScreenCanvasPositioner.Width / _screenSpaceCanvasComponent.ScaleFactor / Enlarged);
        (screenGroup!.Alpha, isReadable) = (0, false);
    }

    private void FadeTo(bool show)
    {
        // OnUpdate calls this every time, so without this check the fade would start over at each
        // update.
        if (isReadable == show) return;
        isReadable = screenGroup!.BlocksInput = show;
        fade?.Kill();
        fade = screenGroup.FadeTo(show ? 1 : 0, FadeSeconds);
    }

    /// <summary>The name may change, and so may the colours of the sign.</summary>
    private void Resemble()
    {
        foreach (var (from, to) in twins)
        {
            to.Colour = from.Colour;
            // The cast holds because the copy was cloned from the sign, so partners are of the
            // same type.
            if (from is TextGraphic text) ((TextGraphic)to).Text = text.Text;
        }
    }
}
