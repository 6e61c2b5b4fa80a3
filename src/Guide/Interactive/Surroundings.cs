using System.Collections;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>What the pieces of content ask of the guide.</summary>
internal static class Surroundings
{
    public static Node? CameraNode => Camera.OrNull()?.Node;

    public static Camera? Camera => Global.isInstantiated ? Global.Instance.arSetupManager.OrNull()?.arCamera : null;

    public static bool IsAREnabled => Calibration is { IsAREnabled: true };

    public static bool IsSceneVisible => AppStatus.Instance?.arState == AppStatus.ARState.sceneVisible;

    private static ARCalibrationManager? Calibration => Global.isInstantiated ? Global.Instance.arCalibrationManager.OrNull() : null;

    /// <summary>Nothing may happen before the content stands where it belongs.</summary>
    public static IEnumerator UntilCalibrated()
    {
        while (Calibration is { IsAREnabled: true } calibration && !calibration.IsCalibrated()) yield return null;
    }

    /// <summary>Hears when an author begins and ends editing the scene, once however often it is asked for.</summary>
    public static void FollowEditing(Action heard)
    {
        IgnoreEditing(heard);
        EditToolbar.onShowToolbar += heard;
        EditToolbar.onHideToolbar += heard;
    }

    public static void IgnoreEditing(Action heard)
    {
        EditToolbar.onShowToolbar -= heard;
        EditToolbar.onHideToolbar -= heard;
    }
}
