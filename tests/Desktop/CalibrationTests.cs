/*
 * Checks in a simulated town that the camera view finds a station and puts its content where it
 * belongs. StandBefore starts a visit and walks to a station, Enter chooses that station's first
 * scene and starts AR, and the test then moves and turns the visitor until the calibration manager
 * reports success. Positions are compared in the place's coordinates, to which Space converts the
 * session's own. The other tests cover travel, edge taps, satellites, a stored anchor, a refused
 * camera and leaving at any moment. State is shared through Global and the host's surroundings, so
 * a visit has to be running before either is read.
 */
using System.Numerics;
using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;
using Lumavo.Simulation.Phone;

namespace Lumavo.Desktop.Tests;

/// <summary>From the street into the camera view, until the content stands where it belongs, and out again.</summary>
public sealed class CalibrationTests
{
    private static Global Global => Global.Instance;

    /// <summary>
    /// Looked up at each use and only valid while a simulated phone is the current device; with
    /// another device the cast throws.
    /// </summary>
    private static SessionSpace Space => ((SimulatedPhone)ArDevice.Current!).Space;

    [Fact]
    public void The_board_puts_the_content_in_its_place()
    {
        using var visit = StandBefore("101");
        Enter("101");
        visit.Wait(0.5);
        // Nothing has been allowed or marked as shown yet, so the view stays on the map until the
        // visitor taps the button of the introduction.
        Assert.Equal("map", visit.State("ui"));
        visit.Tap("CameraOnboarding.Button");
        visit.WaitForState("ui", "AR");
        visit.SweepFloor();
        visit.LookAt("101");
        Assert.True(Host.RunUntil(Global.arCalibrationManager.IsCalibrated, 20), "The board was not found.");

        // The session has its own zero point, so the origin's pose is converted before it is
        // compared with the town's data.
        var origin = Space.ToPlace(Global.objectsOrigin.WorldPose);
        // The content has to stand within 2 cm of the board and, below, within half a degree of
        // its direction.
        Assert.InRange(Vector3.Distance(origin.Position, ((SimulatedPlace)Host.Surroundings!).Find("101")!.Value), 0, 0.02f);
        Assert.InRange(Angles.Between(origin.Rotation, Angles.ToRotation(0, 180, 0)), 0, 0.5f);

        visit.Tap("MiniMap.Back");
        AssertNothingIsLeft(visit);
    }

    [Fact]
    public void Whoever_travels_leaves_the_content_behind_and_looks_for_the_place_anew()
    {
        using var visit = StandBefore("101");
        Visit.AllowEverything();
        Enter("101");
        visit.FindBoard();
        // Changes the surroundings under a running calibration. What was found belongs to the town
        // and means nothing in the house.
        var travel = ((SimulatedPlace)Host.Surroundings!).GoTo(Path.Combine(Tour.Root, "places", "house"));
        visit.Wait(1);
        // One comparison for all three, so a failure shows them together: the travel is over, the
        // calibration is lost and AR is back at its first state.
        Assert.Equal((true, false, "init"), (travel.IsCompleted, Global.arCalibrationManager.IsCalibrated(), visit.State("ar")));
        // The walks round station 101 in this class run near -61, -114, about 130 m from the
        // town's zero point. Less than 10 m shows that the visitor was set down in the new place.
        Assert.True(visit.Position.Length() < 10);
        visit.WaitFor("Move the camera slowly over the ground");
    }

    /// <summary>
    /// Three series of taps: nine quick ones are one too few, ten with pauses are too slow, and ten
    /// quick ones count. Only the last may undo the calibration, and only in the edition whose row
    /// says false.
    /// </summary>
    [Theory]
    [InlineData("demo", true), InlineData("../tests/editions/tours", false)]
    public void Ten_quick_taps_at_the_edges_in_turn_look_for_the_place_anew_where_the_edition_says_so(string edition, bool staysFound)
    {
        using var visit = StandBefore("101", edition);
        Visit.AllowEverything();
        Enter("101");
        visit.SweepFloor();
        visit.LookAt("101");
        Assert.True(Host.RunUntil(Global.arCalibrationManager.IsCalibrated, 20));
        TapEdges(9, pause: 0);
        // Longer than the pauses within a series, so the nine taps don't add up with the ten that
        // follow.
        visit.Wait(3);
        TapEdges(10, pause: 0.3);
        visit.Wait(3);
        Assert.True(Global.arCalibrationManager.IsCalibrated());
        TapEdges(10, pause: 0);
        Assert.Equal(staysFound, Global.arCalibrationManager.IsCalibrated());

        void TapEdges(int times, double pause)
        {
            for (int i = 0; i < times; i++)
            {
                // Right edge first, then left, in turn, since it is the change of sides that is
                // tested.
                visit.Do(i % 2 == 0 ? "tap 1100 300" : "tap 180 300");
                if (pause > 0) visit.Wait(pause);
            }
        }
    }

