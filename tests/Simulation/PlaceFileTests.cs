/*
 * Writes small plans and places into a temporary folder, loads them with PlaceFile.Load and checks
 * what is kept, what is reported through the warnings callback and what is refused with a
 * PlaceException. Some of them go on into TownModel, to show that a town can still be built from
 * what is left, and an indoor one also into Footing, Sight and Ways. Other tests pass the files by
 * and build from polygons in metres or try GeoFrame alone.
 */
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;
using NetTopologySuite.IO;

namespace Lumavo.Simulation.Tests;

public class PlaceFileTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test and each row of data, so folder and warnings start
    /// empty every time.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-place-").FullName;
    private readonly List<string> warnings = [];

    /// <summary>
    /// Each row spoils one feature in one way, such as an outline that crosses itself, a ring
    /// without its closing point or the letter O in a colour. The last value holds what the warning
    /// must contain, with `*` between the parts: "\"Mill\"*not sound" asks for both the name and
    /// the reason.
    /// </summary>
    [Theory]
    [InlineData("{'kind':'castle'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]]", "castle")]
    [InlineData("{'kind':'building','name':'Mill'}", "Polygon", "[[[0,0],[0.0001,0.0001],[0.0001,0],[0,0.0001],[0,0]]]", "\"Mill\"*not sound")]
    [InlineData("{'kind':'green','name':'Yard'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0.0001,0]]]", "\"Yard\"*not closed")]
    [InlineData("{'kind':'building','height':'tall'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]]", "height")]
    [InlineData("{'kind':'building','wall':'#C8O31F'}", "Polygon", "[[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]]", "\"#C8O31F\" is not a colour")]
    [InlineData("{'kind':'street'}", "Point", "[0,0]", "can't be a Point")]
    [InlineData("{'kind':'street','width':0}", "LineString", "[[0,0],[0,0.0001]]", "width")]
    [InlineData("{'kind':'tree'}", "Point", "[0,'north']", "left out")]
    [InlineData("{'kind':'tree'}", "Point", "[120,40]", "far outside")]
    public void What_makes_no_sense_in_the_plan_is_named_and_left_out(string properties, string type, string coordinates, string warning)
    {
        // With two dollar signs, single braces are plain text and double ones insert a value. The
        // blanks after the inserted coordinates keep the closing braces of the JSON apart from
        // those of the insertion.
        Write("plan.geojson", $$"""
            {'type':'FeatureCollection','features':[
              {'properties':{{properties}} ,'geometry':{'type':'{{type}}','coordinates':{{coordinates}} } },
              {'properties':{'kind':'square','name':'Green'},'geometry':{'type':'Polygon','coordinates':[[[0,0],[0,0.0003],[0.0003,0.0003],[0.0003,0],[0,0]]] } } ]}
            """);
        Write("place.json", "{'name':'Test'}");
        var place = PlaceFile.Load(folder, warnings.Add);
        // Exactly one warning may come, and it must hold each part. The sound square beside the
        // spoilt feature has to survive, whatever was wrong with its neighbour.
        Assert.All(warning.Split('*'), part => Assert.Contains(part, Assert.Single(warnings)));
        Assert.Single(place.Plan.Features);
        Assert.NotEmpty(new TownModel(place).Build().Parts);
    }

    /// <summary>As drawing programs write it: every column in each row, every outline in a list, and by hand a comma too many.</summary>
    [Fact]
    public void A_plan_may_leave_values_empty_and_hold_several_outlines_in_one_feature()
    {
        Write("plan.geojson", """
            {'type':'FeatureCollection','features':[
              {'properties':{'kind':'building','name':null,'height':null,'width':null,'roof':null,'wall':'','tiles':'slate'},'geometry':{'type':'MultiPolygon','coordinates':[
                [[[0,0],[0,0.0001],[0.0001,0.0001],[0,0]]],[[[0.0002,0],[0.0002,0.0001],[0.0003,0.0001],[0.0002,0]]]]}},
              {'properties':{'kind':'street'},'geometry':{'type':'MultiLineString','coordinates':[[[0,0],[0,0.0001]]]}}, // the only one
            ]}
            """);
        Write("place.json", "{'accuracy':null}");
        var place = PlaceFile.Load(folder, warnings.Add);
        Assert.Empty(warnings);
        // The building's two outlines become two features of their own, and the street's single
        // line one. The comment and the last comma in the JSON are accepted without a warning.
        Assert.Equal([PlanKind.Building, PlanKind.Building, PlanKind.Street], place.Plan.Features.Select(feature => feature.Kind));
        // An empty value counts as one that was not given: the height falls back to 9 and the
        // accuracy to 4.
        Assert.Equal((9, 4), (place.Plan.Features[0].Height, place.Reception.Accuracy));
    }

    /// <summary>Cutting areas out of each other leaves such splinters: seven centimetres long, a few millimetres wide.</summary>
    [Fact]
    public void A_splinter_in_the_plan_hinders_no_town()
    {
        var splinter = new WKTReader().Read("POLYGON ((-35.173 2.673, -35.193 2.658, -35.213 2.644, -35.142 2.693, -35.173 2.673))");
        // Handing over the polygon directly goes round the checks of PlaceFile, so the building of
        // the town itself has to cope with it.
        Assert.NotEmpty(PlaceTest.Build(new GroundPlan([new PlanFeature(PlanKind.Square, splinter)])).Build().Parts);
    }

    [Fact]
    public void The_sea_round_an_island_goes_on_to_the_horizon()
    {
        // Degrees that were rounded never make quite a square.
        var sea = new WKTReader().Read("POLYGON ((-40.39 -40.4, 40.4 -40.4, 40.4 40.39, -40.39 40.39, -40.39 -40.4), (-9 -9, -9 9, 9 9, 9 -9, -9 -9))");
        var backdrop = PlaceTest.Build(new GroundPlan([new PlanFeature(PlanKind.Water, sea)])).Build().Backdrop!;
        Assert.All(backdrop.Vertices.ToArray(), corner => Assert.Equal(Ground.WaterLevel, corner.Position.Y));
    }

    [Fact]
    public void Broken_entries_and_missing_prints_are_left_out()
    {
        Write("plan.geojson", "{'features':[]}");
        Write("print.svg", "<svg xmlns='http://www.w3.org/2000/svg'/>");
        Write("place.json", """
            {'boards':[{'id':'1','at':[0,0],'print':'nothing.png'},{'id':'2','at':[0,0],'print':'print.svg'},{'at':[0,0]}],
             'props':[{'kind':'dragon','at':[0,0]},{'kind':'bench','at':[1]},{'kind':'boat','at':[1,2],'colour':'blue'},{'kind':'bench','at':[1,2]}],
             'walkers':[{'path':[[0,0]]}], 'lamps':[[1,2],'x'], 'spawns':[{'name':'here','at':[0,1],'heading':'north'}]}
            """);
        var place = PlaceFile.Load(folder, warnings.Add);
        Assert.Equal((0, 1, 0, 1, 0), (place.Boards.Count, place.Props.Count, place.Walkers.Count, place.Lamps.Count, place.Spawns.Count));
        // Three boards (a missing print, an SVG without content, no id), three props (an unknown
        // kind, one coordinate, a colour by name), a walker with a single point, a lamp that is
        // text and a spawn whose heading is text make 9. One bench and one lamp are left.
        Assert.Equal(9, warnings.Count);
        Assert.Contains(warnings, w => w.Contains("nothing.png"));
        Assert.Contains(warnings, w => w.Contains("print.svg"));
    }

    [Fact]
    public void An_edition_puts_up_boards_of_its_own()
    {
        Write("plan.geojson", "{'features':[]}");
        Write("place.json", "{}");
        Directory.CreateDirectory(Path.Combine(folder, "edition"));
        // A real picture is needed, because a board whose print can't be used is left out. Its
        // name is looked up beside boards.json, not in the place's folder.
        File.Copy(Path.Combine(PlaceTest.Town, "prints", "first-ship.png"), Path.Combine(folder, "edition", "print.png"));
        Write("edition/boards.json", "{'boards':[{'id':'7','at':[1,2],'print':'print.png'}]}");
        var place = PlaceFile.Load(folder, warnings.Add, Path.Combine(folder, "edition", "boards.json"));
        // The marker is the print's file name without its ending.
        Assert.Equal(("7", "print"), (place.Boards.Single().Id, place.Boards.Single().Marker));
        // Boards that name another place are passed over in silence: none is put up, and the list
        // of warnings stays empty.
        Write("edition/boards.json", "{'place':'elsewhere','boards':[{'id':'7','at':[1,2],'print':'print.png'}]}");
        Assert.Empty(PlaceFile.Load(folder, warnings.Add, Path.Combine(folder, "edition", "boards.json")).Boards);
        Assert.Empty(warnings);
    }

    [Fact]
    public void A_folder_without_a_place_says_what_is_missing()
    {
        // There is no plan in the folder either, so this also holds that place.json is the first
        // to be missed.
        Assert.Contains("place.json", Assert.Throws<PlaceException>(() => PlaceFile.Load(folder, warnings.Add)).Message);
        Write("place.json", "{ 'name': ");
        Assert.Contains("can't be read", Assert.Throws<PlaceException>(() => PlaceFile.Load(folder, warnings.Add)).Message);
    }

    /// <summary>
    /// Unlike a bad entry in a list, a bad value of the place itself stops the loading. The message
    /// must name the value or the word at fault: a latitude ends at 90, so 139.7 is quoted back.
    /// </summary>
    [Theory]
    [InlineData("{'north':'east'}", "north")]
    [InlineData("{'indoor':'perhaps'}", "perhaps")]
    [InlineData("{'origin':{'latitude':139.7,'longitude':35.7}}", "latitude of 139.7")]
    public void A_place_that_says_nonsense_of_itself_is_refused_with_the_reason(string json, string reason)
    {
        Write("plan.geojson", "{'features':[]}");
        Write("place.json", json);
        Assert.Contains(reason, Assert.Throws<PlaceException>(() => PlaceFile.Load(folder, warnings.Add)).Message);
    }

    /// <summary>Shells end a completed folder's name so, and anchors that were left there bear the place's name.</summary>
    [Fact]
    public void A_folder_is_the_same_place_with_a_slash_at_its_end()
    {
        Write("plan.geojson", "{'features':[]}");
        Write("place.json", "{}");
        // Path.GetFileName answers an empty text for a path that ends in a slash, so the slash
        // must be gone before the folder's name becomes the name of the place.
        var place = PlaceFile.Load(folder + "/", warnings.Add);
        Assert.Equal((folder, Path.GetFileName(folder)), (place.Folder, place.Name));
    }

    [Fact]
    public void Rooms_are_left_only_through_their_doors()
    {
        // A room of 4 by 4 metres with a door in its northern wall.
        Write("plan.geojson", "{'features':["
            + "{'properties':{'kind':'room'},'geometry':{'type':'Polygon','coordinates':[[[0,0],[0.000036,0],[0.000036,0.000036],[0,0.000036],[0,0]]]}},"
            + "{'properties':{'kind':'door'},'geometry':{'type':'LineString','coordinates':[[0.000013,0.000036],[0.000023,0.000036]]}},"
            + "{'properties':{'kind':'square'},'geometry':{'type':'Polygon','coordinates':"
            + "[[[-0.0001,-0.0001],[0.0001,-0.0001],[0.0001,0.0001],[-0.0001,0.0001],[-0.0001,-0.0001]]]}}]}");
        Write("place.json", "{'indoor':true,'accuracy':25}");
        // A degree is about 111,320 metres here, so 0.000036 makes 4.0 metres, the door reaches
        // from x 1.4 to 2.6, and the square outside runs about 11 metres each way.
        var town = new TownModel(PlaceFile.Load(folder, warnings.Add));
        var footing = new Footing(town);
        Assert.Empty(warnings);
        Assert.Equal(new Reception(25, Indoor: true), town.Place.Reception);
        Assert.NotEmpty(town.Build().Parts);
        // The second value is a step, not a goal. Five metres east from (2, 2) would end at 7, but
        // the wall at 4 stops the visitor. Five metres north pass through the door and end at 7.
        Assert.InRange(footing.Move(new(2, 2), new(5, 0)).X, 3, 4);
        Assert.InRange(footing.Move(new(2, 2), new(0, 5)).Y, 6.9f, 7.1f);
        // The same two directions for the eye, at a height of 1 metre: the eastern wall blocks the
        // view, the open door does not.
        Assert.False(new Sight(town).IsOpen(new(2, 1, 2), new(6, 1, 2)));
        Assert.True(new Sight(town).IsOpen(new(2, 1, 2), new(2, 1, 6)));
        // The straight line north at x 3.4 would meet the wall, as the door ends at 2.6, so the
        // way needs one point more than the goal alone.
        Assert.Equal(2, new Ways(town, footing).Find(new(3.4f, 0.6f), new(3.4f, 6)).Count);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(37)]
    public void Places_on_earth_and_in_metres_agree(double north)
    {
        var frame = new GeoFrame(54.6, 10.9, North: north);
        // A kilometre along the place's own z axis. Turned back into metres it must give the same
        // point, and on earth it must lead in the direction of `north`.
        var (latitude, longitude) = frame.ToGeo(0, 1000);
        var (x, z) = frame.ToPlace(latitude, longitude);
        Assert.Equal((0, 1000), (Math.Round(x, 4), Math.Round(z, 4)));
        // A degree of longitude is shorter than one of latitude by the cosine of the latitude,
        // about 0.58 here. East before north in Atan2 gives a bearing, clockwise from north.
        var heading = Math.Atan2((longitude - 10.9) * Math.Cos(54.6 * Math.PI / 180), latitude - 54.6) * 180 / Math.PI;
        Assert.Equal(north, heading, 1);
    }

    public void Dispose()
    {
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Every single quote becomes a double one, which keeps the JSON above readable. The texts can
    /// therefore hold no apostrophe.
    /// </summary>
    private void Write(string file, string json) => File.WriteAllText(Path.Combine(folder, file), json.Replace('\'', '"'));
}
