/*
 * Checks how the visitor gets about: the footing that keeps feet out of walls, the search for a
 * way, errands to boards and goals, and the keys, clicks and panel that control them. Footing and
 * Ways are also tried alone, the latter in towns made of a few shapes. The other tests give an
 * order or feed input and then let the host run, because visitor, hand and location only change
 * with its frames. What they compare is mostly Place.Visitor before and after.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Panel;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Tests;

public class WalkingTests : PlaceTest
{
    /// <summary>Seconds that nobody needs to cross the town.</summary>
    private const double LongestWalk = 900;

    [Fact]
    public void Wherever_a_visitor_stumbles_about_no_wall_lets_them_in_and_no_corner_keeps_them()
    {
        var footing = new Footing(Place.Town);
        var houses = Place.Data.Plan.Of(PlanKind.Building).Select(b => Ground.Rings(b.Shape).First()).ToArray();
        // The fixed seed repeats the same walks, so a failure can be looked at again.
        var chance = new Random(5);
        foreach (var spawn in Place.Data.Spawns)
        {
            for (var walk = 0; walk < 40; walk++)
            {
                var at = spawn.At;
                for (var leg = 0; leg < 25; leg++)
                {
                    var (sin, cos) = MathF.SinCos((float)chance.NextDouble() * MathF.Tau);
                    // 150 steps of 1.4 / 20 = 0.07 make a leg of 10.5 if nothing is in the way.
                    // Small steps matter: each one is stopped or turned aside by Footing on its
                    // own.
                    for (var step = 0; step < 150; step++) at = footing.Move(at, new Vector2(sin, cos) * (1.4f / 20));
                    Assert.DoesNotContain(houses, ring => Planar.Inside(ring, at));
                }
                // Tries 16 directions, 22.5 degrees apart, with 20 steps of 0.07, so 1.4 is the
                // most to be had. The best must exceed 1, or the visitor is caught in a corner.
                var moved = Enumerable.Range(0, 16).Max(i =>
                {
                    var (sin, cos) = MathF.SinCos(i * MathF.Tau / 16);
                    var to = at;
                    for (var step = 0; step < 20; step++) to = footing.Move(to, new Vector2(sin, cos) * 0.07f);
                    return (to - at).Length();
                });
                Assert.True(moved > 1, $"Stuck at {at} after walking from {spawn.Name}.");
            }
        }
    }

    /// <summary>
    /// A board can be named by its id, but also by other names, such as that of its picture.
    /// </summary>
    [Theory]
    [InlineData("101")]
    [InlineData("The weighed whale")]
    [InlineData("104")]
    [InlineData("105")]
    [InlineData("old-light")]
    public void Every_board_can_be_walked_to_and_read(string board)
    {
        Assert.True(Await(Place.WalkTo(board), LongestWalk));
        Assert.True(Await(Place.LookAt(board)));
        var print = Place.Find(board)!.Value;
        Assert.InRange(Vector3.Distance(print, Place.Visitor.Eye), 0.6f, 1.8f);
        // The line ends 0.1 before the print, so that the board itself doesn't count as an
        // obstacle.
        Assert.True(new Sight(Place.Town).IsOpen(Place.Visitor.Eye, print + Vector3.Normalize(Place.Visitor.Eye - print) * 0.1f));
    }

    [Fact]
    public void Whoever_leans_on_a_wall_finds_the_way_to_the_next_place()
    {
        var footing = new Footing(Place.Town);
        foreach (var spawn in Place.Data.Spawns)
        {
            for (var i = 0; i < 12; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
                // A single move of 40 ends where the footing stops it, which leaves the visitor
                // close against whatever stands in that direction.
                Stand(footing.Move(spawn.At, new Vector2(sin, cos) * 40), 0);
                var leaning = Place.Visitor.At;
                Assert.True(Await(Place.WalkTo("104"), LongestWalk), $"Nobody comes from {leaning} to the board.");
            }
        }
    }

    /// <summary>Tours often say where a house lies, and mean its door. The river has no bridge.</summary>
    [Theory]
    [InlineData("the middle of a large hall", 0, 25, true)]
    [InlineData("a closed yard", 100, 25, true)]
    [InlineData("the other bank", 0, -90, false)]
    public void A_way_ends_as_near_to_a_place_as_feet_can_come(string place, float x, float z, bool isNear)
    {
        // A second ring in the shape is a hole, which makes the yard of the second building.
        PlanFeature Area(PlanKind kind, float height, string shape) => new(kind, new NetTopologySuite.IO.WKTReader().Read($"POLYGON ({shape})")) { Height = height };
        var town = Build(new GroundPlan([
            Area(PlanKind.Square, 0, "(-150 -150, 150 -150, 150 150, -150 150, -150 -150)"),
            Area(PlanKind.Building, 9, "(-30 5, 30 5, 30 45, -30 45, -30 5)"),
            Area(PlanKind.Building, 9, "(80 5, 120 5, 120 45, 80 45, 80 5), (90 15, 110 15, 110 35, 90 35, 90 15)"),
            Area(PlanKind.Water, 0, "(-150 -60, 150 -60, 150 -40, -150 -40, -150 -60)")]));
        // The river crosses the whole square from edge to edge, so no way leads around it.
        var way = new Ways(town, new Footing(town)).Find(Vector2.Zero, new(x, z));
        // An empty way means that there is none.
        Assert.True(isNear == way.Count > 0, place);
        // Both goals lie 20 from the nearest outer wall: the hall reaches from z = 5 to 45 with
        // the goal at 25, and the yard's building from x = 80 to 120 with the goal at 100. The
        // rest is room for the feet.
        if (isNear) Assert.InRange((way[^1] - new Vector2(x, z)).Length(), 20, 22);
    }

    /// <summary>It took half a second of the program's time before each walk.</summary>
    [Fact]
    public void A_short_way_costs_no_more_in_a_place_that_is_kilometres_wide()
    {
        var square = NetTopologySuite.Geometries.GeometryFactory.Default.ToGeometry(new(-1500, 1500, -1500, 1500));
        var town = Build(new GroundPlan([new PlanFeature(PlanKind.Square, square)]));
        var ways = new Ways(town, new Footing(town));
        // Memory is measured instead of time, as it doesn't depend on how busy the machine is.
        // Town, footing and ways are made before, so only the search counts.
        var before = GC.GetAllocatedBytesForCurrentThread();
        // Over open ground the way is a single point.
        Assert.Single(ways.Find(Vector2.Zero, new(30, 10)));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 5_000_000);
    }

    [Fact]
    public void A_long_walk_always_ends_in_the_same_state()
    {
        var first = LongWalk();
        // The compared text contains the clock, so the second walk needs a host that starts from
        // the beginning, and a place opened on it.
        Restart();
        using var again = SimulatedPlace.Open(Town);
        Assert.Equal(first, LongWalk(again));

        string LongWalk(SimulatedPlace? place = null)
        {
            place ??= Place;
            foreach (var goal in new[] { "106", "105", "104" }) Assert.True(Await(place.WalkTo(goal), LongestWalk));
            // Position, pose of the phone and time go into one text, so a difference in any of
            // them fails the test.
            return $"{place.Visitor.At} {place.Visitor.Device} {Clock.Time}";
        }
    }

    [Fact]
    public void Walking_can_stop_at_a_distance()
    {
        Stand(new Vector2(-200, -110), 90);
        Assert.True(Await(Place.WalkTo("101", stopAt: 50), LongestWalk));
        // This is the straight distance to the board, not the rest of the way. The visitor may end
        // a little nearer than asked.
        Assert.InRange((Place.Data.Boards.First(b => b.Id == "101").At - Place.Visitor.At).Length(), 48.5f, 50.1f);
    }

    [Fact]
    public void The_hand_is_never_still_but_hardly_moves_and_goes_wherever_the_visitor_looks()
    {
        var eye = Place.Visitor.Eye;
        var before = Place.Visitor.Device;
        for (var i = 0; i < 600; i++)
        {
            // After five of the ten seconds the visitor turns around and looks down; the limits
            // below hold during the turn as well.
            if (i == 300) _ = Place.Errand.Look(Place.Visitor.Yaw + 150, 30);
            Host.Step(1 / 60.0);
            var now = Place.Visitor.Device;
            Assert.NotEqual(before, now);
            // The lower limit matters too: the phone never points exactly where the visitor looks.
            Assert.InRange(Angles.Between(now.Rotation, Angles.ToRotation(Place.Visitor.Pitch, Place.Visitor.Yaw, 0)), 0.2f, 0.8f);
            Assert.InRange(Vector3.Distance(now.Position, eye), 0, 0.02f);
            before = now;
        }
    }

    [Fact]
    public void The_phone_knows_where_on_earth_it_is()
    {
        Location.Start();
        // The first fix takes a while, hence the long run.
        Host.Run(12);
        Assert.Equal(LocationStatus.Running, Location.Status);
        var (x, z) = Place.Data.Frame.ToPlace(Location.Fix.Latitude, Location.Fix.Longitude);
        // The fix may be wrong, but by no more than the accuracy it states itself.
        Assert.InRange((new Vector2((float)x, (float)z) - Place.Visitor.At).Length(), 0, Location.Fix.HorizontalAccuracy);
        Assert.InRange(MathF.Abs(Angles.Difference(Location.TrueHeading, Place.Visitor.Yaw)), 0, 3);

        Permissions.Set(DevicePermission.Location, PermissionState.Denied);
        Host.Run(1);
        // Taking the permission away also ends a service that is already running.
        Assert.Equal(LocationStatus.Failed, Location.Status);
    }

    [Fact]
    public void While_the_phone_hangs_a_click_on_the_ground_walks_there()
    {
        Stand(new Vector2(-60, -40), 40);
        Strike(Key.H);
        Assert.True(Desk.IsDeviceSmall);
        Assert.True(Sensors.Acceleration.Y > 0.9f, "A hanging phone feels its top pulled down.");

        var before = Place.Visitor.At;
        Desk.Click(Desk.Size * new Vector2(0.5f, 0.3f));
        Host.RunUntil(() => !Place.Errand.IsWalking, 30);
        var way = Place.Visitor.At - before;
        Assert.InRange(way.Length(), 5.5f, 7);
        // With X before Y, Atan2 gives the angle from the z axis towards x, as yaw does. The click
        // lies in the middle of the width, so the way must keep to the yaw of 40 within 10
        // degrees.
        Assert.InRange(MathF.Atan2(way.X, way.Y) * 180 / MathF.PI, 30, 50);
    }

    [Theory]
    [InlineData(Key.W, 0, 1)]
    [InlineData(Key.D, 1, 0)]
    [InlineData(Key.S, 0, -1)]
    public void Keys_walk_at_a_persons_pace(Key key, int x, int z)
    {
        // With a yaw of 0, W leads along z and D along x, as the cases expect.
        Stand(new Vector2(-46, -42), 0);
        var before = Place.Visitor.At;
        InputFeed.KeyDown(key);
        Host.Run(2);
        InputFeed.KeyUp(key);
        var way = Place.Visitor.At - before;
        // The dot product counts only the way in the wanted direction; steps to the side add
        // nothing.
        Assert.InRange(Vector2.Dot(way, new Vector2(x, z)), 2.4f, 2.9f);
        Host.Run(0.6);
        // After the key is released the visitor slows down and must stand completely still within
        // 0.6 seconds.
        Assert.Equal(0, Place.Visitor.Speed);
    }

    [Fact]
    public void The_panel_changes_the_place()
    {
        Strike(Key.F2);
        Panel.Node.FindNodes("Place.Covered").Single().Find<Toggle>()!.IsOn = true;
        Assert.True(Place.Settings.Covered);
        Panel.Node.Find<Slider>()!.Value = 23;
        Assert.True(Place.IsDark);
        // The panel is a canvas, but a search through the scenes of the program must not come upon
        // it.
        Assert.Null(Scenes.FindNode("Simulation"));
    }

    [Fact]
    public void Where_the_desk_is_free_the_panel_lies_there_and_takes_touches_but_no_gestures()
    {
        Strike(Key.F2);
        Assert.False(Panel.IsOnDesk);
        Strike(Key.H);
        Assert.True(Panel.IsOnDesk);

        var gestures = 0;
        Fingers.Down += _ => gestures++;
        var corners = Panel.Node.FindNodes("Place.Covered").Single().Rect.WorldCorners;
        // Corners 0 and 2 lie opposite each other, so their mean is the middle of the toggle.
        var place = new Vector2(corners[0].X + corners[2].X, corners[0].Y + corners[2].Y) / 2;
        Assert.False(Screen.Holds(place));
        Assert.True(Desk.TakesTouch(place));
        // Press and release each get a frame of their own, so that the toggle sees one after the
        // other.
        InputFeed.Press(0, place);
        Host.Step(1 / 60.0);
        InputFeed.Release(0);
        Host.Step(1 / 60.0);
        // The touch has switched the toggle, yet Fingers, where the program hears of gestures, has
        // told nothing.
        Assert.Equal((true, 0), (Place.Settings.Covered, gestures));
    }

    /// <summary>Metres from the end of the way to the foot of the thing that the scene is about.</summary>
    [Theory]
    [InlineData(6, 0)]
    [InlineData(1, 0)]
    [InlineData(0, 2)]
    public void The_key_G_shows_the_thing_itself_not_the_floor_before_it(float ahead, float before)
    {
        Stand(new Vector2(-130, -112), 90);
        Vector2 end = new(-120, -112), thing = end + new Vector2(ahead, 0);
        // Where thing and end are the same, the visitor stops about 2 before it; otherwise the way
        // goes to its end. Goals are given in session coordinates, hence InWorld.
        Place.Goal = () => Place.GoalAt(InWorld(end), InWorld(thing), seenFrom: 2.5f);
        Strike(Key.G);
        Host.Run(15);
        Assert.InRange((Place.Visitor.At - end).Length(), before - 0.5f, before + 0.5f);
        Assert.InRange(Place.Visitor.Yaw, 80, 100);
        Assert.InRange(Place.Visitor.Pitch, 10, 15.1f);

        Vector3 InWorld(Vector2 at) => Place.Phone.Space.ToSession(at.Up(Place.Town.Terrain.Height(at)));
    }

    /// <summary>
    /// Searched anew at each use; of several canvases with this name the last one counts.
    /// </summary>
    private static Canvas Panel => Canvas.All.Last(canvas => canvas.Node.Name == "Simulation");

    /// <summary>
    /// Holds the key for half a second and runs on a little after the release, so that its effects
    /// are there when the method returns.
    /// </summary>
    private static void Strike(Key key)
    {
        InputFeed.KeyDown(key);
        Host.Run(0.5);
        InputFeed.KeyUp(key);
        Host.Run(0.1);
    }

    [Fact]
    public void The_keys_are_explained_until_they_have_been_used()
    {
        Stand(new Vector2(-150, -110), 90);
        var board = Place.Data.Boards.First(b => b.Id == "101");
        var (latitude, longitude) = Place.Data.Frame.ToGeo(board.At.X, board.At.Y);
        // Here the goal is given in latitude and longitude, so it passes through the frame of the
        // place and back.
        Place.Goal = () => Place.GoalAt(latitude, longitude);
        Place.Lesson = () => Lesson.Walking;
        Host.Run(2);
        Assert.True(IsHintShown());

        InputFeed.KeyDown(Key.G);
        // One frame with the key down is enough to start the walk, which then goes on by itself.
        Host.Step(1 / 60.0);
        InputFeed.KeyUp(Key.G);
        Host.Run(20);
        Assert.InRange((board.At - Place.Visitor.At).Length(), 0.6f, 1.8f);
        Assert.False(IsHintShown());

        static bool IsHintShown() =>
            Canvas.All.Single(canvas => canvas.Node.Name == "Hint").Node.Find<RichLabel>()!.PlainText.StartsWith("W A S D", StringComparison.Ordinal);
    }
}
