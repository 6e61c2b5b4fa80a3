/*
 * Checks the home mode, in which a scene hovers small over a detected floor until the checkmark
 * puts it down at full size. A test that needs the device goes through Begin, which feeds a pose
 * and a floor plane and waits until IsOffered holds; PutDown then confirms the place. Results are
 * read from the objects behind Global and from Calibration, so they count only after Host.Run has
 * let frames pass. Begin has to come first, because Origin and Scene reach into what it sets up.
 */
using System.Numerics;

namespace Lumavo.Tests.Station;

public sealed class AtHomeTests() : ArTest(seesCamera: true)
{
    /// <summary>
    /// The told poses stand at the zero point, so this puts the floor 1.4 below the eye.
    /// </summary>
    private const float Floor = -1.4f;

    private static readonly Pose OnFloor = Looking(down: 50), AtSky = Looking(down: -20);

    private static Node Origin => Global.objectsOrigin;

    private static Node Scene => Global.arSceneManager.currentARSceneGO!;

    private static HomeModeController AtHome => Global.homeModeController;

    /// <summary>
    /// The root is tested first, so the search for the circle is skipped while there is no origin
    /// in a tree. A circle that is missing or hidden gives false as well.
    /// </summary>
    private static bool IsOffered => Origin.Root.Exists() && Scenes.Find<FloorCircleBehaviour>() is { Node.ActiveInTree: true };

    [Fact]
    public void A_scene_floats_small_over_the_floor_until_it_is_put_down_and_grows()
    {
        Begin();
        // The hovering height may lie between -1.4 and -1.319, so it is never below the floor
        // itself.
        Assert.InRange(Origin.Position.Y, Floor, Floor + 0.081f);
        Assert.InRange(Longest(Scene), 0.45f, 0.52f);
        // With the eye turned to the sky there is no floor to offer: the scene hides, and a
        // checkmark pressed now must not calibrate.
        ArDevice.TellPose(AtSky);
        Host.Run(0.2);
        Assert.Equal((false, false), (Scene.Active, IsOffered));
        AtHome.OnCheckmarkButton();
        Assert.False(Calibration.IsCalibrated());

        ArDevice.TellPose(OnFloor);
        Host.Run(0.2);
        PutDown();
        // The exact scale of 1 can be expected because PutDown waits three seconds by default,
        // long enough for the growth to end.
        Assert.Equal((Floor, 1f, AppStatus.ARState.sceneVisible), (Origin.Position.Y, Origin.LocalScale.X, AppStatus.Instance!.arState));
        Assert.False(Calibration.IsCalibrating());
    }

