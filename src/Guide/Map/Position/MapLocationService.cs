using System.Collections;
using Lumavo.AR;

namespace Lumavo.Location;

/// <summary>Asks for the visitor's position and heading, smooths them, and says when they can't be had.</summary>
public sealed class MapLocationService : Component
{
    public delegate void LocationReading(out double longitude, out double latitude);

    private const float KeptHeading = 0.97f, MockAccuracy = 10, ToastDelay = 4;

    private readonly float _locationStartUpMaxTime = 30;

    public float desiredAccuracy = 5, updateDistance = 1;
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

    private Routine? startUp;

    public event Action<bool>? OnLocationPermissionDeniedChanged;
    public event Action? OnLocationInited;
    public event Action<(double x, double y)>? OnLocationChanged;
    public event Action<float>? OnCompassChanged;

    public bool LocationServicePermissionDenied
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            OnLocationPermissionDeniedChanged.Raise(value);
        }
    }

    private static bool IsAllowed => PermissionsManager.HasPermission(PermissionsManager.Permission.FineLocation);

    /// <summary>Once; whoever denies may still allow it later in the device's settings.</summary>
    public void TryStart()
    {
        if (isStarted) return;
        isStarted = true;
        (desiredAccuracyAtStart, updateDistanceAtStart) = (desiredAccuracy, updateDistance);
        TryStartLocationService();
    }
}
