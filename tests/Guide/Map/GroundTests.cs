/*
 * Checks the ground beneath the markers: map tiles that are fetched and kept, the conversion of
 * coordinates, and outlines read from a city plan. The constructor installs an HTTP handler that
 * records each address and gives a fixed answer, which a test may replace by calling Answer again.
 * Look opens a new tile source and steps through frames, so that tiles are asked for and can
 * arrive. The number of addresses is then compared with the source's Version, which goes up by one
 * for each tile that arrives.
 */
using System.Globalization;

namespace Lumavo.Tests.Map;

public sealed class GroundTests : GuideTest
{
    private const string Server = "https://maps.example/{z}/{x}/{y}.png";

    private static readonly GroundView View = new(MapPoint.At(54.6125, 10.9575), 1, new(800, 600), 1);

    private readonly List<string> asked = [];

    public GroundTests() => Answer(new(HttpOutcome.Success, 200, new Texture(4, 4).EncodePng(), null, "image/png"));

    /// <summary>Workers ask several at a time.</summary>
    private void Answer(HttpAnswer answer) => Http.Handler = (call, _) =>
    {
        lock (asked) asked.Add(call.Address);
        return Task.FromResult(answer);
    };

    /// <summary>
    /// The source is new at each call, so whatever a second call shows without asking the server
    /// was kept outside the first source. Tiles arrive between looks, which is why looks and steps
    /// alternate.
    /// </summary>
    private static TileSource Look(int frames = 20)
    {
        var source = new TileSource(Server);
        source.Open(CancellationToken.None);
        for (int i = 0; i < frames; i++)
        {
            source.Look(View);
            Host.Step(1 / 60.0);
        }
        return source;
    }

    [Fact]
    public void Tiles_come_from_the_middle_outwards_and_are_there_offline_afterwards()
    {
        var source = Look();
        var (longitude, latitude) = (10.9575, double.DegreesToRadians(54.6125));
        // The usual web map numbering at zoom 17, with 131072 tiles to a side. For x: (10.9575 +
        // 180) / 360 × 131072 = 69525.5, so column 69525.
        int x = (int)((longitude + 180) / 360 * (1 << 17)), y = (int)((1 - Math.Asinh(Math.Tan(latitude)) / Math.PI) / 2 * (1 << 17));
        // Several requests run at once, so the middle tile need not be the very first, just among
        // the first six.
        Assert.Contains(string.Create(CultureInfo.InvariantCulture, $"https://maps.example/17/{x}/{y}.png"), asked.Take(6));
        Assert.InRange(asked.Count, 9, 16);
        Assert.Equal(asked.Count, asked.Distinct().Count());
        Assert.Equal(asked.Count, source.Version);

        int before = asked.Count;
        Lumavo.Engine.Network.Connection = Connection.None;
        // Without a connection a new source reaches the same Version while no address is added, so
        // the tiles came from the disk.
        Assert.Equal(before, Look().Version);
        Assert.Equal(before, asked.Count);
    }

    [Fact]
    public void A_tile_that_failed_is_asked_for_again_after_a_while()
    {
        Answer(new(HttpOutcome.HttpError, 503, [], "busy", null));
        var source = Look();
        int before = asked.Count;
        // The wait before another try is over after 16 seconds; a single further look is then
        // enough to ask again.
        Host.Run(16);
        source.Look(View);
        Host.Run(0.1);
        Assert.True(asked.Count > before);
        Assert.Empty(source.Layers);
    }

    [Fact]
    public void A_disk_that_takes_no_tiles_leaves_the_map_as_it_is()
    {
        // A file bearing the folder's name keeps tiles from being stored there.
        File.WriteAllText(Path.Combine(Files.DataFolder, "MapTiles"), "no folder");
        var source = Look();
        Assert.Equal(asked.Count, source.Version);
        // No tile is asked for twice, although none could be kept on disk.
        Assert.Equal(asked.Count, asked.Distinct().Count());
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(54.6125, 10.9575)]
    [InlineData(-33.9, 151.2)]
    public void Places_come_back_from_the_flat_map_unchanged(double latitude, double longitude)
    {
        var back = MapPoint.At(latitude, longitude).ToGeo();
        // Nine decimals of a degree are about a tenth of a millimetre, which leaves room for
        // rounding in the calculation there and back.
        Assert.Equal((latitude, longitude), (Math.Round(back.latitude, 9), Math.Round(back.longitude, 9)));
    }

    [Fact]
    public void A_faulty_outline_is_named_and_leaves_the_rest_of_the_map()
    {
        // The first outline does not return to its starting point and the second has a word for a
        // coordinate. The third is sound.
        const string plan = """
            {"type":"FeatureCollection","features":[
              {"type":"Feature","properties":{"kind":"green"},"geometry":{"type":"Polygon","coordinates":[[[0,0],[0,0.001],[0.001,0.001],[0.001,0]]]}},
              {"type":"Feature","properties":{"kind":"tree"},"geometry":{"type":"Point","coordinates":["north",0]}},
              {"type":"Feature","properties":{"kind":"street"},"geometry":{"type":"LineString","coordinates":[[0,0],[0,0.001]]}}]}
            """;
        List<string> warnings = [];
        Log.Written += line => warnings.Add(line.Text);
        CityPlan.Read(plan, new(null));
        // Features are counted from 1, and nine characters are just enough for "Feature 1".
        Assert.Equal(["Feature 1", "Feature 2"], warnings.Select(text => text[..9]));
        Assert.Equal(["street"], CityPlan.Shapes(plan).Select(thing => thing.Kind));
    }

    /// <summary>
    /// A yard in the middle of a hand-drawn plan has corners at its edge, a wood cut out of a larger plan ends along whole sides. The street lies
    /// along the southern edge of both.
    /// </summary>
    [Theory]
    [InlineData("[0,0.002],[0.002,0],[0.004,0.002],[0.002,0.004],[0,0.002]", false)]
    [InlineData("[0,0],[0.004,0],[0.004,0.004],[0,0.004],[0,0]", true)]
    public void Only_what_was_cut_off_goes_on_beyond_the_plan(string green, bool goesOn)
    {
        // The comment and the trailing commas are deliberate: a plan written by hand may contain
        // them and must still be read. Three braces mark the inserted value, so the double braces
        // of the JSON stay text.
        var layers = CityPlan.Read($$$"""
            {"features":[
              {"type":"Feature","properties":{"kind":"green"},"geometry":{"type":"Polygon","coordinates":[[{{{green}}}]]}},
              {"type":"Feature","properties":{"kind":"street"},"geometry":{"type":"LineString","coordinates":[[0.001,0],[0.003,0]]}}, // by hand
            ]}
            """, new(null));
        // The green is 0.004 degrees wide, about 445 map units, so more than 1000 means that it
        // was carried on past the plan's edge.
        Assert.Equal(goesOn, Bounds(layers[1]).Width > 1000);
        // The southern edge lies 0.002 degrees from the plan's middle, about 222.6 units. The
        // street has to remain there in both cases.
        Assert.InRange(Bounds(layers[5]).Top, -250, -220);

        // Fails unless the layer holds exactly one feature with exactly one style.
        static SkiaSharp.SKRect Bounds(Mapsui.Layers.ILayer layer) =>
            Assert.IsType<ShapeStyle>(Assert.Single(Assert.Single(((Mapsui.Layers.MemoryLayer)layer).Features).Styles)).Path.Bounds;
    }
}
