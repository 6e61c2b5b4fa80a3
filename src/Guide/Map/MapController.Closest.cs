namespace Lumavo.Map;

// Which station a visitor gets who has chosen none: the nearest of those that suit where they are.
public sealed partial class MapController
{
    /// <summary>Even the nearest on-site station is too far to walk there now.</summary>
    public bool isUserFarAwayToClosestTaggedStation;

    public void FindAndSetClosestStation(bool force)
    {
        if (Global is not { databaseManager: { } database, contentManager: { } content, currentLocationManager: { } location }) return;
        if (!force && (Global.arCalibrationManager is { IsAREnabled: true } || content.manuallySelectedStation)) return;

        var byDistance = new Dictionary<float, StationRecord>();
        foreach (var station in database.stations.Where(station => station.IsOpen()))
            byDistance.TryAdd((float)location.DistanceTo(station), station);
        var ordered = byDistance.OrderBy(entry => entry.Key).ToList();
        SortStationsByTagsAndDistance(ref ordered, byDistance, GetClosestAnchoredStationDistance(ordered));
        if (ordered.Count == 0) return;
        var closest = ordered[0].Value;
        if (closest.Equals(content.currentStation)) return;
        content.BeginAt(closest);
    }

    /// <summary>0 without any on-site station.</summary>
    public static float GetClosestAnchoredStationDistance(IReadOnlyList<KeyValuePair<float, StationRecord>>? stationsByDistance) =>
        stationsByDistance?.FirstOrDefault(entry => entry.Value.HasTag(Tag.OnSite)).Key ?? 0;

    /// <summary>Near the tour its on-site stations come first, far from it those for home; each group by distance.</summary>
    public void SortStationsByTagsAndDistance(
        ref List<KeyValuePair<float, StationRecord>> stationsByDistance, IReadOnlyDictionary<float, StationRecord>? stationsWithDistance, float closestAnchoredStationDistance)
    {
        if (stationsWithDistance is null or { Count: 0 }) return;
        isUserFarAwayToClosestTaggedStation = closestAnchoredStationDistance > Settings.minPreferredDistanceForAnchoredPlacementInMeters;
        bool isFar = isUserFarAwayToClosestTaggedStation;
        stationsByDistance = [.. stationsByDistance.OrderBy(entry => Group(entry.Value)).ThenBy(entry => entry.Key)];

        int Group(StationRecord station) =>
            !(isFar ? station.calibrationMode == CalibrationMode.FreePlacement : station.HasTag(Tag.OnSite)) ? 2 : station.tags.Count == 1 ? 0 : 1;
    }
}