    /// <summary>
    /// Each row gives the best accuracy the simulated satellites may reach, the seconds allowed and
    /// the greatest error in metres and degrees. The row with an accuracy of 2 gets more of all
    /// three.
    /// </summary>
    [Theory]
    [InlineData(null, 13, 1, 2), InlineData(2f, 16, 2, 3)]
    public void Satellites_lead_to_the_fountain(float? bestAccuracy, double seconds, float metres, float degrees)
    {
        using var visit = StandBefore("108");
        Visit.AllowEverything();
        var town = (SimulatedPlace)Host.Surroundings!;
        town.Settings.BestAccuracy = bestAccuracy;
        Enter("108");
        visit.SweepFloor();
        visit.Do("look 320 0");
        visit.WaitFor("Locating.Title");
        Assert.True(Host.RunUntil(Global.arCalibrationManager.IsCalibrated, seconds), "The place was not found in time.");

        var stored = Global.contentManager.currentStation!.anchorPose;
        var origin = Space.ToPlace(Global.objectsOrigin.WorldPose);
        // Compared on the ground only: the stored pose gives latitude and longitude, so the
        // origin's X and Z are taken and its height is left out.
        Assert.InRange(Vector2.Distance(town.Data.Frame.ToPlaceVector(stored.latitude, stored.longitude), new(origin.Position.X, origin.Position.Z)), 0, metres);
        // A stored heading runs the other way round and starts opposite: 30 is expected as a turn
        // of 150. The difference has a sign, hence the range on both sides of zero.
        Assert.InRange(Angles.Difference((float)(180 - stored.heading), Angles.From(origin.Rotation).Y), -degrees, degrees);
    }

    /// <summary>
    /// Here neither board nor satellites are the measure but an anchor in the town's data, picked
    /// by its id. Its position and heading already use the place's coordinates and need no
    /// conversion.
    /// </summary>
    [Fact]
    public void The_anchor_that_came_with_the_place_leads_to_the_doorstep()
    {
        using var visit = StandBefore("109");
        Visit.AllowEverything();
        Enter("109");
        visit.SweepFloor();
        visit.Do("look 258 25");
        Assert.True(Host.RunUntil(Global.arCalibrationManager.IsCalibrated, 20), "The anchor was not found.");

        var anchor = ((SimulatedPlace)Host.Surroundings!).Data.Anchors.Single(anchor => anchor.Id == "anchor-lane");
        var origin = Space.ToPlace(Global.objectsOrigin.WorldPose);
        Assert.InRange(Vector2.Distance(anchor.At, new(origin.Position.X, origin.Position.Z)), 0, 0.02f);
        Assert.InRange(Angles.Difference(anchor.Heading, Angles.From(origin.Rotation).Y), -0.5f, 0.5f);
    }

