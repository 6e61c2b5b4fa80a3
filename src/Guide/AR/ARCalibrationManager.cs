namespace Lumavo.AR;

/// <summary>Switches the camera view on and off and aligns its content with the place.</summary>
public sealed partial class ARCalibrationManager : Component
{
    /// <summary>After AR was switched on or off.</summary>
    public event Action? OnARChanged;

    /// <summary>A calibration method has succeeded, or none was needed.</summary>
    public event Action? OnCalibrationSuccess;

    /// <summary>The floor was found and planes are no longer searched.</summary>
    public event Action? OnPlaneDetectionDisabled;

    public bool isARPlaneDetected, isPlaneDetectionEnabled;

    /// <summary>The lowest plane seen since AR was switched on.</summary>
    public ArPlane? lowestGroundPlane;

    /// <summary>Whether AR is on; setting it switches.</summary>
    public bool IsAREnabled
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnARChanged.Raise();
        }
    }

    /// <summary>A calibration method is running.</summary>
    public bool IsCalibrating() => false;

    /// <summary>Whether the current station's content stands where it belongs.</summary>
    public bool IsCalibrated() => false;

    /// <summary>The way in: camera onboarding and permission first, then AR; once per camera start.</summary>
    public void StartAR() { }

    public void ResetARCalibration(bool focusLost, bool deleteScenes, bool hideScene) { }

    /// <summary>Counts as calibrated without a method.</summary>
    public void FakeARCalibration(bool setObjectsOriginToLowestGroundPlane) => OnCalibrationSuccess.Raise();

    public void EnablePlaneDetection() { }

    public void DisablePlaneDetection(bool keepInited) => OnPlaneDetectionDisabled.Raise();

    public void EnablePlaneDetectionTemporarily(float seconds) { }

    /// <summary>The position at the height of the lowest ground plane.</summary>
    public System.Numerics.Vector3 ForceToGroundPlane(System.Numerics.Vector3 position) => position;

    public void SetStationFromQR(StationRecord station) { }
}
