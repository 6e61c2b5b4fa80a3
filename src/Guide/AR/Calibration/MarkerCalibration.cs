using System.Numerics;
using Lumavo.Scripts.AR.Calibration;

namespace Lumavo.General;

/// <summary>Takes the first print that the camera knows as the place of the station's content.</summary>
public sealed class MarkerCalibration : CalibrationMethodBase
{
    private ArImages? images;
    private bool _isCalibrating;

    public Action<CalibrationData>? onCalibrationComplete { get; private set; }

    /// <summary>The print that was taken last.</summary>
    public Node? currentMarkerTransform { get; private set; }

    public override bool IsAvailable() => AppStatus.Instance?.appUIState == AppStatus.AppUIState.AR;

    public override void BeginCalibration(Action<CalibrationData> callback)
    {
        Release();
        onCalibrationComplete = callback;
        Logger.LogToConsole("Start scanning for image markers");
        _isCalibrating = true;
        images = Global.Instance?.arSetupManager?.arTrackedImageManager;
        if (images is null) return;
        images.Changed += OnTrackedImagesChanged;
        images.Enabled = true;
    }

    public override void EndCalibration()
    {
        if (!_isCalibrating) return;
        Release();
        if (Global.Instance?.arCalibrationManager?.IsCalibrated() == false) onCalibrationComplete?.Invoke(CalibrationData.Cancelled);
    }

    public void OnTrackedImagesChanged(ArImagesChange change)
    {
        foreach (var image in change.Added) image.Node.LocalScale = Vector3.One;
        if (_isCalibrating && change.Added.Concat(change.Updated).FirstOrDefault() is { } found) Take(found.Node);
    }

    /// <summary>The print's heading stays, its tilt goes.</summary>
    private void Take(Node marker)
    {
        Release();
        currentMarkerTransform = marker;
        onCalibrationComplete?.Invoke(new(CalibrationResults.Success, marker.Position, Upright(marker.Up) * marker.Rotation));
    }

    /// <summary>Nobody looks for prints that nobody wants.</summary>
    private void Release()
    {
        _isCalibrating = false;
        if (!images.Exists()) return;
        images.Changed -= OnTrackedImagesChanged;
        images.Enabled = false;
    }

    /// <summary>The shortest turn that brings a direction upright.</summary>
    private static Quaternion Upright(Vector3 up)
    {
        var axis = Vector3.Cross(up, Vector3.UnitY);
        if (axis.LengthSquared() < 1e-10f) return up.Y > 0 ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), MathF.Acos(Math.Clamp(up.Y, -1, 1)));
    }
}