    /// <summary>Measured in the camera's picture: where the content is drawn, and where the place itself would show that spot.</summary>
    [Fact]
    public void The_content_stays_in_its_place_while_the_visitor_walks_about()
    {
        using var visit = StandBefore("101");
        Visit.AllowEverything();
        Global.settings.useQRMarkersForStationDetection = false;
        Enter("101");
        visit.FindBoard();
        var town = (SimulatedPlace)Host.Surroundings!;
        // The truth to measure against: the board's position in the town, turned by 180 degrees
        // like the content in the board test.
        var board = new Pose(town.Find("101")!.Value, Angles.ToRotation(0, 180, 0));
        float furthest = 0;
        int looks = 0;
        var watch = Timers.EveryFrame(() =>
        {
            // Without tracking the content can't be expected to hold, so such frames don't count
            // as looks.
            if (Global.arSetupManager!.arSessionComponent.TrackingState != ArTrackingState.Tracking) return;
            var lens = Lens.Of(town.Visitor.Device, Screen.Size);
            // The middle, a metre to either side and a metre above, so a wrong turn shows as well
            // as a wrong position.
            foreach (var spot in (Vector3[])[Vector3.Zero, Vector3.UnitX, Vector3.UnitY, -Vector3.UnitX])
            {
                if (!lens.Sees(board.Apply(spot))) continue;
                Vector3 real = lens.Project(board.Apply(spot)), drawn = Camera.Main!.WorldToViewport(Global.objectsOrigin.WorldPose.Apply(spot));
                // The height in metres that the picture covers at the spot's distance; dividing by
                // 360 halves the angle on its way to radians. At 60 degrees and 3 m it is 2 * 3 *
                // tan 30, or 3.46 m, so a shift of 0.005 of the picture's height is 1.7 cm. Widths
                // are multiplied by the aspect first, to count in heights too.
                float tall = 2 * real.Z * MathF.Tan(lens.FieldOfView * MathF.PI / 360);
                furthest = MathF.Max(furthest, (new Vector2((real.X - drawn.X) * lens.Aspect, real.Y - drawn.Y) * tall).Length());
                looks++;
            }
        });

        foreach (string step in (string[])["walk -64.5 -114", "walk -59.5 -113.5", "walk -61 -110"])
        {
            visit.Do(step);
            visit.LookAt("101");
            visit.Wait(1);
        }
        int before = looks;
        // The visitor walks on with the camera covered, so the content has to be back in its place
        // after a stretch without sight.
        town.Settings.Covered = true;
        visit.Do("walk -63 -113");
        town.Settings.Covered = false;
        visit.LookAt("101");
        visit.Wait(2);
        // Stopped before the numbers are read, so no later frame changes them.
        watch.Abort();
        // With no looks at all, furthest would be 0 and pass. The two counts prove that there was
        // enough to measure before the covering and again after it.
        Assert.InRange(before, 500, int.MaxValue);
        Assert.InRange(looks - before, 100, int.MaxValue);
        Assert.InRange(furthest, 0, 0.02f);
    }

    /// <summary>
    /// The visitor stands before 101 but has entered 102, so only the code on the board can bring
    /// the right station.
    /// </summary>
    [Fact]
    public void The_code_on_the_board_names_the_station_and_its_print_is_searched_next()
    {
        using var visit = StandBefore("101");
        Visit.AllowEverything();
        Enter("102");
        var calibration = Global.arCalibrationManager;
        bool isCodeFirst = false;
        // Success may be reported more than once, first from the code and later from the print;
        // the flag keeps that one of them came from the code.
        calibration.OnCalibrationSuccess += () => isCodeFirst |= calibration.didInitWithQR;
        visit.SweepFloor();
        visit.LookAt("101");
        // All three are awaited together, because the old station may be calibrated, or the new
        // one named, before the new scene is ready.
        Assert.True(Host.RunUntil(() => visit.State("station") == "101"
            && Global.arSceneManager.areARscenesInitialized && calibration.IsCalibrated(), 60), "The code was not read.");
        Assert.True(isCodeFirst);
        Assert.InRange(Vector3.Distance(Space.ToPlace(Global.objectsOrigin.WorldPose).Position, ((SimulatedPlace)Host.Surroundings!).Find("101")!.Value), 0, 0.02f);
        Assert.Equal("001", Global.arSceneManager.currentARSceneGO!.Name);
    }

    /// <summary>
    /// Refuses the camera twice in the open view. The first time it is granted again and the view
    /// has to go on without being left; the second time the visitor goes back to the map.
    /// </summary>
    [Fact]
    public void Without_permission_the_view_says_so_and_goes_on_once_it_is_given()
    {
        using var visit = StandBefore("101");
        Visit.AllowEverything();
        Enter("101");
        visit.Wait(1);
        Permissions.Set(DevicePermission.Camera, PermissionState.Denied);
        visit.WaitFor("CameraDenied.InView");
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        visit.Wait(1);
        visit.Do("expect-not CameraDenied.InView");
        Assert.Equal("AR", visit.State("ui"));
        Permissions.Set(DevicePermission.Camera, PermissionState.Denied);
        visit.Wait(1);
        visit.Tap("Button.BackToMap");
        AssertNothingIsLeft(visit);
        visit.Wait(1);
        // The permission is still refused here, so this shows that the notice belongs to the view
        // and doesn't follow the visitor to the map.
        visit.Do("expect-not CameraDenied.InView");
    }

