using System.Numerics;

namespace Lumavo.UI;

/// <summary>Ends where the device's keyboard begins, while that is up.</summary>
public sealed class KeepsAboveKeyboard : Component, IUiComponent
{
    protected override void OnEnabled()
    {
        Device.KeyboardHeightChanged += MakeRoom;
        Node.Rect.Bottom = HiddenBy(Device.KeyboardHeight);
    }

    protected override void OnDisabled()
    {
        Device.KeyboardHeightChanged -= MakeRoom;
        Tweens.Kill(this);
    }

    private void MakeRoom(float height)
    {
        Tweens.Kill(this);
        Tweens.To(this, () => Node.Rect.Bottom, now => Node.Rect.Bottom = now, HiddenBy(height), Device.KeyboardSeconds);
    }

    private float HiddenBy(float height) => MathF.Max(0, height - Screen.SafeArea.Y) / (Node.Above<Canvas>()?.ScaleFactor ?? 1);
}

public static class FormsAboveKeyboard
{
    private const float Gap = 25;

    /// <summary>Lifts a form until its button stands above a keyboard of that height, or lets it down again.</summary>
    public static void LiftAbove(this UiRect form, float keyboardHeight, Node button)
    {
        var lifted = form.Anchored;
        form.Anchored = default;
        float foot = Pointer.ScreenPoint(button, new(0, button.Rect.Local.Y)).Y;
        form.Anchored = lifted;
        float overlap = keyboardHeight > 0 ? MathF.Max(0, keyboardHeight - MathF.Round(foot - Gap)) : 0;
        Tweens.Kill(form.Node);
        form.Node.AnchoredTo(new Vector2(0, overlap / (form.Node.Above<Canvas>()?.ScaleFactor ?? 1)), Device.KeyboardSeconds);
    }
}
