namespace Lumavo.UI.GuideMode.Timebase;

// Where a place stands is chosen on the map. The editor makes room for it and comes back as it was.
public sealed partial class TimebaseManager
{
    public enum PlacementMode { None = 0, NewStation = 1, ExistingStation = 2 }

    private PlacementView placement = null!;

    /// <summary>While a place looks for its spot, the map's markers and cards rest.</summary>
    public PlacementMode placementMode
    {
        get;
        private set
        {
            field = value;
            OnPlacementModeChanged.Raise();
        }
    }

    public event Action? OnPlacementModeChanged;

    /// <summary>Ends when the place has its new spot, or its author has given up.</summary>
    public async Task EnableStationPlacementMode(PlacementMode mode, StationRecord station)
    {
        if (placementMode != PlacementMode.None) return;
        var calibration = Global.arCalibrationManager;
        bool didDisableAR = calibration.IsAREnabled;
        if (didDisableAR && !Global.stationVisit.Leave()) return;
        placementMode = mode;
        Global.uiManager.CurrentStackedView = null;
        Show(false, null);
        var spot = await placement.Choose(station);
        if (!this.Exists()) return;
        placementMode = PlacementMode.None;
        if (spot != null) Move(station, spot);
        Show(true, null);
        ShowPage().Forget();
        if (didDisableAR) Global.stationVisit.Resume().Forget();
    }

    /// <summary>Its scenes go along, unless somebody has typed in where they are.</summary>
    private static void Move(StationRecord station, GeoLocation to)
    {
        var (north, east) = (to.latitude - station.latitude, to.longitude - station.longitude);
        (station.latitude, station.longitude) = (to.latitude, to.longitude);
        foreach (var scene in station.scenes)
            if (!scene.locationWasSetManually) (scene.latitude, scene.longitude) = (scene.latitude + north, scene.longitude + east);
        Global.databaseManager.KeepTourEdit();
    }
}
