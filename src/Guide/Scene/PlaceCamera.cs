namespace Lumavo.AR;

/// <summary>The eye of the camera view; none while AR is off.</summary>
internal static class PlaceCamera
{
    public static Camera? Current => ArCamera.Current.OrNull()?.Node.Get<Camera>();

    /// <summary>Whether the current scene is there to be seen.</summary>
    public static bool SeesScene => Global.isInstantiated && Global.Instance is { arSceneManager.isCurrentSceneVisible: true, arCalibrationManager.IsAREnabled: true };
}
