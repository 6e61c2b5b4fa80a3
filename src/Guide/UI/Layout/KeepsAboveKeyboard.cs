namespace Lumavo.UI;

/// <summary>Ends where the device's keyboard begins, while that is up.</summary>
public sealed class KeepsAboveKeyboard : Component, IUiComponent
{
    private float hidden;

    protected override void OnUpdate()
    {
        float height = MathF.Max(0, Device.KeyboardHeight - Screen.SafeArea.Y) / (Node.Above<Canvas>()?.ScaleFactor ?? 1);
        // Whoever presses a button closes the keyboard; the button mustn't leave the finger.
        if (height == hidden || height < hidden && Fingers.All.Count > 0) return;
        hidden = height;
        Node.Rect.Bottom = height;
    }
}
