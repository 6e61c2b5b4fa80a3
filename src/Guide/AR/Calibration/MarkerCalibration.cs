using System.Numerics;

namespace Lumavo.General;

/// <summary>Takes the first print that the camera knows as the place of the station's content.</summary>
public sealed class MarkerCalibration : CalibrationMethodBase
{
    private bool _isCalibrating;

    public Action<CalibrationData>? onCalibrationComplete { get; private set; }

    /// <summary>The print that was taken last.</summary>
    public Node? currentMarkerTransform { get; private set; }

    private static ArImages? Images => Global.Instance.arSetupManager.OrNull()?.arTrackedImageManager;

    public override bool IsAvailable() => AppStatus.IsInCamera;

    public override void BeginCalibration(Action<CalibrationData> callback)
    {
        onCalibrationComplete = callback;
        Logger.LogToConsole("Start scanning for image markers");
        _isCalibrating = true;
        if (Images is not { } images) return;
        images.Changed -= OnTrackedImagesChanged;
        images.Changed += OnTrackedImagesChanged;
        images.Enabled = true;
    }

    public override void EndCalibration()
    {
        if (!_isCalibrating) return;
        _isCalibrating = false;
        if (Images is { } images)
        {
            images.Changed -= OnTrackedImagesChanged;
            images.Enabled = false;
        }
        if (!Global.Instance.arCalibrationManager.IsCalibrated()) onCalibrationComplete?.Invoke(CalibrationData.Cancelled);
    }

    /// <summary>The first print counts; prints are followed on after that, but move nothing any more.</summary>
    public void OnTrackedImagesChanged(ArImagesChange change)
    {
        for (int i = 0; i < change.Added.Count; i++) change.Added[i].Node.LocalScale = Vector3.One;
        if (_isCalibrating) Take((change.Added.Count > 0 ? change.Added : change.Updated)[0].Node);
    }

    /// <summary>The print's heading stays, its tilt goes.</summary>
    private void Take(Node marker)
    {
        _isCalibrating = false;
        currentMarkerTransform = marker;
        if (marker.Find<MarkerHighlightManager>(includeInactive: true) is { } highlight) highlight.Node.Active = true;
        onCalibrationComplete?.Invoke(new(CalibrationResults.Success, marker.Position, Upright(marker.Up) * marker.Rotation));
    }

    /// <summary>The shortest turn that brings a direction upright.</summary>
    private static Quaternion Upright(Vector3 up)
    {
        var axis = Vector3.Cross(up, Vector3.UnitY);
        if (axis.LengthSquared() < 1e-10f) return up.Y > 0 ? Quaternion.Identity : Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), MathF.Acos(Math.Clamp(up.Y, -1, 1)));
    }
}
