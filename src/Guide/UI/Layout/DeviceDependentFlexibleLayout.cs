/*
 * Picks one of four pairs of flexible width and height, by tablet or phone and by how the screen
 * is held, and writes it to the given layout element. It does so at each enabling and whenever the
 * detector reports a new screen size. Listening lasts from start to destruction, so a turn also
 * reaches the element while this component is disabled.
 */
namespace Lumavo.General;

/// <summary>Gives an element another share of its row or column on each kind of device, upright and lying. Nothing here creates it.</summary>
public sealed class DeviceDependentFlexibleLayout(LayoutElement _layoutElement) : Component
{
    public int portraitPhoneFlexibleHeight = 1, landscapePhoneFlexibleHeight = 1, portraitTabletFlexibleHeight = 1, landscapeTabletFlexibleHeight = 1;
    public int portraitPhoneFlexibleWidth = 1, landscapePhoneFlexibleWidth = 1, portraitTabletFlexibleWidth = 1, landscapeTabletFlexibleWidth = 1;

    protected override void OnEnabled() => Apply();

    protected override void OnStarted() => DetectDeviceOrientationChange.Listen(Apply);

    protected override void OnDestroyed() => DetectDeviceOrientationChange.Forget(Apply);

    private void Apply()
    {
        // With automatic orientation, 1200 by 800 counts as lying, and a square screen as upright.
        bool isLying = DetectDeviceOrientationChange.GetDeviceOrientation() != ScreenOrientation.Portrait;
        (_layoutElement.FlexibleWidth, _layoutElement.FlexibleHeight) = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet
            ? isLying ? (landscapeTabletFlexibleWidth, landscapeTabletFlexibleHeight) : (portraitTabletFlexibleWidth, portraitTabletFlexibleHeight)
            : isLying ? (landscapePhoneFlexibleWidth, landscapePhoneFlexibleHeight) : (portraitPhoneFlexibleWidth, portraitPhoneFlexibleHeight);
    }
}
