using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Tests;

public class PlaceFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-place-").FullName;
    private readonly List<string> warnings = [];

    [Theory]
    [InlineData("{'kind':'castle'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]]", "castle")]
    [InlineData("{'kind':'building','name':'Mill'}", "Polygon", "[[[0,0],[0.0001,0.0001],[0.0001,0],[0,0.0001],[0,0]]]", "\"Mill\"*not sound")]
    [InlineData("{'kind':'building','height':'tall'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]]", "height")]
    [InlineData("{'kind':'street'}", "Point", "[0,0]", "can't be a Point")]
    [InlineData("{'kind':'tree'}", "Point", "[0,'north']", "left out")]
    [InlineData("{'kind':'tree'}", "Point", "[120,40]", "far outside")]
    public void What_makes_no_sense_in_the_plan_is_named_and_left_out(string properties, string type, string coordinates, string warning)
    {
        Write("plan.geojson", $$"""
            {'type':'FeatureCollection','features':[
              {'properties':{{properties}} ,'geometry':{'type':'{{type}}','coordinates':{{coordinates}} } },
              {'properties':{'kind':'square','name':'Green'},'geometry':{'type':'Polygon','coordinates':[[[0,0],[0,0.0003],[0.0003,0.0003],[0.0003,0],[0,0]]] } } ]}
            """);
        Write("place.json", "{'name':'Test'}");
        var place = PlaceFile.Load(folder, warnings.Add);
        Assert.All(warning.Split('*'), part => Assert.Contains(part, Assert.Single(warnings)));
        Assert.Single(place.Plan.Features);
        Assert.NotEmpty(new TownModel(place).Build().Parts);
    }

    [Fact]
    public void Broken_entries_and_missing_prints_are_left_out()
    {
        Write("plan.geojson", "{'features':[]}");
        Write("place.json", """
            {'boards':[{'id':'1','at':[0,0],'print':'nothing.png'},{'at':[0,0]}],
             'props':[{'kind':'dragon','at':[0,0]},{'kind':'bench','at':[1]},{'kind':'bench','at':[1,2]}],
             'walkers':[{'path':[[0,0]]}], 'lamps':[[1,2],'x'], 'spawns':[{'name':'here','at':[0,1],'heading':'north'}]}
            """);
        var place = PlaceFile.Load(folder, warnings.Add);
        Assert.Equal((0, 1, 0, 1, 0), (place.Boards.Count, place.Props.Count, place.Walkers.Count, place.Lamps.Count, place.Spawns.Count));
        Assert.Equal(7, warnings.Count);
        Assert.Contains(warnings, w => w.Contains("nothing.png"));
    }

    [Fact]
    public void A_folder_without_a_place_says_what_is_missing()
    {
        Assert.Contains("place.json", Assert.Throws<PlaceException>(() => PlaceFile.Load(folder, warnings.Add)).Message);
        Write("place.json", "{ 'name': ");
        Assert.Contains("can't be read", Assert.Throws<PlaceException>(() => PlaceFile.Load(folder, warnings.Add)).Message);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(37)]
    public void Places_on_earth_and_in_metres_agree(double north)
    {
        var frame = new GeoFrame(54.6, 10.9, North: north);
        var (latitude, longitude) = frame.ToGeo(0, 1000);
        var (x, z) = frame.ToPlace(latitude, longitude);
        Assert.Equal((0, 1000), (Math.Round(x, 4), Math.Round(z, 4)));
        var heading = Math.Atan2((longitude - 10.9) * Math.Cos(54.6 * Math.PI / 180), latitude - 54.6) * 180 / Math.PI;
        Assert.Equal(north, heading, 1);
    }

    public void Dispose()
    {
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    private void Write(string file, string json) => File.WriteAllText(Path.Combine(folder, file), json.Replace('\'', '"'));
}
