/*
 * Walks the stations of active tours in list order to find a neighbour of the current one. Next
 * passes over visited stations through IsWaiting, while Previous asks only whether a station is
 * open. Both locate the current tour first, look inside it, then go round the other tours through
 * Others, and fall back on FirstActive or LastActive, which ignore visits and log when nothing is
 * open.
 */
namespace Lumavo.General;

/// <summary>Which station comes next or came before, across tours and round their ends.</summary>
public sealed class TourOrder(Func<StationRecord, bool> isVisited)
{
    public static StationRecord? FirstActive(IEnumerable<TourRecord> tours) =>
        tours.Where(tour => tour.active).SelectMany(tour => tour.stations).FirstOrDefault(station => station.IsOpen()) ?? Missing();

    public static StationRecord? LastActive(IEnumerable<TourRecord> tours) =>
        tours.Where(tour => tour.active).SelectMany(tour => tour.stations).LastOrDefault(station => station.IsOpen()) ?? Missing();

    /// <summary>The next active station not yet visited: later in this tour, then earlier, then in the tours after it.</summary>
    public StationRecord? Next(IReadOnlyList<TourRecord> tours, StationRecord current)
    {
        int tour = IndexOfTour(tours, current);
        // A station in no active tour has no neighbours, so the order starts from the beginning.
        if (tour < 0) return FirstActive(tours);

        var stations = tours[tour].stations;
        int position = stations.IndexOf(current);
        var next = stations.Skip(position + 1).Concat(stations.Take(stations.Count - 1)).FirstOrDefault(IsWaiting);
        if (next is not null) return next;
        if (tours.Count < 2) return FirstActive(tours);
        var following = Others(tours, tour, +1).FirstOrDefault(other => other.active);
        return following is null ? FirstActive(tours) : following.stations.Find(IsWaiting);
    }

    /// <summary>The active station just before this one, else the last one of the tours before it.</summary>
    public static StationRecord? Previous(IReadOnlyList<TourRecord> tours, StationRecord? current)
    {
        int tour = current is null ? -1 : IndexOfTour(tours, current);
        if (tour < 0) return LastActive(tours);

        var stations = tours[tour].stations;
        // Tour and station are known here, as a null current gave -1 above. If a station is listed
        // twice, its last place counts.
        int position = stations.LastIndexOf(current!);
        // Only the direct neighbour is tried; if it is closed, or there is none, the tours before
        // take over.
        if (position > 0 && stations[position - 1].IsOpen()) return stations[position - 1];
        if (tours.Count < 2) return LastActive(tours);
        var preceding = Others(tours, tour, -1).FirstOrDefault(other => other.active);
        return preceding is null ? LastActive(tours) : preceding.stations.FindLast(station => station.IsOpen());
    }

    private bool IsWaiting(StationRecord station) => station.IsOpen() && !isVisited(station);

    private static int IndexOfTour(IReadOnlyList<TourRecord> tours, StationRecord station)
    {
        for (int i = 0; i < tours.Count; i++)
            if (tours[i].active && tours[i].stations.Contains(station)) return i;
        return -1;
    }

    /// <summary>
    /// Leaves out the tour at from and needs at least two tours. With four tours and from 1, step
    /// +1 gives 2, 3, 0 and step -1 gives 0, 3, 2; adding the count keeps the index from going
    /// negative.
    /// </summary>
    private static IEnumerable<TourRecord> Others(IReadOnlyList<TourRecord> tours, int from, int step) =>
        Enumerable.Range(1, tours.Count - 1).Select(k => tours[(from + k * step % tours.Count + tours.Count) % tours.Count]);

    private static StationRecord? Missing()
    {
        Logger.LogToUI(Logger.LogType.Logic, "no active station within an active tour found!");
        return null;
    }
}
