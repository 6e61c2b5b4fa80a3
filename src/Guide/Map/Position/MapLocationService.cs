/*
 * Turns the device's position and heading into events for the rest of the program. TryStart
 * launches a routine that waits for permission, starts the device's service and waits for it to
 * run, while OnUpdate polls that same service every frame. Each poll goes through Watch for signal
 * and permission, then the compass, then the position, unless a mock supplies both readings.
 * Succeed and Fail end both paths: they set locationServiceStarted and
 * LocationServicePermissionDenied together, so that startup and Watch agree on what was last told.
 */
using System.Collections;

namespace Lumavo.Location;

/// <summary>Asks for the visitor's position and heading, smooths them, and says when they can't be had.</summary>
public sealed class MapLocationService : Component
{
    /// <summary>
    /// Longitude comes out first, as in GetLocation, whereas position holds the latitude in x. Both
    /// are doubles, so a swap would compile unnoticed.
    /// </summary>
    public delegate void LocationReading(out double longitude, out double latitude);

    private const float KeptHeading = 0.97f, MockAccuracy = 10, RetryInterval = 5, AdviceDelay = 4, AdviceTime = 10, Patience = 20;

    private readonly float _locationStartUpMaxTime = 30;

    public float desiredAccuracy = 5, updateDistance = 1;
    /// <summary>
    /// Snapshot of the pair above, taken by TryStart; StartLocationService reads the live pair, not
    /// this one.
    /// </summary>
    public float desiredAccuracyAtStart, updateDistanceAtStart;

    /// <summary>Metres.</summary>
    public float currentAccuracy;

    /// <summary>Degrees that the heading must change to be told.</summary>
    public float compassThreshold = 5;

    /// <summary>x is the latitude, y the longitude.</summary>
    public (double x, double y) position;

    public float trueHeading, previousHeading;
    public float lastCompassSin, lastCompassCos;
    public bool isStarted, isPositionInited, locationServiceStarted;

    public bool useMockGPS, disableMockInPublish = true, lockDisable;
    public (double x, double y) mockPosition;
    public float mockCompass;
    public float lastPositionChangedTime;

    /// <summary>Takes the place of the device's own reading.</summary>
    public LocationReading? OnGetLocation;

    private double triedAgainAt;
    private string? deniedToast;

    /// <summary>The satellites have been silent for so long that the visitor may be elsewhere by now.</summary>
    public bool IsSilent { get; private set; }

    public event Action? OnSilenceChanged;
    public event Action<bool>? OnLocationPermissionDeniedChanged;
    public event Action? OnLocationInited;
    public event Action<(double x, double y)>? OnLocationChanged;
    public event Action<float>? OnCompassChanged;

    public bool LocationServicePermissionDenied
    {
        get;
        private set
        {
            // Fail may run repeatedly while access stays denied; listeners hear only of a change.
            if (field == value) return;
            field = value;
            OnLocationPermissionDeniedChanged.Raise(value);
        }
    }

    private static Global Global => Global.Instance;

    private static bool IsAllowed => Global.permissionsManager.CheckPermission(PermissionsManager.Permission.FineLocation);

    /// <summary>Once; whoever denies may still allow it later in the device's settings.</summary>
    public void TryStart()
    {
        if (isStarted) return;
        TryStartLocationService();
        isStarted = true;
        (desiredAccuracyAtStart, updateDistanceAtStart) = (desiredAccuracy, updateDistance);
    }

    public void TryStartLocationService() => StartRoutine(StartOnceAllowed());

    public void StartLocationService(float? accuracy = null, float? distance = null) =>
        Engine.Location.Start(accuracy ?? desiredAccuracy, distance ?? updateDistance);

    /// <summary>
    /// Ends the polling and lets TryStart begin anew. isPositionInited stays set, so
    /// OnLocationInited isn't raised a second time.
    /// </summary>
    public void StopLocationService()
    {
        isStarted = false;
        Engine.Location.Stop();
    }

    public bool IsLocationServiceRunning() => Engine.Location.Status == LocationStatus.Running;

    public void GetLocation(out double longitude, out double latitude) => (longitude, latitude) = (position.y, position.x);

    public void GetLocationFromSensor(out double longitude, out double latitude)
    {
        var fix = Engine.Location.Fix;
        (longitude, latitude) = (fix.Longitude, fix.Latitude);
        // The worse of the two counts: 4 across and 9 in height gives 9.
        currentAccuracy = Math.Max(fix.VerticalAccuracy, fix.HorizontalAccuracy);
    }

    public void OnChangePosition()
    {
        if (!lockDisable) lastPositionChangedTime = (float)Clock.RealTime;
    }

    protected override void OnUpdate()
    {
        if (!isStarted) return;
        // Cleared every frame while disableMockInPublish is set, so a mock only takes effect with
        // that flag off.
        if (disableMockInPublish) useMockGPS = false;
        if (!useMockGPS)
        {
            Watch();
            if (!IsLocationServiceRunning()) return;
            ReadCompass();
        }
        else ReadMockCompass();
        ReadPosition();
    }

    private IEnumerator StartOnceAllowed()
    {
        // A client's page asks in its own welcome.
        if (!IsAllowed && !Global.settings.HasWebMap) AskForPermission();
        // Has no time limit, so a visitor who first refuses and allows it later still gets the
        // service started.
        yield return Wait.Until(() => IsAllowed);
        Global.infoOverlay.RemoveToast(deniedToast);
        yield return CheckLocationStartup();
    }

