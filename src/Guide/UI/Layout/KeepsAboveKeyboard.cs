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

    /// <summary>
    /// Lifts a form until its button stands above a keyboard of that height, or lets it down again. On a low screen it stays
    /// so far down that one sees what one writes.
    /// </summary>
    public static void LiftAbove(this UiRect form, float keyboardHeight, Node button)
    {
        var field = form.Node.FindAll<TextField>().Find(static field => field.IsEditing);
        var lifted = form.Anchored;
        form.Anchored = default;
        float foot = Pointer.ScreenPoint(button, new(0, button.Rect.Local.Y)).Y;
        float room = field is null ? float.MaxValue : Screen.SafeArea.Top - Gap - Pointer.ScreenPoint(field.Node, new(0, field.Node.Rect.Local.Top)).Y;
        form.Anchored = lifted;
        float overlap = keyboardHeight > 0 ? MathF.Max(0, MathF.Min(room, keyboardHeight - MathF.Round(foot - Gap))) : 0;
        Tweens.Kill(form.Node);
        form.Node.AnchoredTo(new Vector2(0, overlap / (form.Node.Above<Canvas>()?.ScaleFactor ?? 1)), Device.KeyboardSeconds);
    }
}
