namespace Lumavo.General;

/// <summary>Knows where the sun stands for the visitor, and warns when the camera is about to lose the place in the dark.</summary>
public sealed class SunController : Component
{
    /// <summary>Degrees above the horizon from which the camera sees enough.</summary>
    private const float LowestSun = 3;

    private string? _tooDarkNotificationId;

    public bool isBrightEnoughOutside { get; private set; } = true;

    /// <summary>Degrees clockwise from true north, and above the horizon.</summary>
    public float azimuth { get; private set; }

    public float altitude { get; private set; }

    private static Global Global => Global.Instance;

    /// <summary>The same direction between 0 and 360 degrees.</summary>
    public static float NormalizeAngle(float angle) => angle % 360 + (angle < 0 ? 360 : 0);

    public void UpdateSunLight()
    {
        var location = Global.currentLocationManager;
        var (height, heading) = SunPath.Of(Engine.Location.Moment, location.currentLatitude, location.currentLongitude);
        (altitude, azimuth) = ((float)height, (float)heading);
        isBrightEnoughOutside = altitude is > LowestSun and <= 90;
    }

    protected override void OnStarted() => Messages.Get<CheckDaylightMsg>().AddListener(CheckIfTooDark);

    protected override void OnDestroyed() => Messages.Get<CheckDaylightMsg>().RemoveListener(CheckIfTooDark);

    /// <summary>Before the place is found there is nothing to lose, so the question stays open.</summary>
    private void CheckIfTooDark()
    {
        var calibration = Global.arCalibrationManager;
        if (!calibration.IsAREnabled || !calibration.IsCalibrated())
        {
            if (AppStatus.Instance!.statusChecker is { } checker) checker.checkedForDaylight = false;
            return;
        }
        UpdateSunLight();
        if (isBrightEnoughOutside || Global.contentManager.isCurrentStationUsingFreePlacement || _tooDarkNotificationId is not null) return;
        _tooDarkNotificationId = "init";
        Global.infoOverlay.ShowTerm(
            "Popup.TooDark", Icon.Moon, id => _tooDarkNotificationId = id,
            customBackgroundColor: UI.Theme.Colour(ColorName.NotificationDarkColor));
        calibration.OnARChanged += TakeBack;
    }

    private void TakeBack()
    {
        Global.arCalibrationManager.OnARChanged -= TakeBack;
        Global.infoOverlay.RemoveToast(_tooDarkNotificationId);
        _tooDarkNotificationId = null;
    }
}
