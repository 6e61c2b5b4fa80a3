namespace Lumavo.General;

/// <summary>Leaving AR and changing the station: the one place that everybody asks, in every edition.</summary>
public sealed class StationVisit : Component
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
        if (mayLeave?.Invoke() == false) return;
        var global = Global.Instance;
        if (global is null) return;

        OnCloseAR.Raise();
        global.genericPopup?.ResetPrompt();
        if (global.arCalibrationManager is { } calibration) calibration.IsAREnabled = false;
        if (global.currentLocationManager is { } location) location.isCameraUIStarted = false;

        var status = AppStatus.Instance!;
        status.arState = AppStatus.ARState.init;
        status.appUIState = AppStatus.AppUIState.map;
        HasLeft.Raise();
    }
}
