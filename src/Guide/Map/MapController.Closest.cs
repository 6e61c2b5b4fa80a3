namespace Lumavo.Map;

// Which station a visitor gets who has chosen none: the nearest of those that suit where they are.
public sealed partial class MapController
{
    /// <summary>Even the nearest on-site station is too far to walk there now.</summary>
    public bool isUserFarAwayToClosestTaggedStation;

    /// <summary>Metres by which another station must be nearer, so that none changes places with its neighbour at every step.</summary>
    private const float Nearer = 10;

    /// <summary>The nearest that was not seen yet, as long as there is one.</summary>
    public void FindAndSetClosestStation(bool force)
    {
        var (database, content, location) = (Global.databaseManager, Global.contentManager, Global.currentLocationManager);
        if (!force && (content.manuallySelectedStation || IsVisitorBusy)) return;

        var open = database.stations.FindAll(station => station.IsOpen());
        var unseen = open.FindAll(station => !content.IsVisited(station));
        var byDistance = new Dictionary<float, StationRecord>();
        foreach (var station in unseen.Count > 0 ? unseen : open)
            byDistance.TryAdd((float)location.DistanceTo(station) - (station.Equals(content.currentStation) ? Nearer : 0), station);
        var ordered = byDistance.OrderBy(entry => entry.Key).ToList();
        SortStationsByTagsAndDistance(ref ordered, byDistance, GetClosestAnchoredStationDistance(ordered));
        if (ordered.Count == 0) return;
        var closest = ordered[0].Value;
        if (closest.Equals(content.currentStation)) return;
        content.BeginAt(closest);
    }

    /// <summary>In a station, on the way into it, or reading its story.</summary>
    internal static bool IsVisitorBusy =>
        Global is { arCalibrationManager.IsAREnabled: true } or { currentLocationManager.isCameraUIStarted: true } or { previewPanelController.IsTellingStory: true };

    /// <summary>0 without any on-site station.</summary>
    public static float GetClosestAnchoredStationDistance(IReadOnlyList<KeyValuePair<float, StationRecord>>? stationsByDistance) =>
        stationsByDistance?.FirstOrDefault(entry => entry.Value.HasTag(Tag.OnSite)).Key ?? 0;

    /// <summary>Near the tour its on-site stations come first, far from it those for home; each group by distance.</summary>
    public void SortStationsByTagsAndDistance(
        ref List<KeyValuePair<float, StationRecord>> stationsByDistance, IReadOnlyDictionary<float, StationRecord>? stationsWithDistance,
        float closestAnchoredStationDistance)
    {
        if (stationsWithDistance is null or { Count: 0 }) return;
        isUserFarAwayToClosestTaggedStation = closestAnchoredStationDistance > Settings.minPreferredDistanceForAnchoredPlacementInMeters;
        bool isFar = isUserFarAwayToClosestTaggedStation;
        stationsByDistance = [.. stationsByDistance.OrderBy(entry => Group(entry.Value)).ThenBy(entry => entry.Key)];

        int Group(StationRecord station) =>
            !(isFar ? station.calibrationMode == CalibrationMode.FreePlacement : station.HasTag(Tag.OnSite)) ? 2 : station.tags.Count == 1 ? 0 : 1;
    }
}
