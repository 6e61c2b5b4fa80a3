namespace Lumavo.General;

/// <summary>What the memorial asks of the camera view once it has found its place.</summary>
public sealed partial class ParseLocalJsons
{
    /// <summary>Bears the candles; none before the memorial is first shown.</summary>
    public Node? objectToPlace;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private void FollowVisit() => Calibration.OnCalibrationSuccess += OnCalibrationSucceeded;

    private void LeaveVisit()
    {
        Calibration.OnCalibrationSuccess -= OnCalibrationSucceeded;
        Global.homeModeController.OnHomeModeScenePlaced -= OnHomeModeScenePlaced;
    }

    private void OnCalibrationSucceeded()
    {
        if (objectToPlace.OrNull()?.Get<PanelsManager>() is not { } panels) return;
        panels.InstantiatePanels();
        Global.homeModeController.OnHomeModeScenePlaced -= OnHomeModeScenePlaced;
        Global.homeModeController.OnHomeModeScenePlaced += OnHomeModeScenePlaced;
    }

    /// <summary>From now on the stone stays where it was put, and nothing lies over it.</summary>
    private static void OnHomeModeScenePlaced()
    {
        Global.arSceneManager.isOnFreePlacementMode = true;
        Global.poiPanel.dontAllowShowing = true;
        Global.poiPanel.Hide(fully: true);
        Global.homeModeController.DisableManipulationComponentsManually();
        Global.vedirButton.Active = false;
    }
}