    /// <summary>Starts the device's service; what doesn't run after half a minute counts as denied.</summary>
    public IEnumerator CheckLocationStartup()
    {
        // Cleared first because Watch runs meanwhile: as long as it is false, Watch leaves a
        // failed start for this routine to report.
        locationServiceStarted = false;
        StartLocationService();
        double startedAt = Clock.RealTime;
        // Stopped counts as still starting, since the status may not have moved yet; Failed ends
        // the wait at once. A service that comes up after the time limit is still picked up by
        // Watch.
        yield return Wait.While(() =>
            Engine.Location.Status is LocationStatus.Stopped or LocationStatus.Initialising && Clock.RealTime - startedAt <= _locationStartUpMaxTime);
        if (IsLocationServiceRunning())
        {
            Logger.LogToConsole("Location service started successfully");
            Succeed();
            yield break;
        }
        Logger.LogToConsole("Location service init failed (or timed out)");
        Fail();
    }

    /// <summary>Nobody is asked again who has just said no in the introduction.</summary>
    private async void AskForPermission()
    {
        var answer = Permissions.StateOf(DevicePermission.Location) == PermissionState.Denied
            ? PermissionAnswer.Denied
            : await Global.permissionsManager.RequestPermission(PermissionsManager.Permission.FineLocation);
        // The component may be gone by the time the question is answered.
        if (answer == PermissionAnswer.Allowed || !this.Exists()) return;
        Fail();
        Timers.After(AdviceDelay, () =>
        {
            if (IsAllowed) return;
            var notices = Global.infoOverlay;
            const string advice = "Map.LocationDenied.Title";
            // A toast the location manager already has is reworded rather than joined by a second
            // one. The id is kept so that StartOnceAllowed can remove it.
            deniedToast = Global.currentLocationManager.gpsToast;
            if (deniedToast is null || !notices.UpdateToastIfExisting(deniedToast, advice, AdviceTime))
                notices.ShowTerm(advice, onShowComplete: id => deniedToast = id, timeout: AdviceTime);
            notices.LeadTo(deniedToast, Permissions.OpenSettings);
        });
    }

    /// <summary>Signal and permission come and go while the program runs.</summary>
    private void Watch()
    {
        // True only when flag and comparison disagree: a silence of 21 sets the flag and tells
        // once, 22 in the next frame tells nothing, and a drop to 0 clears it and tells again.
        if (IsSilent != Engine.Location.Silence > Patience)
        {
            IsSilent = !IsSilent;
            OnSilenceChanged.Raise();
        }
        if (IsLocationServiceRunning())
        {
            if (LocationServicePermissionDenied) Succeed();
            return;
        }
        if (Engine.Location.Status != LocationStatus.Failed) return;
        // Fail clears locationServiceStarted, so the loss of a running service is reported once
        // and not every frame.
        if (locationServiceStarted) Fail();
        if (!IsAllowed || Clock.RealTime - triedAgainAt < RetryInterval) return;
        triedAgainAt = Clock.RealTime;
        StartLocationService();
    }

    private void Succeed()
    {
        locationServiceStarted = true;
        LocationServicePermissionDenied = false;
    }

    private void Fail()
    {
        locationServiceStarted = false;
        LocationServicePermissionDenied = true;
        Messages.Get<LocationPermissionDeniedMsg>().Send();
    }

    private void ReadPosition()
    {
        var before = position;
        if (useMockGPS) (position, currentAccuracy) = (mockPosition, MockAccuracy);
        else
        {
            double longitude, latitude;
            if (OnGetLocation is { } reading) reading(out longitude, out latitude);
            else GetLocationFromSensor(out longitude, out latitude);
            position = (latitude, longitude);
        }
        bool isFirst = !isPositionInited;
        if (isFirst)
        {
            // Set before the event, so that handlers find flag and position in place. The first
            // reading also goes out as a change, even if it equals the initial (0, 0).
            isPositionInited = true;
            OnLocationInited.Raise();
        }
        if (position == before && !isFirst) return;
        // Stamped before listeners run. lockDisable holds back only this time, not the event.
        OnChangePosition();
        OnLocationChanged.Raise(position);
    }

    /// <summary>A slow mean of the heading as a direction, so that north is no jump.</summary>
    private void ReadCompass()
    {
        // Sine and cosine are averaged apart: 359 and 1 degrees meet at 0, where the plain numbers
        // would give 180. The result runs from -180 to 180, so west is -90.
        var (sine, cosine) = MathF.SinCos(float.DegreesToRadians(Engine.Location.TrueHeading));
        // KeptHeading is the share kept per sixtieth of a second, whatever the frame rate: 0.97 at
        // 60 frames a second, 0.97 squared or about 0.941 at 30.
        float kept = MathF.Pow(KeptHeading, Clock.RealDelta * 60);
        lastCompassSin = lastCompassSin * kept + sine * (1 - kept);
        lastCompassCos = lastCompassCos * kept + cosine * (1 - kept);
        float heading = float.RadiansToDegrees(MathF.Atan2(lastCompassSin, lastCompassCos));
        // previousHeading is the last heading told, not that of the last frame, so a slow turn
        // adds up until it passes the threshold.
        if (MathF.Abs(Angles.Difference(heading, previousHeading)) > compassThreshold)
        {
            previousHeading = heading;
            OnCompassChanged.Raise(heading);
        }
        trueHeading = heading;
    }

    private void ReadMockCompass()
    {
        // In AR the camera's turn about the vertical axis stands in for the compass. Without
        // smoothing or threshold, every change is told.
        if (Global.arCalibrationManager.IsAREnabled && Camera.Main is { } eye) mockCompass = Angles.From(eye.Node.Rotation).Y;
        if (mockCompass == trueHeading) return;
        trueHeading = mockCompass;
        OnCompassChanged.Raise(mockCompass);
    }
}
