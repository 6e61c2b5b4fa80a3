using Lumavo.AR;

namespace Lumavo.General;

/// <summary>Leaving AR and changing the station: the one place that everybody asks, in every edition.</summary>
public sealed partial class StationVisit : Network.NetworkedComponent
{
    /// <summary>A host app may hold a visitor back; without one the answer is always yes.</summary>
    public Func<bool>? mayLeave, mayEnter;

    /// <summary>The camera while AR is off.</summary>
    public Camera? backgroundCamera;

    /// <summary>AR is being left; raised before anything is put away.</summary>
    public event Action? OnCloseAR;

    /// <summary>The map is back.</summary>
    public event Action? HasLeft;

    /// <summary>Puts away whatever an entry has begun and shows the map; complete when it returns.</summary>
    public void CloseAR()
    {
        if (mayLeave?.Invoke() == false || Global.Instance is not { } global) return;
        OnCloseAR.Raise();
        global.infoOverlay?.RemoveAllToastsInstantly();
        global.loadingScreen?.HideOrAbortTimeout();
        global.genericPopup?.ResetPrompt();
        global.currentLocationManager?.CancelReveal();
        if (global.arCalibrationManager is { } calibration) calibration.IsAREnabled = false;
        if (global.currentLocationManager is { } location) location.isCameraUIStarted = false;
        if (global.poiPanel is { } panel) panel.dontAllowShowing = false;

        var status = AppStatus.Instance!;
        status.arState = AppStatus.ARState.init;
        status.appUIState = AppStatus.AppUIState.map;
        HasLeft.Raise();
    }

    /// <summary>Enters another station from within AR, or the same one anew; with AR off it is entered by way of the camera.</summary>
    public void ChangeStation(string stationId)
    {
        if (mayEnter?.Invoke() == false || Global.Instance is not { contentManager: { } content, arCalibrationManager: { } calibration } global) return;
        if (global.databaseManager?.stations.Find(candidate => candidate.stationID == stationId) is not { } station)
        {
            Log.Warning("Station not found with ID: " + stationId);
            return;
        }
        global.genericPopup?.ResetPrompt();
        global.currentLocationManager?.CancelReveal();
        global.poiPanel?.Hide(fully: true);
        if (!station.isARStation)
        {
            CloseAR();
            content.manuallySelectedStation = true;
            global.previewPanelController?.ShowPanelForStation(station, null, false);
            return;
        }
        if (calibration.IsAREnabled) Leave(global, calibration);
        // Entering the same station again is a change too.
        content.TakeStation(null);
        content.SetCurrentStation(station, true);
        content.SetCurrentScene(station.scenes.Find(scene => scene.active), forceSet: true);
        if (calibration.IsAREnabled) global.arSceneManager?.InitializeContentForCurrentScene();
        else calibration.StartAR();
    }

    private static void Leave(Global global, ARCalibrationManager calibration)
    {
        if (global.guideModeController is { } guide) guide.isTourStarted = false;
        calibration.ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);
    }
}
