using System.Numerics;

namespace Lumavo.AR;

/// <summary>In the camera view the screen shines as brightly as it can; it goes dark while the phone hangs at the visitor's side.</summary>
public sealed class DeviceRestingDetection : Singleton<DeviceRestingDetection>
{
    private const double BetweenChecks = 1, LeastRest = 1;
    private const float Tolerance = 0.5f;

    private Timer? checks;
    private double? isHangingSince;
    private bool isHanging, isSetting;

    /// <summary>What the visitor has chosen for all the rest of the day.</summary>
    private float brightnessAtStart;

    /// <summary>What the device feels while it hangs, in its own axes.</summary>
    public Vector3 landscapeVector = new(0, 1, -0.3f), portraitVector = new(0, 1, -0.3f);

    private static bool IsCameraOn => Global.Instance.arCalibrationManager.IsAREnabled;

    private Vector3 HangingVector => DetectDeviceOrientationChange.GetDeviceOrientation() == ScreenOrientation.LandscapeLeft ? landscapeVector : portraitVector;

    protected override void OnStarted()
    {
        Device.SleepTimeout = 0;
        brightnessAtStart = Sensors.Brightness;
        Sensors.BrightnessChanged += Remember;
        Global.Instance.arCalibrationManager.OnARChanged += FollowCamera;
        if (Global.Instance.settings.useRestDetection) checks = Timers.Every(0, BetweenChecks, LookIfItRests);
    }

    protected override void OnDestroyed()
    {
        Sensors.BrightnessChanged -= Remember;
        checks?.Abort();
    }

    protected override void OnQuit() => Global.Instance.firebaseHandler.AverageFPSAnalytics((float)(Clock.Frame / Math.Max(1, Clock.RealTime)));

    /// <summary>After every switch the phone counts as held.</summary>
    private void FollowCamera()
    {
        (isHanging, isHangingSince) = (false, null);
        Shine(IsCameraOn ? 1 : brightnessAtStart);
    }

    private void LookIfItRests()
    {
        if (!IsCameraOn) return;
        if (Vector3.Distance(Sensors.Acceleration, HangingVector) < Tolerance) isHangingSince ??= Clock.Time;
        else isHangingSince = null;
        bool rests = Clock.Time - isHangingSince > LeastRest;
        if (rests == isHanging) return;
        isHanging = rests;
        Shine(rests ? 0 : 1);
    }

    private void Shine(float brightness)
    {
        isSetting = true;
        Sensors.Brightness = brightness;
        isSetting = false;
    }

    private void Remember(float brightness)
    {
        if (!isSetting) brightnessAtStart = brightness;
    }
}
