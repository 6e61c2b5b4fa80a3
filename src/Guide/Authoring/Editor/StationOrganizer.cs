using Lumavo.Location;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A place in the list, and how far it was from the author when the list was made, in metres.</summary>
public sealed record StationItemData(StationRecord station, double distance);

/// <summary>The places of the tour.</summary>
public sealed class StationOrganizer : AbstractOrganizer<StationItemData>
{
    protected override string SearchTerm => "Editor.Places.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms => ("plus", "Editor.Places.Empty", "Editor.Places.Empty.Hint");

    internal override string AddTerm => "Editor.AddPlace";

    /// <summary>A place where the author stands, with its first scene.</summary>
    internal override void AddNew()
    {
        var (database, here) = (Global.databaseManager, Global.currentLocationManager.GetCurrentLocation());
        var station = database.CreateStation(here, createTerms: true, dontInvokeEvent: false);
        database.AddSceneToStation(database.CreateScene(here, createTerms: true), station);
        database.KeepEdit();
        ShowNew(item => item.station.Equals(station)).Forget();
    }

    protected override Task<IReadOnlyList<StationItemData>> InitItemList()
    {
        var here = Global.currentLocationManager.GetCurrentLocation();
        return Task.FromResult<IReadOnlyList<StationItemData>>([.. Global.databaseManager.stations.Select(station => new StationItemData(station, DistanceTo(station, here)))]);
    }

    protected override TimebaseItem<StationItemData> BuildItem(Node node) => node.Add(new StationListItem());

    protected override string SortByNamePredicate(StationItemData item) => Global.GetTermTranslationOrTerm(item.station.titleTerm);

    protected override double SortByDistancePredicate(StationItemData item) => item.distance;

    /// <summary>By name, or by the number that the place has in the tour.</summary>
    protected override bool FilterByStringPredicate(StationItemData item, string filterString) =>
        TitleOf(item.station).Contains(filterString, StringComparison.OrdinalIgnoreCase) || item.station.GetNumber() == filterString;

    protected override bool IsCurrent(StationItemData item) => item.station.Equals(Global.contentManager.currentStation);

    internal static string TitleOf(StationRecord station) =>
        Global.GetTermTranslationOrEmpty(station.titleTerm) is { } title && !string.IsNullOrWhiteSpace(title) ? title : Global.GetTermTranslationOrTerm("Editor.Untitled");

    private static double DistanceTo(StationRecord station, GeoLocation here) =>
        CurrentLocationManager.GeoDistance(here.latitude, here.longitude, station.latitude, station.longitude);
}

/// <summary>A place: its picture and number, its name, and how far it is.</summary>
internal sealed class StationListItem : TimebaseItem<StationItemData>
{
    private ItemFace face = null!;

    protected override void OnCreated() => face = ItemFace.Build(Node);

    protected override void Show(StationItemData data)
    {
        face.Show(StationOrganizer.TitleOf(data.station), CurrentLocationManager.FormatDistance(data.distance), IsChosen);
        face.Picture.Show(data.station, data.station.GetThumbnail);
    }
}
