/*
 * Checks how a station is aligned by kept anchors, and how an author leaves new ones, against a
 * service held in memory. The constructor installs the nested Cloud and a timer that makes the
 * device report its anchors. Enter then switches a station on in cloud anchor mode and finds the
 * floor, after which TapFloor and Stand play the author's hand and camera. Tests steer the service
 * through Kept and Refusals, move on with Host.Run or Host.RunUntil, and read the outcome from
 * Global, the popup and Cloud.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

/// <summary>Places that are found by anchors, and the anchors that authors leave there.</summary>
public sealed class AnchorTests : ArTest
{
    private readonly Cloud cloud = new();

    public AnchorTests() : base(seesCamera: true)
    {
        Services = cloud;
        Timers.Every(0, 0.1, () => ArDevice.TellAnchors(Pose.Identity));
    }

    [Theory]
    [InlineData("main"), InlineData("other")]
    public void The_content_stands_in_the_same_place_by_whichever_anchor_is_found(string found)
    {
        // Main heads 40° and the other 200°, so a mix-up of the two, or of the two offsets, shows
        // in the heading as well as in the place.
        var main = new Pose(new(4, -1.4f, 6), Angles.ToRotation(0, 40, 0));
        var other = new Pose(new(-2, -1.4f, 3), Angles.ToRotation(0, 200, 0));
        var (fromMain, toMain) = AnchorPoses.Offsets(other, AnchorPoses.OriginFrom(main, null));
        // Just one of the two anchors can be found. In the case "other" the origin can come only
        // from that anchor and its offsets, yet it must equal main's pose.
        cloud.Kept[found] = found == "main" ? main : other;
        Enter(station =>
        {
            station.mainCloudAnchor = new() { cloudAnchorID = "main" };
            station.additionalCloudAnchors = [new() { cloudAnchorID = "other", offsetFromMain = fromMain, offsetToMain = toMain }];
        });
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 10));
        Assert.InRange(Vector3.Distance(main.Position, Global.objectsOrigin.Position), 0, 0.001f);
        Assert.Equal(40, Angles.From(Global.objectsOrigin.Rotation).Y, 0.1f);

        // The way back: from the origin, toMain must lead to the other anchor again. The heading
        // is compared by Difference, which fits angles that may come out a whole turn apart.
        var (at, heading) = AnchorPoses.FromOrigin(Global.objectsOrigin.WorldPose, toMain);
        Assert.InRange(Vector3.Distance(other.Position, at), 0, 0.001f);
        Assert.InRange(Angles.Difference(200, heading), -0.1f, 0.1f);
    }

    /// <summary>Seen straight on, such an anchor's forward axis points up, where a tremor turns its heading by any angle.</summary>
    [Fact]
    public void On_a_wall_a_tremor_turns_nothing()
    {
        // The turn by 90° about x brings the forward axis upright, and the turn by 30° about y
        // then gives the wall the heading that must be read back.
        var wall = Angles.ToRotation(0, 30, 0) * Angles.ToRotation(90, 0, 0);
        foreach (var tremor in (Vector3[])[new(0.2f, 0, 0), new(-0.2f, 0, 0.2f), new(0, 0.2f, -0.2f)])
            Assert.InRange(Angles.Difference(30, AnchorPoses.HeadingOf(Angles.ToRotation(tremor) * wall)), -0.5f, 0.5f);
    }

    [Fact]
    public void Who_is_not_found_within_a_minute_hears_of_it_and_can_look_again()
    {
        Enter(station => station.mainCloudAnchor = new() { cloudAnchorID = "main" });
        // Nothing may appear for 55 s, and the popup must come within the next 8 s, so the notice
        // is pinned to between 55 and 63 s after the floor is found.
        Host.Run(55);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 8));
        Assert.True(cloud.Asked > 5, "Missed anchors weren't looked for again.");

        // The anchor turns up only now, so success proves that the button starts a fresh search.
        cloud.Kept["main"] = new(new(1, -1.4f, 2), Angles.ToRotation(0, 10, 0));
        Touch("Try again");
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 8));
    }

    [Fact]
    public void An_author_leaves_the_first_anchor_and_another_one()
    {
        UserManager.CurrentPersona = new Creator();
        // The first Keep is refused. There is no second walk before the popup is awaited, so the
        // retry must come from the program itself.
        cloud.Refusals = 1;
        Enter(_ => { });
        Host.Run(4);
        TapFloorAndWalkRound();
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 15), "After a refusal nothing is tried again.");
        // Agreeing to another anchor calls for a second tap and walk; its anchor must land in the
        // additional ones and leave the main one alone.
        Touch("Yes");
        Host.Run(4);
        TapFloorAndWalkRound();
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 15));

        var station = Global.contentManager.currentStation!;
        // Cloud numbers by what it holds, so the refused attempt uses up no number and the first
        // anchor is "kept 1".
        Assert.Equal(("kept 1", "kept 2"), (station.mainCloudAnchor!.cloudAnchorID, Assert.Single(station.additionalCloudAnchors).cloudAnchorID));
        // Only the first ten characters, the date as yyyy-MM-dd, are compared, since the time of
        // day differs between saving and checking.
        Assert.Equal(DatabaseDay(365), station.mainCloudAnchor.cloudAnchorExpiryDate![..10]);
        Assert.True(Global.databaseManager.dataChanged);
        Touch("No");
        Assert.True(Host.RunUntil(Calibration.IsCalibrated, 3));
        Assert.InRange(Vector3.Distance(cloud.Kept["kept 1"].Position, Global.objectsOrigin.Position), 0, 0.01f);
    }

    /// <summary>Whoever stood too near while the last side turned green needs only step back.</summary>
    [Fact]
    public void Words_say_what_helps_and_a_step_back_is_enough()
    {
        UserManager.CurrentPersona = new Creator();
        Enter(_ => { });
        Host.Run(4);
        Assert.Contains("Tap the ground where the anchor shall stand", Texts);
        TapFloor();
        // Eleven metres is too far and 0.1 m too near to judge from; each must bring its own
        // advice.
        Stand(0, away: 11);
        Assert.Contains("Come closer", Texts);
        Stand(0, away: 0.1f);
        Assert.Contains("Look at it from the side", Texts);
        // The arc is walked in full, but only about 0.57 m from the anchor (0.56 along and 0.12
        // up). All sides are thus seen and only the distance stands in the way, so nothing is kept
        // yet.
        for (int degrees = -85; degrees <= 85; degrees += 5) Stand(degrees, away: 0.56f, up: 0.12f);
        Host.Run(2);
        Assert.Contains("Take a step back", Texts);
        Assert.Empty(cloud.Kept);
        // One look from the usual distance must do, without another walk round.
        Stand(0);
        Host.Run(1);
        Assert.Single(cloud.Kept);
    }

    [Fact]
    public void A_question_ends_with_the_camera_view()
    {
        UserManager.CurrentPersona = new Creator();
        // With the anchor already there, the author is found and then asked something. Leaving the
        // visit must take that open question away.
        cloud.Kept["main"] = new(new(1, -1.4f, 2), Angles.ToRotation(0, 10, 0));
        Enter(station => station.mainCloudAnchor = new() { cloudAnchorID = "main" });
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 10));
        InFrame(() => Global.stationVisit.Leave());
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void A_place_without_an_anchor_is_for_its_author_alone()
    {
        // The record names no anchor at all. Visitors have no way to align there, while a creator
        // can still make the first one.
        var station = new StationRecord { calibrationMode = CalibrationMode.CloudAnchor, useCloudAnchors = true };
        Assert.True(Lumavo.AR.ARCalibrationManager.LacksMethodFor(station));
        UserManager.CurrentPersona = new Creator();
        Assert.False(Lumavo.AR.ARCalibrationManager.LacksMethodFor(station));
    }

    private static string DatabaseDay(int fromNow) => Clock.UtcNow.AddDays(fromNow).ToString("yyyy-MM-dd", System.Globalization.CultureInfo.InvariantCulture);

    private static void Enter(Action<StationRecord> change)
    {
        // The mode is set before the test's own change, so a test can still override it, and both
        // happen before the floor is found.
        SwitchOn("108", station =>
        {
            station.calibrationMode = CalibrationMode.CloudAnchor;
            change(station);
        });
        FindFloor();
    }

    /// <summary>
    /// Looks the labels up anew at each use, so it gives the words of the moment. It needs an
    /// AnchorGuide in the scene and throws without one.
    /// </summary>
    private static IEnumerable<string> Texts => Scenes.Find<AnchorGuide>()!.Node.FindAll<TextGraphic>().Select(label => label.Text);

    private static void TapFloorAndWalkRound()
    {
        TapFloor();
        // From -85° to 85° in steps of 5° makes 35 stands of 0.05 s each, about 1.75 s in all.
        for (int degrees = -85; degrees <= 85; degrees += 5) Stand(degrees);
    }

    private static void TapFloor()
    {
        // Standing at 0° points the camera at the spot that Stand circles, so a tap on the middle
        // of the screen hits the floor there.
        Stand(0);
        InputFeed.Press(0, (Vector2)Screen.Size / 2);
        Host.Run(0.1);
        InputFeed.Release(0);
        Host.Run(0.1);
    }

    /// <summary>So many metres from the anchor, looking at it.</summary>
    private static void Stand(float degrees, float away = 1.6f, float up = 1.4f)
    {
        var turn = Angles.ToRotation(0, degrees, 0);
        var at = new Vector3(0, -1.4f, 1);
        // The offset is turned with the heading, and the camera is pitched by atan(up / away) to
        // face the spot. With the defaults at 0° it stands at (0, 0, -0.6) and tilts by about 41°.
        ArDevice.TellPose(new(at + Vector3.Transform(new(0, up, -away), turn), turn * Angles.ToRotation(MathF.Atan2(up, away) * 180 / MathF.PI, 0, 0)));
        Host.Run(0.05);
    }

    /// <summary>Keeps anchors and gives them back at once.</summary>
    private sealed class Cloud : IArPlaceService
    {
        public Dictionary<string, Pose> Kept { get; } = [];
        public int Refusals { get; set; }
        public int Asked { get; private set; }
        public ArEarthReading Earth => default;

        public Task<ArKeptSpot> Keep(Pose spot, int days, CancellationToken token)
        {
            // Counts down with each call: with Refusals at 1 the first call is refused and the
            // second one kept.
            if (Refusals-- > 0) return Task.FromResult(new ArKeptSpot(ArKeptState.NotAuthorised));
            string id = $"kept {Kept.Count + 1}";
            Kept[id] = spot;
            return Task.FromResult(new ArKeptSpot(ArKeptState.Success, id, spot));
        }

        public Task<ArKeptSpot> Find(string id, CancellationToken token)
        {
            // Misses count too, which is how a test sees that the search is repeated.
            Asked++;
            return Task.FromResult(Kept.TryGetValue(id, out var spot) ? new ArKeptSpot(ArKeptState.Success, id, spot) : new(ArKeptState.NotFound, id));
        }

        public Task<Pose?> FindOnEarth(double latitude, double longitude, float height, Quaternion rotation, CancellationToken token) => Task.FromResult<Pose?>(null);
    }
}
