using Lumavo.Location;
using Lumavo.UI.Panels;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A place in the list, and how far it was from the author when the list was made, in metres.</summary>
public sealed record StationItemData(StationRecord station, double distance)
{
    /// <summary>The author may have walked on since.</summary>
    public bool Equals(StationItemData? other) => other?.station == station;

    public override int GetHashCode() => station.GetHashCode();
}

/// <summary>The places of the tour.</summary>
public sealed class StationOrganizer : AbstractOrganizer<StationItemData>
{
    private static DatabaseManager Database => Global.databaseManager;

    private static GeoLocation Here => Global.currentLocationManager.GetCurrentLocation();

    protected override string SearchTerm => "Editor.Places.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms => ("plus", "Editor.Places.Empty", "Editor.Places.Empty.Hint");

    internal override string? AddTerm => "Editor.AddPlace";

    /// <summary>A place where the author stands, with its first scene; its editor opens.</summary>
    internal override void AddNew()
    {
        var station = Database.CreateStation(Here, createTerms: true, dontInvokeEvent: false);
        station.scenes.Add(Database.CreateScene(Here, createTerms: true));
        Database.KeepTourEdit();
        OpenWhenListed(station).Forget();
    }

    /// <summary>Opens the editor of a place that the list shows; answers none for any other.</summary>
    internal StationListItemManager? Open(StationRecord station)
    {
        if (Shown.FirstOrDefault(item => item.station == station) is not { } item) return null;
        OpenDetailView<StationListItemManager>(StationListItemManager.Template, item, editor => editor.PopulateWithValues(station));
        return openedListItemDetailView as StationListItemManager;
    }

    protected override void OnStarted() => Node.Add(new FirstStep(this));

    protected override Task<IReadOnlyList<StationItemData>> InitItemList()
    {
        var here = Here;
        return Task.FromResult<IReadOnlyList<StationItemData>>([.. Database.stations.Select(station => new StationItemData(station, DistanceTo(station, here)))]);
    }

    protected override TimebaseItem<StationItemData> BuildItem(Node node) => StationListItem.Build(node);

    protected override string SortByNamePredicate(StationItemData item) => item.station.GetTitle();

    protected override double SortByDistancePredicate(StationItemData item) => item.distance;

    /// <summary>By name, or by the number that the place has in the tour.</summary>
    protected override bool FilterByStringPredicate(StationItemData item, string filterString) =>
        item.station.GetTitle().Contains(filterString, StringComparison.OrdinalIgnoreCase)
        || (int.TryParse(filterString, out int number) && item.station == Database.stations.ElementAtOrDefault(number - 1));

    protected override bool IsCurrent(StationItemData item) => item.station.Equals(Global.contentManager.currentStation);

    /// <summary>None before anybody knows where the author is.</summary>
    internal static string DistanceTo(StationRecord station) =>
        Global.currentLocationManager.IsLocationFresh ? WayThere.Length(DistanceTo(station, Here)) : "";

    private static double DistanceTo(StationRecord station, GeoLocation here) =>
        CurrentLocationManager.GeoDistance(here.latitude, here.longitude, station.latitude, station.longitude);

    private async Task OpenWhenListed(StationRecord station)
    {
        await ShowNew(item => item.station == station);
        if (this.Exists() && IsOpen()) Open(station);
    }
}
