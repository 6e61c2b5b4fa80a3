/*
 * Tries anchors that are kept under an id and the phone's position on earth, against the simulated
 * place, which knows the true answer. Requests are answered while the host runs, so Await moves it
 * on until a state is reached. Poses come back in the session's coordinates and go through
 * ArOrigin and Phone.Space into those of the place before they are compared.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;

namespace Lumavo.Simulation.Tests;

/// <summary>Anchors that outlive a session, and the place on earth.</summary>
public sealed class PlaceServiceTests : PlaceTest
{
    /// <summary>
    /// The Y of such a vector is the place's Z, as it is a point on the map without a height.
    /// </summary>
    private static readonly Vector2 OnTheMarket = new(-52, -42);

    private readonly List<string> warnings = [];

    public PlaceServiceTests() => Log.Written += line => { if (line.Kind == LogKind.Warning) warnings.Add(line.Text); };

    /// <summary>
    /// Gives the anchor back even when the time runs out. Its state is then still InProgress, and
    /// the caller's check on the state reports it.
    /// </summary>
    private static ArKeptAnchor Await(ArKeptAnchor? kept, double seconds = 8)
    {
        Host.RunUntil(() => kept!.State != ArKeptState.InProgress, seconds);
        return kept!;
    }

    /// <summary>
    /// ArServices has to be on the rig, since without it being enabled Resolve answers null. The
    /// run afterwards gives the services time to get ready.
    /// </summary>
    private static Node SwitchOn()
    {
        var rig = SwitchArOn();
        rig.Add(new ArServices());
        rig.Add(new ArEarth { IsOn = true });
        Host.Run(1.5);
        return rig;
    }

    /// <summary>Two metres before the visitor, on the ground.</summary>
    private string LeaveAnchor(int days = 365)
    {
        Stand(OnTheMarket, 30);
        Place.Visitor.Turn(0, 30);
        var rig = SwitchOn();
        // The session's axes follow the visitor's heading at its start, so a turn of 20 degrees
        // here is 30 + 20 = 50 in the place, the number the test looks for later.
        var anchor = ArAnchors.Current!.Create(new Pose(Camera.Main!.Node.Position + new Vector3(0, -1.4f, 2), Angles.ToRotation(0, 20, 0)));
        var kept = Await(ArAnchors.Current.Host(anchor, days));
        Assert.Equal(ArKeptState.Success, kept.State);
        // Ends this session, so that the id is the only thing the next one can find the anchor by.
        rig.DestroyNow();
        return kept.AnchorId;
    }

    [Fact]
    public void An_anchor_is_found_again_where_it_was_left_by_who_looks_there()
    {
        var id = LeaveAnchor();
        // For a heading of 30 degrees this is (0.5, 0.87), so the anchor's spot is about (-51,
        // -40.3). The second visitor stands 6 metres along the same line, with the spot 4 metres
        // behind.
        var ahead = new Vector2(MathF.Sin(30 * MathF.PI / 180), MathF.Cos(30 * MathF.PI / 180));
        var spot = OnTheMarket + ahead * 2;

        // Another visit begins elsewhere and faces away.
        Stand(OnTheMarket + ahead * 6, 30);
        SwitchOn();
        var found = ArAnchors.Current!.Resolve(id)!;
        // Waiting alone must not find it; only the turn by 180 degrees brings the spot into view.
        Host.Run(4);
        Assert.Equal(ArKeptState.InProgress, found.State);
        Place.Visitor.Turn(180, 20);
        Await(found);
        var inPlace = Place.Phone.Space.ToPlace(ArOrigin.Current!.ToSession(found.Node.WorldPose));
        Assert.InRange(Vector2.Distance(spot, new(inPlace.Position.X, inPlace.Position.Z)), 0, 0.05f);
        Assert.Equal(50, Angles.From(inPlace.Rotation).Y, 1f);
    }

    /// <summary>
    /// All the files are written for every row and the id picks one. The first id would lead out of
    /// the anchor folder, and the second has no file.
    /// </summary>
    [Theory]
    [InlineData("../elsewhere", "no anchor's id")]
    [InlineData("nobody", "nobody has left it")]
    [InlineData("cut-off", "can't be found")]
    [InlineData("endless", "makes no sense")]
    [InlineData("elsewhere", "another place, moon")]
    [InlineData("old", "last day was 2020-01-01")]
    [InlineData("undated", "until which day")]
    public void What_cannot_be_found_is_named(string id, string reason)
    {
        Keep("cut-off", "{\"Id\":");
        Keep("endless", """{"Place":"town","Position":{"x":"NaN","y":0,"z":0},"Rotation":{"x":0,"y":0,"z":0,"w":1},"LastDay":"2030-01-01"}""");
        Keep("elsewhere", """{"Place":"moon","Position":{"x":0,"y":0,"z":0},"Rotation":{"x":0,"y":0,"z":0,"w":1},"LastDay":"2030-01-01"}""");
        Keep("old", """{"Place":"town","Position":{"x":0,"y":0,"z":0},"Rotation":{"x":0,"y":0,"z":0,"w":1},"LastDay":"2020-01-01"}""");
        Keep("undated", """{"Place":"town","Position":{"x":0,"y":0,"z":0},"Rotation":{"x":0,"y":0,"z":0,"w":1}}""");
        SwitchOn();
        // The state is the same for all these causes, so only the latest warning tells them apart.
        Assert.Equal(ArKeptState.NotFound, Await(ArAnchors.Current!.Resolve(id)).State);
        Assert.Contains(reason, warnings[^1]);

        void Keep(string name, string text) => Files.Write(Path.Combine(Place.Settings.AnchorFolder, name + ".json"), text);
    }

    [Fact]
    public void Houses_tell_where_on_earth_the_phone_is()
    {
        Stand(OnTheMarket, 30);
        Place.Visitor.Turn(0, 80);
        SwitchOn();
        Host.Run(3);
        Assert.Equal((ArEarthState.Enabled, 8), (ArEarth.Current!.State, (int)MathF.Round((float)ArEarth.Current.CameraPose.HorizontalAccuracy)));

        // Before this turn the accuracy stays at 8 metres; with the houses in view for 11 seconds
        // it comes down to 0.6.
        Place.Visitor.Turn(0, -85);
        Host.Run(11);
        var camera = ArEarth.Current.CameraPose;
        Assert.Equal((0.6, 1.5), (Math.Round(camera.HorizontalAccuracy, 1), Math.Round(camera.YawAccuracy, 1)));
        // The camera's heading counts from true north and the visitor's yaw from the place's own
        // axis; the frame's North is the difference.
        Assert.InRange(Angles.Difference(Place.Visitor.Yaw + (float)Place.Data.Frame.North, (float)camera.Heading), -2, 2);

        var goal = OnTheMarket + new Vector2(5, 8);
        var (latitude, longitude) = Place.Data.Frame.ToGeo(goal.X, goal.Y);
        var request = ArEarth.Current.AnchorOnTerrain(latitude, longitude, 0, Quaternion.Identity);
        Assert.True(Host.RunUntil(() => request.State == ArRequestState.Done, 2));
        var found = Place.Phone.Space.ToPlace(ArOrigin.Current!.ToSession(request.Anchor!.Node.WorldPose));
        // The lower bound matters too: an anchor set by the position on earth must miss by a
        // little, as the accuracy of 0.6 metres has it.
        Assert.InRange(Vector2.Distance(goal, new(found.Position.X, found.Position.Z)), 0.05f, 1);
        // An anchor without rotation faces true north, which seen from the place's axes is minus
        // the frame's North.
        Assert.InRange(Angles.Difference(Angles.From(found.Rotation).Y, -(float)Place.Data.Frame.North), -2, 2);
    }

    [Fact]
    public void Services_can_be_off_refuse_or_be_silent()
    {
        // A silent service leaves the request open for all 10 seconds. The same request then ends
        // once the service refuses, without being asked again.
        Place.Settings.Services = ServiceManner.Silent;
        var rig = SwitchOn();
        var waiting = ArAnchors.Current!.Resolve("any")!;
        Host.Run(10);
        Assert.Equal((ArKeptState.InProgress, ArEarthState.NotReady), (waiting.State, ArEarth.Current!.State));
        Place.Settings.Services = ServiceManner.Refuses;
        Assert.Equal((ArKeptState.NotAuthorised, ArEarthState.NotAuthorised), (Await(waiting).State, ArEarth.Current.State));
        // Switched off on the rig, Resolve gives no request at all, and the earth reports
        // SwitchedOff although the service is still set to refuse.
        rig.Get<ArServices>()!.Enabled = false;
        Assert.Null(ArAnchors.Current.Resolve("any"));
        Assert.Equal(ArEarthState.SwitchedOff, ArEarth.Current.State);
    }
}
