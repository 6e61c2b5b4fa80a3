/*
 * Fills the editor's list of places from the tour's stations and makes, opens and filters its
 * entries. Each record is wrapped by ItemOf into a StationItemData, which the row, the sorting,
 * the search and the detail view then work on. A search text matches any part of a title
 * regardless of case, or a whole number counted from 1: "3" finds the third station in
 * Database.stations as well as titles containing a 3.
 */
namespace Lumavo.UI.GuideMode.Timebase;

public sealed record StationItemData(StationRecord station, double distance) : PlacedItemData<StationRecord>(station, distance);

/// <summary>The places of the tour.</summary>
public sealed class StationOrganizer : PlacedOrganizer<StationItemData, StationRecord>
{
    protected override string SearchTerm => "Editor.Places.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms => ("plus", "Editor.Places.Empty", "Editor.Places.Empty.Hint");

    internal override string? AddTerm => "Editor.AddPlace";

    protected override IEnumerable<StationRecord> Records => Database.stations;

    protected override StationRecord? Current => Global.contentManager.currentStation;

    internal static string DistanceTo(StationRecord station) => DistanceTo(station.latitude, station.longitude);

    /// <summary>With its first scene.</summary>
    protected override StationRecord Create(GeoLocation here)
    {
        var station = Database.CreateStation(here, createTerms: true, dontInvokeEvent: false);
        // The first scene gets the same location as its station, so both start at one spot.
        station.scenes.Add(Database.CreateScene(here, createTerms: true));
        return station;
    }

    /// <summary>
    /// The distance is worked out once, here; an item keeps that number until a new one is made for
    /// the record.
    /// </summary>
    protected override StationItemData ItemOf(StationRecord record) => new(record, MetresTo(record.latitude, record.longitude));

    protected override void OpenEditor(StationItemData item) =>
        OpenDetailView<StationListItemManager>(StationListItemManager.Template, item, editor => editor.PopulateWithValues(item.station));

    protected override void OnStarted() => Node.Add(new FirstStep(this));

    protected override TimebaseItem<StationItemData> BuildItem(Node node) => StationListItem.Build(node);

    protected override string SortByNamePredicate(StationItemData item) => item.station.GetTitle();

    /// <summary>By name, or by the number that the place has in the tour.</summary>
    protected override bool FilterByStringPredicate(StationItemData item, string filterString) =>
        item.station.GetTitle().Contains(filterString, StringComparison.OrdinalIgnoreCase)
        || (int.TryParse(filterString, out int number) && item.station == Database.stations.ElementAtOrDefault(number - 1));
}
