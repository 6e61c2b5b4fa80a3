/*
 * Lists a few open stations close to the current one, and makes the list anew when something that
 * decides its content changes. Build puts the component on the outer node, beside the heading, and
 * the entries into an inner column. Station, database, tour, permission and host events all end in
 * Init, which clears that column and fills it with what Near finds.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>The stations just round the corner, nearest first.</summary>
public sealed class PoiStationsListComponent(Node entryOrigin) : NetworkedComponent, IPoiComponent, IUiComponent, IHostChangedEvents
{
    /// <summary>
    /// An exclusive limit: a station at exactly 50 is left out.
    /// </summary>
    private const double Nearby = 50;

    /// <summary>
    /// Applied before the limit of distance. If the nearest three lie 20, 45 and 80 metres away,
    /// the list shows two.
    /// </summary>
    public int numberOfStationsToDisplay = 3;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    public static PoiStationsListComponent Build(Node under)
    {
        var node = under.Column("Stations Nearby", 24);
        node.Line();
        node.Say("Label", "Panel.CloseBy").Weight = 600;
        return node.Add(new PoiStationsListComponent(node.Column("Entries", 12)));
    }

    protected override void OnCreated()
    {
        Content.OnCurrentStationChanged += Init;
        Global.databaseManager.OnDatabaseChanged += Init;
        Global.databaseManager.OnTourEdited += Init;
        Global.mapLocationService.OnLocationPermissionDeniedChanged += FollowPermission;
        Init();
    }

    protected override void OnDestroyed()
    {
        Global.mapLocationService.OnLocationPermissionDeniedChanged -= FollowPermission;
        Content.OnCurrentStationChanged -= Init;
        Global.databaseManager.OnDatabaseChanged -= Init;
        Global.databaseManager.OnTourEdited -= Init;
    }

    public void Init()
    {
        // Walks over a copy of the children, so that destroying one can't disturb the loop.
        foreach (var old in entryOrigin.Children.ToArray()) old.DestroyNow();
        // MaySteer is needed everywhere; inside a lobby one must be the host as well.
        bool mayChoose = GroupRole.MaySteer && (!GroupRole.IsInLobby || GroupRole.IsHost);
        var stations = mayChoose && !Global.currentLocationManager.IsLocationPermissionDenied && Content.currentStation is { } current ? Near(current) : [];
        foreach (var station in stations) PoiStationEntry.Build(entryOrigin, station);
        // Hides the heading along with the empty column. The events stay attached while the node
        // is inactive, so a later Init can bring it back.
        Node.Active = stations.Count > 0;
    }

    public void RefreshData() => Init();

    public void OnHostChanged(string userId) => Init();

    /// <summary>It only needs to know who hosts.</summary>
    protected override void OnDataReceived(ReceivedData networkEvent)
    {
    }

    private void FollowPermission(bool isDenied) => Init();

    /// <summary>First the nearest few, then those of them round the corner, in the map's metres.</summary>
    private List<StationRecord> Near(StationRecord current) =>
    [
        .. Global.databaseManager.stations
            .Where(station => IsCandidate(station) && !station.Equals(current) && (station.useMultiUser || !(GroupRole.IsInLobby && current.useMultiUser)))
            .OrderBy(station => WayThere.Between(current, station))
            .Take(numberOfStationsToDisplay)
            .Where(station => (PlaceOf(station) - PlaceOf(current)).Length < Nearby),
    ];

    /// <summary>
    /// A zero in either coordinate rules a station out. This is checked before sorting, so such
    /// stations take no place among the nearest few.
    /// </summary>
    private static bool IsCandidate(StationRecord station) =>
        station.IsOpen() && station is { IsAllAround: false, latitude: not 0, longitude: not 0, calibrationMode: not CalibrationMode.FreePlacement };

    private static Lumavo.Map.MapPoint PlaceOf(StationRecord station) => Lumavo.Map.MapPoint.At(station.latitude, station.longitude);
}
