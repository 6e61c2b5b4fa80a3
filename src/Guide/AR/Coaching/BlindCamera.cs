namespace Lumavo.AR;

/// <summary>Says so when the camera has seen nothing for a while: a hand lies over it, or it is too dark.</summary>
public sealed class BlindCamera : Component
{
    private const double Patience = 3;
    private const string Term = "Toast.CameraBlind";

    private double sawLast;
    private string? toast;

    /// <summary>Whoever watches a film may put the device on a table meanwhile.</summary>
    private static bool IsBlind =>
        Global.Instance is { arCalibrationManager.IsAREnabled: true, arSetupManager: { } rig, fullscreenMediaViewController: not { isVisible: true } }
        && Permissions.StateOf(DevicePermission.Camera) == PermissionState.Granted
        && rig.OrNull()?.arSessionComponent.TrackingState != ArTrackingState.Tracking;

    protected override void OnUpdate()
    {
        if (!IsBlind)
        {
            sawLast = Clock.Time;
            if (toast is not null) Global.Instance.infoOverlay.RemoveToast(toast);
            toast = null;
        }
        else if (toast is null && Clock.Time - sawLast > Patience) Global.Instance.infoOverlay.ShowTerm(Term, onShowComplete: id => toast = id);
    }
}
