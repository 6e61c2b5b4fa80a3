using Lumavo.UI.Panels.POIPanel.Core;

namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>The stations just round the corner, nearest first.</summary>
public sealed class PoiStationsListComponent(Node entryOrigin) : PoiComponentBase
{
    private const double Nearby = 50;

    public int numberOfStationsToDisplay = 3;

    public static PoiStationsListComponent Build(Node under)
    {
        var node = under.Column("Stations Nearby", 24);
        node.Line();
        node.Say("Label", "Panel.CloseBy").Weight = 600;
        return node.Add(new PoiStationsListComponent(node.Column("Entries", 12)));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Content.OnCurrentStationChanged += Init;
        Init();
    }

    protected override void OnDestroyed()
    {
        if (Global.Instance?.contentManager is { } content) content.OnCurrentStationChanged -= Init;
    }

    public void Init()
    {
        foreach (var old in entryOrigin.Children.ToArray()) old.DestroyNow();
        var stations = Global.currentLocationManager is { IsLocationPermissionDenied: false } && Content.currentStation is { } current ? Near(current) : [];
        foreach (var station in stations) PoiStationEntry.Build(entryOrigin, station);
        Node.Active = stations.Count > 0;
    }

    protected override void Refresh() => Init();

    private List<StationRecord> Near(StationRecord current) =>
    [
        .. Global.databaseManager!.stations
            .Where(station => IsCandidate(station) && !station.Equals(current))
            .Select(station => (Station: station, Distance: WayThere.Between(current, station)))
            .OrderBy(found => found.Distance)
            .Take(numberOfStationsToDisplay)
            .Where(found => found.Distance < Nearby)
            .Select(found => found.Station),
    ];

    private static bool IsCandidate(StationRecord station) =>
        station is { active: true, stationID: not "031", latitude: not 0, longitude: not 0, calibrationMode: not CalibrationMode.FreePlacement };
}

/// <summary>One station in a list; a tap goes there.</summary>
public sealed class PoiStationEntry(StationRecord station) : Component, IUiComponent
{
    private const float Picture = 156;

    public StationRecord Station => station;

    public static PoiStationEntry Build(Node under, StationRecord station)
    {
        var row = under.Row(station.stationID, 36);
        row.Add(new LayoutElement { MinimumHeight = Pieces.RowHeight });
        var ground = row.Add(new TouchSurface());
        StationCard.Picture(row, Picture, Picture, station.GetThumbnail());
        var texts = row.Column("Texts", 0);
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        texts.OneLine("Body", station.titleTerm, 600);
        texts.OneLine("Caption", string.Join(" · ", [WayThere.Length(WayThere.DistanceTo(station)), .. station.tags.Select(TagCardBehaviour.TextOf)]));
        if (Global.Instance!.contentManager!.IsVisited(station)) row.Picture("check", 54, Theme.Colour("WayColor"));
        row.Picture("chevron-right", 54, Theme.Colour("ThirdInkColor")).FollowsLanguage = true;
        var entry = row.Add(new PoiStationEntry(station));
        row.Add(new Button { Face = ground }).Click += entry.SelectStation;
        return entry;
    }

    /// <summary>Not while the sheet or its list still moves.</summary>
    public void SelectStation()
    {
        if (Node.Above<PoiPanelLayoutController>() is { } sheet && (sheet.IsScrolling() || sheet.IsScrollingInside())) return;
        Global.Instance!.firebaseHandler?.SelectStationFromNearbyListAnalytics();
        Global.Instance.stationVisit?.ChangeStation(station.stationID);
    }
}