    /// <summary>
    /// Enters two stations in turn a hundred times and leaves after 0 to 12.87 s, then checks that
    /// nothing is left running, that the nodes don't pile up and that removed ones can be
    /// collected.
    /// </summary>
    [Fact]
    public void A_visitor_may_leave_at_any_moment_and_enter_the_next_place_at_once()
    {
        using var visit = StandBefore("101");
        // Marks the introduction as seen, so that Enter leads straight into the camera view.
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        int calibrated = 0, nodes = 0;
        List<WeakReference<Node>> seen = [];
        for (int i = 0; i < 100; i++)
        {
            Enter(i % 2 == 0 ? "101" : "102");
            Assert.Equal("AR", visit.State("ui"));
            // Longer each time, so that every step of the way is cut off once.
            double start = Clock.Time, end = start + i * 0.13;
            while (Clock.Time < end)
            {
                // For 5.5 s the visitor paces 40 cm back and forth, which gives the tracking
                // movement, and only then looks at the board. Visits up to the 42nd count of i end
                // before that; 43 * 0.13 is 5.59 s.
                if (Clock.Time > start + 5.5) visit.LookAt("101");
                else visit.Do(Clock.Time % 1 < 0.5 ? "walk -61.7 -115.8" : "walk -62.1 -115.8");
                visit.Wait(0.1);
            }
            if (Global.arCalibrationManager.IsCalibrated()) calibrated++;
            if (i == 90) seen = AllNodes();
            Global.stationVisit.Leave();
            AssertNothingIsLeft(visit);
            // Counted after both stations have been visited once, so what is made once and kept
            // isn't taken for a leak.
            if (i == 1) nodes = CountNodes();
        }
        visit.Wait(3);
        Assert.InRange(CountNodes(), 0, nodes + 20);
        // Proves that the visits were cut off on both sides of success; if all or none had been
        // calibrated, one half of the way would be untested.
        Assert.InRange(calibrated, 10, 90);
        GC.Collect();
        // A node that has been destroyed but can still be reached after the collection is held by
        // somebody. The names are listed so that a failure tells which.
        Assert.Empty(seen.Where(known => known.TryGetTarget(out var node) && !node.Exists()).Select(known => known.TryGetTarget(out var node) ? node.Name : ""));
    }

    /// <summary>
    /// The caller owns the visit and disposes it. The introduction is switched off and the
    /// permissions are given before the first wait, so the app doesn't stop to ask.
    /// </summary>
    private static Visit StandBefore(string station, string edition = "demo")
    {
        var visit = Visit.Start(edition);
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        visit.Wait(6);
        visit.WalkTo(station);
        return visit;
    }

    /// <summary>
    /// Goes past the map's buttons. The order matters: the scene is read from the station just set,
    /// which needs at least one, and StartAR comes when both are chosen.
    /// </summary>
    private static void Enter(string station)
    {
        var content = Global.contentManager;
        content.SetCurrentStation(Global.databaseManager.stations.Find(one => one.stationID == station), true);
        content.SetCurrentScene(content.currentStation!.scenes[0]);
        Global.arCalibrationManager.StartAR();
    }

    /// <summary>
    /// Weak references, so that the list itself doesn't keep alive the nodes whose release is
    /// tested.
    /// </summary>
    private static List<WeakReference<Node>> AllNodes() => [.. Scenes.FindNodes(includeInactive: true).Select(node => new WeakReference<Node>(node))];

    private static int CountNodes() => Scenes.FindNodes(includeInactive: true).Count();

    /// <summary>
    /// What leaving has to restore, whichever way it happened: map and first AR state, no setup, no
    /// scanner or coaching still running, and the content's origin back at zero for the next
    /// station.
    /// </summary>
    private static void AssertNothingIsLeft(Visit visit)
    {
        Assert.Equal(("map", "init"), (visit.State("ui"), visit.State("ar")));
        Assert.False(Global.arCalibrationManager.IsAREnabled || Global.arCalibrationManager.IsCalibrating() || Global.arCalibrationManager.IsCalibrated());
        Assert.Null(Global.arSetupManager);
        Assert.False(QRCodeReader.Instance!.isScanning || Global.arCoachingOverlay.coachingIsActive || Global.markerTutorialController.isShown);
        Assert.Equal(Pose.Identity, Global.objectsOrigin.WorldPose);
    }
}
