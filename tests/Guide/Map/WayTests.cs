namespace Lumavo.Tests.Map;

public sealed class WayTests : MapTest
{
    /// <summary>
    /// Two streets that meet, a path that ends a few metres before the first of them, and a square at the end of the second; a long street
    /// that another one crosses without a common point, with two lanes that end before it; in hundredths of a thousandth of a degree.
    /// </summary>
    private static readonly WalkingNet Net = WalkingNet.Read($$"""
        {"type":"FeatureCollection","features":[
            {{Way("street", "MultiLineString", "[[0,0],[100,0]],[[100,0],[200,0]]")}},
            {{Way("street", "LineString", "[200,0],[200,100]")}},
            {{Way("path", "LineString", "[100,-100],[100,-8]")}},
            {{Way("square", "Polygon", "[[150,100],[250,100],[250,200],[150,200],[150,100]]")}},
            {{Way("street", "LineString", "[0,500],[300,500]")}},
            {{Way("street", "LineString", "[200,400],[200,600]")}},
            {{Way("path", "LineString", "[50,450],[50,493]")}},
            {{Way("path", "LineString", "[120,550],[120,507]")}},
            {{Way("building", "Polygon", "[[10,10],[90,10],[90,90],[10,90],[10,10]]")}}]}
        """);

    private static string Way(string kind, string type, string places) =>
        $$$"""{"type":"Feature","properties":{"kind":"{{{kind}}}"},"geometry":"""
        + $$$"""{"type":"{{{type}}}","coordinates":[{{{System.Text.RegularExpressions.Regex.Replace(places, @"(-?\d+)", "$1e-5")}}}]}}""";

    private static MapPoint At(double east, double north) => MapPoint.At(north * 1e-5, east * 1e-5);

    [Theory]
    [InlineData(0, 0, 200, 100, 334)] // along both streets
    [InlineData(100, -100, 0, 0, 223)] // from the path over the gap into the street
    [InlineData(200, 50, 240, 190, 165)] // straight across the square
    [InlineData(160, 110, 240, 190, 126)] // on the square
    [InlineData(100, 60, 0, 0, 178)] // from a garden to the nearest street
    [InlineData(10, 500, 40, 500, 33)] // along a piece without a corner
    [InlineData(240, 495, 280, 505, 46)] // the same from one pavement to the other
    [InlineData(150, 500, 200, 420, 145)] // round a corner that no plan marks
    [InlineData(50, 450, 120, 550, 189)] // from one lane to the next one
    public void The_way_follows_streets_and_crosses_squares(double east, double north, double toEast, double toNorth, double metres)
    {
        var route = Net.Find(At(east, north), At(toEast, toNorth))!;
        Assert.Equal(metres, route.Metres, 3.0);
        Assert.Equal((At(east, north), At(toEast, toNorth)), (route.Points[0], route.Points[^1]));
    }

    [Fact]
    public void Far_from_all_streets_there_is_no_way() => Assert.Null(Net.Find(At(0, 0), At(3000, 3000)));

    [Fact]
    public void The_map_shows_the_way_to_the_next_place_until_the_visitor_is_there()
    {
        EnterStreet();
        Stand(0, 0);
        Open((0, 150));
        Host.Run(0.2);
        var directions = Scenes.Find<DirectionsController>()!;
        Assert.Equal(150, directions.Route!.Metres, 2.0);
        Stand(140, 0);
        Host.Run(0.2);
        Assert.Null(directions.Route);
    }

    [Fact]
    public void Whoever_travels_gets_the_map_and_the_ways_of_the_other_place()
    {
        EnterStreet();
        Stand(0, 0);
        Open((0, 0), (0, 150));
        Content.currentStation = Station(2);
        Host.Run(0.3);
        var directions = Scenes.Find<DirectionsController>()!;
        Assert.NotNull(directions.Route);
        Assert.Single(Scenes.FindAll<DurationLabelManager>(includeInactive: true));

        Device.MapFile = WriteStreet("elsewhere", "[0,0],[0,100]");
        Host.Run(0.3);
        Assert.Null(directions.Route);
        Assert.Empty(Scenes.FindAll<DurationLabelManager>(includeInactive: true));
    }

    /// <summary>A closed place lies on the way, and one that is visited at home beyond it.</summary>
    [Fact]
    public void The_tours_way_leads_through_its_open_places_and_tells_the_minutes()
    {
        EnterStreet();
        Open((0, 0), (0, 90), (0, 180), (0, 20));
        Station(2).active = false;
        Station(4).isHomeStation = true;
        for (int time = 0; time < 2; time++)
        {
            Found.databaseManager.TriggerDatabaseChangedEvent();
            Host.Run(0.3);
            var label = Assert.Single(Scenes.FindAll<DurationLabelManager>(includeInactive: true));
            Assert.Equal("2 min", label.Node.Get<WorldText>()!.Text);
        }
    }

    [Theory]
    [InlineData(150, 2), InlineData(90, 2), InlineData(29, 0)]
    public void Minutes_round_to_the_nearest_and_halves_to_the_even_one(float seconds, int minutes)
    {
        _ = Found;
        var label = DurationLabelManager.Build(new Node("Way"), View, new([At(0, 0), At(100, 0)], 111));
        label.SetDurationText(seconds);
        Assert.Equal($"{minutes} min", label.Node.Get<WorldText>()!.Text);
    }

    private static void EnterStreet()
    {
        Device.MapFile = WriteStreet("town", "[1095600,5461200],[1095600,5461400]");
        var edition = Load("self-guided");
        edition.Configuration.useMapDirections = true;
        Enter(edition);
    }

    private static string WriteStreet(string place, string street)
    {
        var file = Path.Combine(AppContext.BaseDirectory, place + ".geojson");
        File.WriteAllText(file, $$"""{"type":"FeatureCollection","features":[{{Way("street", "LineString", street)}}]}""");
        return file;
    }
}
