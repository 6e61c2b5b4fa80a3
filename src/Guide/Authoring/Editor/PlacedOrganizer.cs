namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A record in the list, and how far it was from the author when the list was made, in metres.</summary>
public abstract record PlacedItemData<T>(T Record, double distance) where T : class
{
    /// <summary>The author may have walked on since.</summary>
    public virtual bool Equals(PlacedItemData<T>? other) => other?.Record == Record;

    public override int GetHashCode() => Record.GetHashCode();
}

/// <summary>A page of what has its spot in the world: new ones begin where the author stands, and the nearest can come first.</summary>
public abstract class PlacedOrganizer<TItem, TRecord> : AbstractOrganizer<TItem> where TItem : PlacedItemData<TRecord> where TRecord : class
{
    private protected static DatabaseManager Database => Global.databaseManager;

    private static GeoLocation Here => Global.currentLocationManager.GetCurrentLocation();

    /// <summary>All there are, as they stand in the tour.</summary>
    protected abstract IEnumerable<TRecord> Records { get; }

    /// <summary>What the camera view shows.</summary>
    protected abstract TRecord? Current { get; }

    protected abstract TRecord Create(GeoLocation here);

    protected abstract TItem ItemOf(TRecord record);

    protected abstract void OpenEditor(TItem item);

    /// <summary>Its editor opens, too.</summary>
    internal sealed override void AddNew()
    {
        var added = Create(Here);
        Database.KeepTourEdit();
        OpenWhenListed(added).Forget();
    }

    /// <summary>Opens the editor of a record, and answers it; none for what the list doesn't show.</summary>
    internal TimebaseItem? Open(TRecord record)
    {
        if (Shown.FirstOrDefault(item => item.Record == record) is not { } item) return null;
        OpenEditor(item);
        return openedListItemDetailView;
    }

    protected sealed override Task<IReadOnlyList<TItem>> InitItemList() => Task.FromResult<IReadOnlyList<TItem>>([.. Records.Select(ItemOf)]);

    protected sealed override double SortByDistancePredicate(TItem item) => item.distance;

    protected sealed override bool IsCurrent(TItem item) => item.Record.Equals(Current);

    private protected static double MetresTo(double latitude, double longitude)
    {
        var here = Here;
        return CurrentLocationManager.GeoDistance(here.latitude, here.longitude, latitude, longitude);
    }

    /// <summary>None before anybody knows where the author is.</summary>
    private protected static string DistanceTo(double latitude, double longitude) =>
        Global.currentLocationManager.IsLocationFresh ? WayThere.Length(MetresTo(latitude, longitude)) : "";

    private async Task OpenWhenListed(TRecord record)
    {
        await ShowNew(item => item.Record == record);
        if (this.Exists() && IsOpen()) Open(record);
    }
}
