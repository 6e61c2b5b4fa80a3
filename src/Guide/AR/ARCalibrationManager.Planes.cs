using System.Numerics;

namespace Lumavo.AR;

// The floor: whether one was found, and how low it lies.
public sealed partial class ARCalibrationManager
{
    private const double TimeToSettle = 1;

    /// <summary>Metres within which the ground counts as one floor.</summary>
    private const float SameFloor = 20;

    /// <summary>The time that was given to learn the floor is over; more is learned only by the way.</summary>
    public event Action? OnPlaneDetectionDisabled;

    public event Action? OnLowestGroundPlaneUpdated;

    /// <summary>Once in the life of the program, soon after the camera has first found its way.</summary>
    public event Action? OnTrackingStabilized;

    public bool isARPlaneDetected, isPlaneDetectionEnabled, isARTrackingStable;

    /// <summary>The lowest plane seen around the visitor; its height is the floor's.</summary>
    public ArPlane? lowestGroundPlane;

    /// <summary>Every plane seen since AR was switched on, also those that have grown into others.</summary>
    public readonly List<ArPlane> detectedPlanes = [];

    private Timer? _planeDetectionRun;
    private ArTrackingState _oldTrackingState;

    public void EnablePlaneDetection()
    {
        if (!IsAREnabled || Rig.OrNull() is not { } rig) return;
        Logger.LogToUI(Logger.LogType.ARTracking, "enabling plane detection");
        StopListening(rig);
        rig.arPlaneManager.Changed += rig.PassOnPlanes;
        rig.arPlaneManagerPlanesChangedActions += OnPlanesChanged;
        rig.arPlaneManager.Enabled = true;
        isPlaneDetectionEnabled = true;
    }

    public void DisablePlaneDetection(bool keepInited)
    {
        if (isPlaneDetectionEnabled && IsAREnabled && Rig.OrNull() is { } rig)
        {
            Logger.LogToUI(Logger.LogType.ARTracking, "disabling plane detection");
            StopListening(rig);
            rig.arPlaneManager.Enabled = false;
        }
        // Without AR no floor is known, whatever the caller would keep.
        if (!keepInited || isPlaneDetectionEnabled && !IsAREnabled) isARPlaneDetected = false;
        isPlaneDetectionEnabled = false;
    }

    /// <summary>Unseen by the visitor, to learn the floor's height better; longer if no floor is known here yet, and as long as they are led.</summary>
    public void EnablePlaneDetectionTemporarily(float seconds) => LookForPlanes(seconds, () => OnPlaneDetectionDisabled.Raise());

    private void LookForPlanes(float seconds, Action whenOver)
    {
        if (!IsAREnabled) return;
        EnablePlaneDetection();
        Global.guideModeController.ShowPlanes(false);
        DropDetectionEnd();
        _planeDetectionRun = Timers.After(seconds, () =>
        {
            bool goesOn = lowestGroundPlane.Exists() && !IsAround(lowestGroundPlane) || Global.guidingSplineManager.GetTarget() is not null;
            if (goesOn) LookForPlanes(seconds, static () => { });
            else if (!IsFreePlacement && !EditToolbar.IsShown()) DisablePlaneDetection(keepInited: true);
            whenOver();
            if (!goesOn) Global.guideModeController.ShowPlanes(true);
        });
    }

    /// <summary>The position at the height of the lowest ground plane.</summary>
    public Vector3 ForceToGroundPlane(Vector3 position) =>
        lowestGroundPlane.Exists() ? position with { Y = lowestGroundPlane.Node.Position.Y } : position;

    /// <summary>The height of the floor beneath the position, else that of the nearest known one; none before any was seen.</summary>
    public float? FloorAt(Vector3 position)
    {
        ArPlane? floor = null;
        float nearest = float.PositiveInfinity;
        foreach (var plane in detectedPlanes)
        {
            if (!plane.Exists() || plane.Alignment != ArPlaneAlignment.HorizontalUp || LeastDistance(plane, position) > nearest) continue;
            float distance = plane.DistanceTo(position);
            // Under a bench the floor goes on.
            if (distance > nearest || distance == nearest && plane.Node.Position.Y >= floor!.Node.Position.Y) continue;
            (floor, nearest) = (plane, distance);
        }
        return floor?.Node.Position.Y;
    }

    /// <summary>Spares the exact look at most planes of a long way.</summary>
    private static float LeastDistance(ArPlane plane, Vector3 position)
    {
        var way = plane.Node.Position - position;
        return new Vector2(way.X, way.Z).Length() - plane.Size.Length();
    }

    private void StopListening(ARSetupManager rig)
    {
        rig.arPlaneManager.Changed -= rig.PassOnPlanes;
        rig.arPlaneManagerPlanesChangedActions -= OnPlanesChanged;
    }

    private void OnPlanesChanged(ArPlanesChange change)
    {
        if (change.Added.Count + change.Updated.Count == 0) return;
        if (!isARPlaneDetected) Logger.LogToUI(Logger.LogType.ARTracking, "detected a plane");
        isARPlaneDetected = true;
        Remember(change.Added);
        Remember(change.Updated);
        // Whoever hears of the floor may leave AR, which empties the list.
        for (int i = 0; i < detectedPlanes.Count; i++)
        {
            if (lowestGroundPlane.Exists() && !IsLower(detectedPlanes[i], lowestGroundPlane)) continue;
            lowestGroundPlane = detectedPlanes[i];
            OnLowestGroundPlaneUpdated.Raise();
        }
    }

    /// <summary>Whoever has climbed a hill with the camera open has left the floor at its foot.</summary>
    private static bool IsLower(ArPlane plane, ArPlane than) =>
        IsAround(plane) && (plane.Node.Position.Y < than.Node.Position.Y || !IsAround(than));

    private static bool IsAround(ArPlane plane)
    {
        var way = plane.Node.Position - Rig!.arCamera.Node.Position;
        return new Vector2(way.X, way.Z).Length() - plane.Size.Length() / 2 < SameFloor;
    }

    private void Remember(IReadOnlyList<ArPlane> planes)
    {
        foreach (var plane in planes)
        {
            if (detectedPlanes.Contains(plane)) continue;
            plane.DestroyOnRemoval = false;
            detectedPlanes.Add(plane);
        }
    }

    private void ForgetPlanes()
    {
        DisablePlaneDetection(keepInited: false);
        lowestGroundPlane = null;
        foreach (var plane in detectedPlanes) plane.DestroyOnRemoval = true;
        detectedPlanes.Clear();
    }

    private void DropDetectionEnd() => _planeDetectionRun?.Abort();

    private void WatchTracking()
    {
        if (_oldTrackingState == ArTrackingState.Tracking || OnTrackingStabilized is null) return;
        if (Rig.OrNull()?.arSessionComponent.TrackingState != ArTrackingState.Tracking) return;
        _oldTrackingState = ArTrackingState.Tracking;
        Timers.After(TimeToSettle, () => OnTrackingStabilized.Raise());
    }

    private void RememberStableTracking()
    {
        Logger.LogToUI(Logger.LogType.ARTracking, "tracking stabilized");
        isARTrackingStable = true;
    }
}