    [Fact]
    public void It_can_be_put_down_anew_at_any_moment_and_is_seen_whole_each_time()
    {
        Begin();
        for (int i = 0; i < 6; i++)
        {
            // The waits run from 0 to 2 seconds in steps of 0.4, so the restart falls at different
            // moments of the growth, the first without any wait.
            PutDown(waits: i * 0.4f);
            AtHome.RestartPlacement();
            Assert.True(Host.RunUntil(() => IsOffered, 5), $"Attempt {i} finds no floor.");
            Assert.True(Scene.Active);
            // A renderer without a shared material counts as fully present; any other must have
            // come back to a presence of 1.
            Assert.All(Scene.FindAll<Renderer>(), shape => Assert.Equal(1, shape.SharedMaterial?.Presence ?? 1));
            Assert.InRange(Longest(Scene), 0.45f, 0.52f);
        }
        // Three more seconds bring out anything left over from the six attempts that would hide
        // the scene late.
        Host.Run(3);
        Assert.True(Scene.Active);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void An_author_finds_everything_where_it_was_stored(bool isPutDown)
    {
        // The offset is set before the scene is offered, as if it had been stored. Home mode holds
        // the scene at zero, and opening the edit toolbar has to bring (1, 0, 2) back, whether or
        // not it was put down.
        Begin(placed: () => Scene.LocalPosition = new(1, 0, 2));
        if (isPutDown) PutDown();
        Assert.Equal(Vector3.Zero, Scene.LocalPosition);
        Global.editToolbar.Show(true);
        Host.Run(2);
        Assert.Equal((new Vector3(1, 0, 2), Vector3.One, true), (Scene.LocalPosition, Origin.LocalScale, Calibration.IsCalibrated()));
        Assert.Equal((new Vector3(0, Floor, 0), true, false), (Origin.Position, Scene.Active, IsOffered));
        Global.editToolbar.Show(false);
        Assert.True(Host.RunUntil(() => IsOffered, 5));
    }

    [Fact]
    public void A_wall_is_no_floor_but_a_table_is()
    {
        Begin();
        var pose = new Pose(new(0, -0.4f, 0.4f), Angles.ToRotation(-90, 0, 0));
        ArDevice.TellPlanes([new ArPlaneReading(2, pose, ArPlaneAlignment.Vertical, Square, ArTrackingState.Tracking)], []);
        Host.Run(0.1);
        Assert.False(IsOffered);
        // The table comes with the wall's id, 2, in the second list. It lies at -0.3 and the floor
        // at -1.4, so the final height tells which of the two was taken.
        ArDevice.TellPlanes([new ArPlaneReading(3, new(new(0, -0.3f, 0.3f), Quaternion.Identity), ArPlaneAlignment.HorizontalUp, Square, ArTrackingState.Tracking)], [2]);
        Host.Run(2);
        PutDown();
        Assert.Equal(-0.3f, Origin.Position.Y, 3);
    }

    [Fact]
    public void While_it_floats_nothing_is_left_to_the_garbage_collector()
    {
        Begin();
        Assert.Equal(0, FrameGarbage.Usual());
    }

    [Fact]
    public void It_can_be_lifted_onto_a_table_and_sized_there_and_two_taps_lift_it_again()
    {
        Begin();
        PutDown();
        Touch("AtHome.Lift");
        Host.Run(0.5);
        // Free placement is on at once, but the scene stays hidden until Ahead gives it a spot.
        Assert.Equal((true, false), (Global.arSceneManager.isOnFreePlacementMode, Scene.Active));
        Ahead = new(new(0, -0.6f, 1), Quaternion.Identity);
        Host.Run(1.5);
        Touch("Put it here");
        Assert.False(Global.arSceneManager.isOnFreePlacementMode);
        // The scene comes to stand 0.01 above the spot at -0.6; rounding to three places removes
        // float noise from the sum.
        Assert.Equal((0, -0.59f, 1), (Origin.Position.X, MathF.Round(Origin.Position.Y, 3), Origin.Position.Z));
        Assert.Equal(1, Scene.WorldScale.X);

        Host.Run(0.5);
        var eye = Global.arSetupManager!.arCamera;
        // Aims 0.1 above the scene's foot, so that the taps meet its body.
        var hull = eye.WorldToScreen(Scene.Position + new Vector3(0, 0.1f, 0));
        // Press and pause last 0.05 seconds each, so the second press follows the first after 0.1
        // seconds, close enough to count as a double tap.
        for (int i = 0; i < 2; i++)
        {
            InputFeed.Press(0, new(hull.X, hull.Y));
            Host.Run(0.05);
            InputFeed.Release(0);
            Host.Run(0.05);
        }
        Assert.True(Global.arSceneManager.isOnFreePlacementMode);
        AtHome.RestartPlacement();
        Assert.True(Host.RunUntil(() => IsOffered, 5));
        Assert.False(Global.arSceneManager.isOnFreePlacementMode);
    }

    /// <summary>Their guide leads a group on, or somebody taps another place in the sheet.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void Whoever_goes_on_into_town_leaves_nothing_of_it_in_their_hands(bool isLifted)
    {
        Begin();
        PutDown();
        if (isLifted) Touch("AtHome.Lift");
        // An odd scale is set by hand, so that the 1 expected below proves a reset and not just an
        // untouched value.
        Origin.LocalScale = new(0.3f);
        InFrame(() => Global.stationVisit.ChangeStation("101"));
        Ahead = new(new(0, -0.6f, 1), Quaternion.Identity);
        Host.Run(1);
        Assert.Equal((Vector3.Zero, 1f), (Origin.Position, Origin.LocalScale.X));
        // A gesture component that does not exist yields null and passes; one that is still
        // enabled fails.
        Assert.DoesNotContain(true, (bool?[])[Origin.Get<DragTranslate>()?.Enabled, Origin.Get<PinchScale>()?.Enabled, Origin.Get<TwistRotateAxis>()?.Enabled]);
        Assert.Equal((false, false, false), (Global.resetHomeModeButton!.ActiveInTree, Global.arSceneManager.isOnFreePlacementMode, IsOffered));
    }

    /// <summary>
    /// 0.996 rounds to 100 percent and gets the words, while 1.006 rounds to 101 and is told as a
    /// number.
    /// </summary>
    [Theory]
    [InlineData(0.996f, "Real life size"), InlineData(1.006f, "101%"), InlineData(0.25f, "25%")]
    public void Its_size_is_told_in_words_only_when_it_is_that_of_life(float scale, string said) => Assert.Equal(said, SizeCard.Describe(scale));

    private static Vector2[] Square => [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];

    private static Pose Looking(float down) => new(Vector3.Zero, Angles.ToRotation(down, 0, 0));

    private static void Begin(Action? placed = null)
    {
        SwitchOn("107");
        ArDevice.TellPose(OnFloor);
        Host.Run(2.5);
        SeePlane(1, Floor);
        Assert.True(Host.RunUntil(() => Global.arSceneManager.areARscenesInitialized, 5));
        // Runs once the scenes exist but before a place is offered, the moment at which a test can
        // still change what counts as stored.
        placed?.Invoke();
        Assert.True(Host.RunUntil(() => IsOffered, 10), "The scene doesn't ask for a place.");
        Host.Run(1);
    }

    /// <summary>
    /// Calibration must hold right after the press, before another frame runs. The wait is for the
    /// growth that follows, and a short one lets a test interrupt it.
    /// </summary>
    private static void PutDown(float waits = 3)
    {
        AtHome.OnCheckmarkButton();
        Assert.True(Calibration.IsCalibrated());
        Host.Run(waits);
    }

    /// <summary>
    /// Joins the world bounds of the renderers, so the scale of the origin is included, and takes
    /// the longest side. A scene without renderers makes Aggregate throw instead of passing as size
    /// zero.
    /// </summary>
    private static float Longest(Node scene)
    {
        var all = scene.FindAll<Renderer>().Select(shape => shape.WorldBounds).Aggregate((sum, next) => sum.Union(next)).Size;
        return MathF.Max(all.X, MathF.Max(all.Y, all.Z));
    }
}
