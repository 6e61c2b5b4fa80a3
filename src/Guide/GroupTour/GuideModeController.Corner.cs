namespace Lumavo.UI.GuideMode;

// Where the edition allows it, five quick taps in the lower right corner make this device the group's host, and back.
public sealed partial class GuideModeController
{
    private const float CornerSize = 150;
    private const double QuickTap = 0.5;
    private const int Taps = 5;

    private int cornerTaps;
    private double lastCornerTap = double.NegativeInfinity;

    protected override void OnEnabled() => Fingers.Down += CountCornerTap;

    protected override void OnDisabled() => Fingers.Down -= CountCornerTap;

    private void CountCornerTap(Finger finger)
    {
        if (!Global.settings.allowPromotionMode || finger.Position.X < Screen.Width - CornerSize || finger.Position.Y > CornerSize) return;
        cornerTaps = Clock.RealTime - lastCornerTap < QuickTap ? cornerTaps + 1 : 1;
        lastCornerTap = Clock.RealTime;
        if (cornerTaps < Taps) return;
        cornerTaps = 0;
        TogglePromotionMode();
    }
}
