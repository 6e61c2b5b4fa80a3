namespace Lumavo.Map;

// The whole way of each tour, in its order, through the places that the map counts.
public sealed partial class DirectionsController
{
    /// <summary>Nobody walks a longer tour at a stretch, and its way would cover the map.</summary>
    private const int MostPlaces = 60;

    private readonly Dictionary<string, TourWay> ways = [];

    /// <summary>One way for each tour; it is renewed when the tour has changed.</summary>
    public void ShowTours()
    {
        var tours = Global.Instance.databaseManager.tours.FindAll(static tour => tour.active);
        foreach (string gone in ways.Keys.Except(tours.Select(static tour => tour.tourID)).ToList())
        {
            ways[gone].Node.Destroy();
            ways.Remove(gone);
        }
        foreach (var tour in tours) CreateWalkingRouteForSpecificTour(tour);
    }

    public void CreateWalkingRouteForSpecificTour(TourRecord tour)
    {
        if (_directions is not { } net) return;
        var stations = !Global.Instance.mapLocationService.LocationServicePermissionDenied
            ? tour.stations.FindAll(static station => station.IsOpen() && !station.isHomeStation)
            : [];
        MapPoint[] places = stations.Count > MostPlaces ? [] : [.. stations.Select(static station => MapPoint.At(station.latitude, station.longitude))];
        if (!ways.TryGetValue(tour.tourID, out var way)) ways[tour.tourID] = way = Node.Child("Tour way").Add(new TourWay(map));
        if (way.Places.AsSpan().SequenceEqual(places)) return;
        way.Places = places;
        Lay(net, way, places);
    }

    /// <summary>The room that the minutes take on the ground.</summary>
    internal IEnumerable<Ground.MarkedPlace> Covered() => ways.Values.SelectMany(static way => way.Covered());

    /// <summary>Drawn on the ground; a small map shows only where its visitor is led.</summary>
    internal IEnumerable<Mapsui.Layers.ILayer> Lines() => map.IsSmall ? [] : ways.Values.Select(static way => way.Line).OfType<Mapsui.Layers.ILayer>();

    private async void Lay(WalkingNet net, TourWay way, MapPoint[] places)
    {
        try
        {
            var stretches = await Work.Run(() => places.Zip(places.Skip(1), net.Find).OfType<WalkingRoute>().ToArray(), Alive);
            if (!way.Exists() || way.Places != places) return;
            way.Show(stretches);
            OnDirectionsQueryFinished.Raise();
        }
        catch (OperationCanceledException)
        {
            // The map has gone, and nobody waits for the way.
        }
    }
}
