/*
 * Checks what the simulated AR session recognises: planes, prints, the camera picture, and how it
 * loses and regains its way. Most tests stand the visitor somewhere, switch AR on and let the host
 * run, since planes and images only appear as frames pass. Two of them skip the host and ask
 * PrintFinder or PlaneFinder directly in a town built for the purpose. Positions come in two
 * systems: AR objects use those of the session, and Place.Phone.Space.ToPlace turns them into
 * those of the town.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;
using ZXing;
using ZXing.Common;
using ZXing.QrCode;

namespace Lumavo.Simulation.Tests;

public class TrackingTests : PlaceTest
{
    private static readonly Vector2 BeforeFirstBoard = new(-62, -115.7f);

    [Fact]
    public void Planes_are_earned_by_moving_and_grow()
    {
        Stand(new Vector2(-60, -40), 40);
        // Yaw comes first, then pitch; a positive pitch looks down, here at the ground.
        Place.Visitor.Turn(0, 35);
        SwitchArOn();
        var planes = ArPlanes.Current!;
        Host.Run(4);
        Assert.Equal(ArTrackingState.Tracking, ArSession.Current!.TrackingState);
        // Four seconds on one spot are enough for tracking, but not for a plane.
        Assert.Empty(planes.Planes);

        // The task isn't awaited: the walk goes on in the frames that Host.Run plays.
        _ = Place.Errand.WalkTo(new Vector2(-52, -32));
        Host.Run(3);
        // A plane that was merged into another can still be in the list, so it is left out, as are
        // the small ones.
        var floor = Assert.Single(planes.Planes, p => p.MergedInto == null && p.Size.X > 1);
        Assert.Equal(ArPlaneAlignment.HorizontalUp, floor.Alignment);
        // The height is that of the session, whose zero lies about 1.4 above the ground here.
        Assert.InRange(floor.Centre.Y, -1.45f, -1.35f);
        var before = floor.Size;
        Host.Run(4);
        Assert.True(floor.Size.X * floor.Size.Y > before.X * before.Y);

        var hit = ArSession.Current.Node.Find<ArRaycasts>()!.Cast(new Ray(Camera.Main!.Node.Position, Vector3.Normalize(new Vector3(0, -1, 0.3f))));
        Assert.Equal(floor.PlaneId, hit[0].PlaneId);
    }

    [Fact]
    public void Walls_become_upright_planes()
    {
        Stand(new Vector2(-100, -58.5f), 0);
        SwitchArOn();
        _ = Place.Errand.WalkTo(new Vector2(-97, -58));
        Host.Run(2.4);
        // The difference brings the yaw to 10 wherever the walk left it, and the negative pitch
        // lifts the view to the wall.
        Place.Visitor.Turn(Angles.Difference(Place.Visitor.Yaw, 10), -10);
        Host.Run(3);
        // Up is the normal of a plane, so on a wall it lies level and its Y is close to 0.
        Assert.Contains(ArPlanes.Current!.Planes, p => p.Alignment == ArPlaneAlignment.Vertical && MathF.Abs(p.Node.Up.Y) < 0.01f);
    }

    [Fact]
    public void A_print_is_found_exactly_where_it_hangs()
    {
        Stand(BeforeFirstBoard, 180);
        SwitchArOn();
        var told = new List<ArImagesChange>();
        ArImages.Current!.Changed += told.Add;
        Host.Run(0.85);
        // Finding takes time: nothing is told after 0.85 seconds, but the print must be there
        // after 1.35.
        Assert.Empty(told);
        Host.Run(0.5);
        Assert.Single(told[0].Added);
        // The print is added once; each later change only updates it.
        Assert.All(told.Skip(1), t => Assert.Single(t.Updated));

        var image = told[0].Added[0];
        var print = Place.Find("101")!.Value;
        Assert.InRange(Vector3.Distance(Place.Phone.Space.ToPlace(image.Node.Position), print), 0, 0.001f);
        // The image lies in its node like a sheet on a floor: Forward runs up the print, and Up
        // points out of it, against the view of the camera.
        Assert.InRange(image.Node.Forward.Y, 0.9999f, 1);
        Assert.True(Vector3.Dot(image.Node.Up, Camera.Main!.Node.Forward) < -0.95f);

        Place.Visitor.Turn(120, 0);
        Host.Run(0.2);
        // Out of view the image is kept as Limited. That is told once, and then the changes stop,
        // so the count must hold for a second.
        Assert.Equal(ArTrackingState.Limited, image.TrackingState);
        var count = told.Count;
        Host.Run(1);
        Assert.Equal(count, told.Count);
    }

    /// <summary>
    /// The offsets count from the board, with its front towards positive away. In the second case
    /// the print is seen atan(2.2 / 0.9), about 68 degrees, off its normal.
    /// </summary>
    [Theory]
    [InlineData(0, 5.2f, "too far")]
    [InlineData(2.2f, 0.9f, "too slanted")]
    [InlineData(0, -1.4f, "from behind")]
    public void A_print_is_not_found_when_no_camera_could(float aside, float away, string why)
    {
        var board = Place.Data.Boards.First(b => b.Id == "101").At;
        var at = board + new Vector2(aside, away);
        Stand(at, 0);
        // The view is on the print before AR starts, so only distance, slant or side can keep it
        // from being found.
        Await(Place.LookAt("101"));
        SwitchArOn();
        var found = false;
        ArImages.Current!.Changed += _ => found = true;
        Host.Run(3);
        Assert.False(found, why);
    }

    [Fact]
    public void One_picture_on_two_boards_is_found_at_either()
    {
        var board = Place.Data.Boards.First(b => b.Id == "101");
        // The copy keeps the picture and hangs 30 to the side, so the name of the picture alone
        // can't tell which board is seen.
        var town = Build(new GroundPlan([]), board, board with { Id = "copy", At = board.At + new Vector2(30, 0) });
        var (finder, library) = (new PrintFinder(town, new Sight(town)), new ArImageLibrary([new(board.Marker, board.Width)]));
        foreach (var print in town.Place.Boards.Select(town.PrintOf))
        {
            // The lens hangs 1.2 in front of the print and looks straight back at it.
            var lens = new Lens(new Pose(print.Centre + print.Facing * 1.2f, Angles.Look(-print.Facing, Vector3.UnitY)), 56, 1.6f);
            var found = finder.Look(lens, new SessionSpace(), library, 2);
            // The centre can be compared directly, because a new SessionSpace still agrees with
            // the coordinates of the place.
            Assert.Equal((print.Centre, ArTrackingState.Tracking), (Assert.Single(found).Pose.Position, found[0].Tracking));
        }
    }

    /// <summary>A ship placed on a street of 20 percent stands there as well as on a flat square.</summary>
    [Theory]
    [InlineData(0.2f, true)]
    [InlineData(0.6f, false)]
    public void A_hilly_street_has_a_floor_and_a_bank_has_none(float grade, bool hasFloor)
    {
        var (factory, reach) = (NetTopologySuite.Geometries.GeometryFactory.Default, 40);
        // Twenty nested rectangles whose near edges lie 2 apart, from -20 to 18. Each is 2 * grade
        // higher than the one before: with 0.2 that is 0.4 a step and 7.6 at the last.
        var contours = Enumerable.Range(0, 20).Select(i =>
            new PlanFeature(PlanKind.Contour, factory.ToGeometry(new(-reach, reach, i * 2 - 20, reach))) { Elevation = i * 2 * grade });
        var town = Build(new GroundPlan([.. contours]));
        var finder = new PlaneFinder(new Sight(town));
        var at = new Vector2(0, -2.5f).Up(town.Terrain.Height(new(0, -2.5f)) + 1.4f);
        var found = new List<ArPlaneReading>();
        // Looks down at 45 degrees and swings up to 50 to either side for four seconds. The finder
        // gets the 0.1 seconds of each look as an argument, since no host runs the time here.
        for (var seconds = 0f; seconds < 4; seconds += 0.1f)
            found.AddRange(finder.Look(new Lens(new Pose(at, Angles.ToRotation(45, MathF.Sin(seconds) * 50, 0)), 56, 1.6f), new SessionSpace(), 0.1f).Seen);
        Assert.Equal(hasFloor, found.Exists(plane => plane.Alignment == ArPlaneAlignment.HorizontalUp));
    }

    [Fact]
    public void A_covered_camera_loses_its_way_and_finds_it_again()
    {
        Stand(BeforeFirstBoard, 180);
        SwitchArOn();
        Host.Run(1);
        Place.Settings.Covered = true;
        Host.Run(0.1);
        // Taken after the cover has worked for a moment; from here the pose must stay exactly the
        // same.
        var frozen = Camera.Main!.Node.Position;
        Assert.Equal((ArRunState.Initialising, ArTrackingState.Limited), (ArSession.Current!.RunState, ArSession.Current.TrackingState));
        Host.Run(1);
        Assert.Equal(frozen, Camera.Main!.Node.Position);

        Place.Settings.Covered = false;
        Host.Run(1);
        Assert.Equal((ArRunState.Tracking, ArTrackingState.Tracking), (ArSession.Current.RunState, ArSession.Current.TrackingState));
        // Found again, the camera must agree with the real pose of the phone and not go on from
        // the frozen one.
        Assert.InRange(Vector3.Distance(Place.Phone.Space.ToPlace(Camera.Main!.Node.Position), Place.Visitor.Device.Position), 0, 0.001f);
    }

    [Fact]
    public void Without_the_camera_permission_nothing_is_seen()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Denied);
        Stand(BeforeFirstBoard, 180);
        SwitchArOn();
        var pictures = 0;
        // Counts textures and not frames, so frames without a picture are allowed.
        ArCamera.Current!.Frame += f => pictures += f.Textures.Length;
        Host.Run(2);
        Assert.Equal(0, pictures);
        Assert.Null(ArCamera.Current.TakeImage());
        Assert.NotEqual(ArTrackingState.Tracking, ArSession.Current!.TrackingState);
    }

    [Fact]
    public void Anchored_things_stay_in_the_place_while_the_session_drifts()
    {
        Stand(BeforeFirstBoard, 180);
        SwitchArOn();
        Host.Run(1);
        var anchor = ArAnchors.Current!.Create(new Pose(new Vector3(0.5f, 0, 2), Quaternion.Identity));
        var inPlace = Place.Phone.Space.ToPlace(anchor.Node.Position);
        Place.Settings.Drift = true;
        Host.Run(60);
        Assert.InRange(Vector3.Distance(Place.Phone.Space.ToPlace(anchor.Node.Position), inPlace), 0, 0.002f);
        // The two distances belong together: the anchor keeps its spot in the town to 2
        // millimetres only because its session position has followed the drift by more than 10
        // centimetres.
        Assert.True(Vector3.Distance(anchor.Node.Position, new Vector3(0.5f, 0, 2)) > 0.1f);
    }

    [Theory]
    [InlineData(0, ArMirror.None, false)]
    [InlineData(0.9f, ArMirror.None, false)]
    [InlineData(-0.8f, ArMirror.LeftRight, true)]
    public void The_code_can_be_read_from_the_picture(float aside, ArMirror mirror, bool isMirrored)
    {
        Stand(BeforeFirstBoard + new Vector2(aside, 0), 180);
        var print = Place.Find("101")!.Value;
        Await(Place.Errand.LookAt(print - new Vector3(0, 0.3f, 0)));
        SwitchArOn();
        Host.Run(1);

        using var image = ArCamera.Current!.TakeImage()!;
        // Alpha8 has one byte for each pixel, which Read relies on when it cuts the array into
        // rows of the image's width.
        var grey = Await(image.Convert(new ArConversion { Format = TextureFormat.Alpha8, Mirror = mirror }));
        // Rows from the bottom up show the code mirrored. Reversing them undoes that; mirroring
        // left and right as well makes it half a turn, and a QR code can be read at any rotation.
        Assert.Equal("https://lumavo.example/s#101", Read(grey, image.Width, image.Height, turned: !isMirrored));
    }

    /// <summary>Rows start at the bottom, so an upright picture reaches the reader upside down and must be turned.</summary>
    private static string? Read(byte[] grey, int width, int height, bool turned)
    {
        if (turned)
        {
            // With a width of 2, the bytes 1 2 3 4 become 3 4 1 2: the rows change places, the
            // pixels within them don't.
            var rows = grey.Chunk(width).Reverse().ToArray();
            grey = [.. rows.SelectMany(r => r)];
        }
        var bitmap = new BinaryBitmap(new HybridBinarizer(new PlanarYUVLuminanceSource(grey, width, height, 0, 0, width, height, false)));
        // If no code is found the result is null, and the comparison in the test fails.
        return new QRCodeReader().decode(bitmap, new Dictionary<DecodeHintType, object> { [DecodeHintType.TRY_HARDER] = true })?.Text;
    }
}
