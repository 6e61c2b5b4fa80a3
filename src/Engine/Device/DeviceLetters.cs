namespace Lumavo.Engine;

/// <summary>The device's own questions follow its letters as the app does.</summary>
internal sealed class DeviceLetters : Component, IUiComponent
{
    private const float Largest = 1.8f, LargestOnLowScreen = 1.2f, LeastHeight = 1500;

    /// <summary>A phone that is held across has room for few lines.</summary>
    public static bool HasLowScreen => Screen.Height / Screen.UnitScale < LeastHeight;

    private static float Scale => Math.Clamp(Device.FontScale, 1, HasLowScreen ? LargestOnLowScreen : Largest);

    protected override void OnEnabled()
    {
        Device.TextChanged += Follow;
        Follow();
    }

    protected override void OnDisabled() => Device.TextChanged -= Follow;

    private void Follow()
    {
        foreach (var text in Node.FindAll<TextGraphic>(includeInactive: true))
            (text.Enlargement, text.LeastWeight) = (Scale, Device.BoldText || Device.HighContrastText ? 700 : 0);
    }
}
