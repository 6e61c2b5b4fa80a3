/*
 * Sends a simulated visitor to a station with a stop 30 metres before it and measures the distance
 * left, within five metres.
 */
using System.Numerics;

namespace Lumavo.Desktop.Tests;

public sealed class VisitTests
{
    [Fact]
    public void The_visitor_walks_to_a_station_and_stops_in_front_of_it()
    {
        using var visit = Visit.Start(edition: "demo");
        visit.Wait(8);
        visit.WalkTo(station: "Rope and knot", stopAt: 30);
        Assert.Equal(30, Vector2.Distance(new(-241.5f, -78), visit.Position), 5.0);
    }
}
