namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>Says why this station is the current one, and by its go button's colour whether the visitor is near enough.</summary>
public sealed class PoiNavigatorComponent(StationRecord station, StationMarkerBehaviour? marker, TextGraphic header) : PoiComponentBase
{
    private const double Fresh = 0.25;

    private double told = double.NegativeInfinity;

    /// <summary>None where there is nothing to enter.</summary>
    public Graphic? GoButton { get; set; }

    public void UpdateValues()
    {
        header.SetTerm(HeaderTerm());
        UpdateDistanceToStation();
    }

    /// <summary>Through the gate, which says what still keeps the visitor out.</summary>
    public void OnGoButtonClicked()
    {
        var preview = Global.previewPanelController;
        preview.lastPreviewedStation = Content.currentStation;
        preview.ShowPreviewedStation(null);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UpdateValues();
    }

    protected override void OnUpdate()
    {
        if (Clock.Time - told >= Fresh) UpdateDistanceToStation();
    }

    protected override void Refresh() => UpdateValues();

    /// <summary>While nobody knows where the visitor is, the button keeps its colour.</summary>
    private void UpdateDistanceToStation()
    {
        told = Clock.Time;
        if (Global.currentLocationManager.IsLocationKnown) SetGoButtonActive(IsUserCloseEnough());
    }

    private void SetGoButtonActive(bool isActive)
    {
        if (GoButton is { } face) face.Colour = Theme.Colour(isActive ? ColorName.PrimaryButtonBackgroundColor : ColorName.PrimaryButtonInactiveBGColor);
    }

    private bool IsUserCloseEnough() =>
        !station.isARStation || station.calibrationMode == CalibrationMode.FreePlacement || AppStatus.Instance!.IsAdmin && !station.useCloudAnchors
        || Global.currentLocationManager.IsCloseEnoughTo(station);

    private string HeaderTerm()
    {
        if (marker is { markerState: StationMarkerBehaviour.StationMarkerState.Next }
            or { isFirstStation: true, markerState: not StationMarkerBehaviour.StationMarkerState.Visited })
        {
            return "stationPreview.nextStation";
        }
        if (Content.IsVisited(station)) return "stationPreview.visited";
        if (Content.manuallySelectedStation) return "POI.Navigator.SelectedStation";
        return Global.settings.autoSetClosestStationCurrent ? "POI.Navigator.NearestStation" : "stationPreview.nextStation";
    }
}
