namespace Lumavo.UI;

/// <summary>Takes an ornament away where the screen is too low for it, as on a turned phone.</summary>
public sealed class OnlyOnHighScreens(Node ornament) : Component
{
    private const float Enough = 1300;

    protected override void OnEnabled()
    {
        DetectDeviceOrientationChange.Listen(Apply);
        Apply();
    }

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(Apply);

    private void Apply() => ornament.Active = Screen.Height / Screen.UnitScale >= Enough;
}
