namespace Lumavo.Engine;

/// <summary>The device's own questions follow its letters as the app does.</summary>
internal sealed class DeviceLetters : Component, IUiComponent
{
    private const float Largest = 1.8f;

    protected override void OnEnabled()
    {
        Device.TextChanged += Follow;
        Follow();
    }

    protected override void OnDisabled() => Device.TextChanged -= Follow;

    private void Follow()
    {
        foreach (var text in Node.FindAll<TextGraphic>(includeInactive: true))
            (text.Enlargement, text.LeastWeight) = (Math.Clamp(Device.FontScale, 1, Largest), Device.BoldText || Device.HighContrastText ? 700 : 0);
    }
}
