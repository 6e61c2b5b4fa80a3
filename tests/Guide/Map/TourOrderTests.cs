/*
 * Checks how TourOrder finds the station after or before the current one across a list of tours.
 * Plain strings stand for the data: a space parts two tours, each letter is a station, and its
 * character code is the number by which the current station is found again.
 */
namespace Lumavo.Tests.Map;

public sealed class TourOrderTests
{
    private static TourRecord Tour(string ids, bool active = true) => new()
    {
        tourID = ids, active = active, stations = [.. ids.Select(id => new StationRecord { stationID = id.ToString(), stationIDInt = id, active = char.IsUpper(id) })],
    };

    /// <summary>Capital letters are active stations, each word is a tour.</summary>
    [Theory]
    [InlineData("ABC", 'A', "AB", "C")]
    [InlineData("ABC", 'C', "BC", "A")]
    [InlineData("AbC", 'A', "", "C")]
    [InlineData("ABC DE", 'C', "ABCD", "E")]
    [InlineData("ABC DE", 'E', "DE", "A")]
    [InlineData("ABC", 'Z', "", "A")]
    public void The_next_station_is_the_next_one_not_yet_seen(string tours, char current, string visited, string expected)
    {
        var all = tours.Split(' ').Select(ids => Tour(ids)).ToList();
        // The order learns what was seen only through this callback, so "ABCD" in the row of C
        // leaves E as the answer.
        var order = new TourOrder(station => visited.Contains(station.stationID, StringComparison.Ordinal));
        Assert.Equal(expected, order.Next(all, new StationRecord { stationIDInt = current })?.stationID);
    }

    /// <summary>
    /// Going back wraps round, from A to E in "ABC DE". A closed station just before does not lead
    /// to the one before it: from C in "AbC DE" the answer is E and not A.
    /// </summary>
    [Theory]
    [InlineData("ABC", 'B', "A")]
    [InlineData("ABC", 'A', "C")]
    [InlineData("ABC DE", 'A', "E")]
    [InlineData("ABC DE", 'D', "C")]
    [InlineData("AbC DE", 'C', "E")]
    public void The_previous_station_may_lie_in_the_tour_before(string tours, char current, string expected) =>
        Assert.Equal(expected, TourOrder.Previous(tours.Split(' ').Select(ids => Tour(ids)).ToList(), new StationRecord { stationIDInt = current })?.stationID);
}
