/*
 * Plays both ends of the multipeer bus: commands go in through Bus.Receive as hand-written JSON,
 * and what the station sends is caught as text in a Wire instead of going out over a network. Join
 * has to come first in a test, since it turns the guide sync on, plugs in the wire and lets a
 * first peer be heard. Tell then speaks for the other device, while the persona decides whether
 * this station acts as guide or as guest. Host.Run lets time pass, as commands may be stamped for
 * later or wait for something to load. Tests clear wire.Sent just before the step they look at, so
 * that earlier traffic doesn't count.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.GroupTour;

/// <summary>The bus with another device at its other end, whose commands are written by hand.</summary>
public sealed class TourCommandTests : StationTest
{
    private readonly Wire wire = new();

    private static MultipeerManager Bus => MultipeerManager.Instance!;

    /// <summary>
    /// The wire is in place before the first Tell, so that answers of the bus land in it. The peer
    /// "first" goes on counting: a test that adds one more peer finds two connected.
    /// </summary>
    private void Join()
    {
        Begin();
        Global.settings.useMultipeerGuideSync = true;
        Bus.transport = wire;
        Tell("first", 0);
    }

    /// <summary>
    /// The text is pasted between quotes as it is, so whatever contains quotes must be escaped
    /// beforehand. The right to steer doesn't stand in the JSON but goes beside it with the sender.
    /// A positive inMilliseconds stamps the command for the future, a negative one makes it arrive
    /// late. The single step at the end is one frame of a sixtieth of a second, in which a command
    /// that is already due can run.
    /// </summary>
    private static void Tell(string id, int command, string text = "", long inMilliseconds = 0, bool maySteer = true, string to = "", int number = 0, int seconds = 0)
    {
        long at = new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds() + inMilliseconds;
        string param = $$"""{"stringParam":"{{text}}","numParam":{{number}},"floatParam":{{seconds}}}""";
        Bus.Receive($$"""{"command":{{command}},"param":{{param}},"schedule":1,"fromPeer":"{{id}}","toPeer":"{{to}}","scheduleEpochTime":{{at}}}""", new(id, maySteer));
        Host.Step(1 / 60.0);
    }

    /// <summary>
    /// ToString gives a complete JSON literal; its outer quotes are cut off because Tell writes its
    /// own. So {"a":1} becomes {\"a\":1}.
    /// </summary>
    private static string Escaped(string text) => JsonConvert.ToString(text)[1..^1];

    [Fact]
    public void A_command_runs_everywhere_at_the_stamped_moment()
    {
        Join();
        Global.guideModeController.SyncedChangeScene(next: true);
        Assert.Contains("\"command\":7", wire.Sent[^1], StringComparison.Ordinal);
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);
        // The sender keeps to the stamped moment too: its own scene changes only after a delay
        // that is over within 0.7 seconds, though the command is already on the wire.
        Host.Run(0.7);
        Assert.Equal("002", Global.contentManager.currentScene.sceneID);

        Tell("a", 8, "002", inMilliseconds: 300);
        Assert.Equal("002", Global.contentManager.currentScene.sceneID);
        // Tell has used up about 17 of the 300 milliseconds, so the command is still pending
        // before this run and due well within it.
        Host.Run(0.4);
        Assert.Equal("001", Global.contentManager.currentScene.sceneID);
    }

    /// <summary>
    /// The second and third rows each spoil one condition of the first, the right to steer or the
    /// address, and the station stays in 001, where it started. An empty address means everybody.
    /// </summary>
    [Theory]
    [InlineData(true, "", "002")]
    [InlineData(false, "", "001")]
    [InlineData(true, "somebody else", "001")]
    public void Only_a_guide_steers_and_only_those_addressed(bool maySteer, string to, string scene)
    {
        Join();
        Tell("a", 10, "002", maySteer: maySteer, to: to);
        Host.Run(0.1);
        Assert.Equal(scene, Global.contentManager.currentScene!.sceneID);
    }

    [Fact]
    public void Peers_count_while_they_are_heard_and_calibrated_for_a_while()
    {
        Join();
        Tell("a", 0);
        Tell("a", 1);
        Assert.Equal(2, Bus.GetConnectedPeerCount());
        // Both peers have been heard, but only "a" has sent command 1. After 5.1 silent seconds
        // the calibration no longer counts, and after 6.1 the peers themselves are gone.
        Assert.Equal(1, Bus.GetCalibratedPeerCount());
        Host.Run(5.1);
        Assert.Equal(0, Bus.GetCalibratedPeerCount());
        Host.Run(1);
        Assert.Equal(0, Bus.GetConnectedPeerCount());
    }

    [Fact]
    public void A_guide_tells_a_newcomer_where_the_tour_stands()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        wire.Sent.Clear();
        Tell("late", 0);
        Host.Run(0.5);
        var commands = wire.Sent.Select(text => (int)JObject.Parse(text)["command"]!).ToList();
        // The list is compared in order. The texts (27) come before the tour (4) that refers to
        // them, and the tour before the station (9) and the scene (10) that are looked up in it.
        Assert.Equal([25, 13, 6, 11, 27, 4, 9, 10], commands);
        Assert.All(wire.Sent, text => Assert.Contains("\"toPeer\":\"late\"", text, StringComparison.Ordinal));

        // The step reaches the newcomer before the scene of which it was told.
        Global.guideModeController.SyncedChangeScene(next: true);
        // The run is long enough for the step to take effect and for the newcomer to be told
        // again. The last word on the wire must be the new scene, since the earlier answer was
        // given before the step.
        Host.Run(3);
        Assert.StartsWith("""{"command":10,"param":{"stringParam":"002",""", wire.Sent[^1], StringComparison.Ordinal);
    }

    [Fact]
    public void A_guest_who_takes_over_as_guide_begins_with_no_tour_started()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        Tell("guide", 5);
        Assert.True(Global.guideModeController.isTourStarted);
        // This start is still pending when the persona changes and falls due during the second as
        // Creator. Neither it nor the start already carried out may show up in what the later
        // guide tells a newcomer.
        Tell("guide", 5, inMilliseconds: 600);
        UserManager.CurrentPersona = new Creator();
        Host.Run(1);
        UserManager.CurrentPersona = new Guide();
        wire.Sent.Clear();
        Tell("late", 0);
        Host.Run(0.5);
        Assert.DoesNotContain(wire.Sent, text => text.StartsWith("""{"command":5,""", StringComparison.Ordinal));
        Assert.Contains(wire.Sent, text => text.StartsWith("""{"command":13,"param":{"stringParam":"","floatParam":0.0,"numParam":1,""", StringComparison.Ordinal));
    }

    [Fact]
    public void Who_asks_without_end_hears_an_answer_a_second_and_the_last_one_too()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        wire.Sent.Clear();
        // A hundred questions at one frame each take about 1.7 seconds. With one answer a second
        // that makes one at once, one after a second and one for the questions left over, which
        // comes during the run below: three in all.
        for (int i = 0; i < 100; i++) Tell("eager", 3);
        Host.Run(3);
        Assert.Equal(3, wire.Sent.Count(text => text.Contains("\"command\":25", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_voice_goes_on_where_the_guides_is_however_late_one_hears_of_it()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        Global.audioManager.LoadAudioFromAddress("sounds/001-en");
        Host.Run(0.5);
        var voice = Global.mainAudioSource;
        // The text names the scene and the seconds give the position in its voice. Five seconds of
        // playing then bring the voice from 10 to 15, the value that the next two commands must
        // leave alone.
        Tell("guide", 19, "001", seconds: 10);
        Assert.Equal(10, voice.Time, 0.1f);
        Host.Run(5);
        // The line was cut for a while: what comes now is long over, so the guide is asked.
        wire.Sent.Clear();
        Tell("guide", 19, "001", inMilliseconds: -3000, seconds: 2);
        Assert.Equal(15, voice.Time, 0.2f);
        Assert.StartsWith("""{"command":2,""", Assert.Single(wire.Sent), StringComparison.Ordinal);
        // The guest is still in scene 001, so a position in the voice of 002 doesn't concern it.
        Tell("guide", 19, "002", seconds: 3);
        Assert.Equal(15, voice.Time, 0.2f);
        // A small delay is made up for: 20 seconds plus the 0.4 that the command was under way
        // give 20.4. The one that was 3 seconds late was not taken over like this.
        Tell("guide", 19, "001", inMilliseconds: -400, seconds: 20);
        Assert.Equal(20.4f, voice.Time, 0.1f);
        Assert.True(voice.IsPlaying);
    }

    [Fact]
    public void A_guests_voice_that_comes_late_asks_where_the_guides_is()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        var voices = Global.contentManager.currentScene!.audioFiles.assets;
        string address = voices["en"];
        // Nothing can be loaded from this address, so the guest is left without a clip. Once the
        // right address is back, no further call is made here: the station has to try again by
        // itself, and then ask with command 2.
        voices["en"] = "sounds/nobody";
        Global.audioManager.LoadForGuest();
        Host.Run(0.5);
        Assert.False(Global.mainAudioSource.Clip.Exists());
        voices["en"] = address;
        wire.Sent.Clear();
        Host.Run(1);
        Assert.True(Global.mainAudioSource.Clip.Exists());
        Assert.Contains(wire.Sent, text => text.StartsWith("""{"command":2,""", StringComparison.Ordinal));
    }

    [Fact]
    public void A_tap_on_the_wave_takes_the_voice_there_for_all()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        var page = new Node("Page").Screen("Page", CanvasOrder.Popups).Column("Page");
        page.Rect.Fill();
        var player = PoiAudioComponent.Build(page, "sounds/001-en");
        Host.Run(0.5);
        Assert.DoesNotContain(page.FindNodes("Button.Speed"), button => button.ActiveInTree);
        player.OnPlayButton();
        Host.Run(1);
        wire.Sent.Clear();
        Touch("Waveform");
        Host.Run(0.5);
        var voice = Global.mainAudioSource;
        Assert.True(voice.IsPlaying);
        // The touch meets the middle of the wave, so the voice must stand near half its length,
        // with some room for the time it has played since.
        Assert.InRange(voice.Time, 0.45f * voice.Clip!.Length, 0.55f * voice.Clip.Length);
        // The text {"command": is 11 characters long, so the next two are the number. A one-digit
        // number would bring its comma along and is dropped by the filter. The order counts: 17
        // goes out before 19.
        Assert.Equal(["17", "19"], wire.Sent.Select(text => text[11..13]).Where(number => number is "17" or "19"));
    }

    [Fact]
    public void A_step_past_the_end_doesnt_begin_the_voice_anew()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        Global.audioManager.LoadAudioFromAddress("sounds/001-en");
        Host.Run(0.5);
        var voice = Global.mainAudioSource;
        Global.audioManager.PlayAudio();
        // With 5 seconds left, one step forward leads past the end.
        voice.Time = voice.Clip!.Length - 5;
        Global.audioManager.OnAudioSeekForwardButton();
        Assert.True(Host.RunUntil(() => voice.Time < 1, 2));
        // A voice begun anew would also be below one second, so only the exact zero together with
        // the silence tells the two apart.
        Assert.Equal((0, false), (voice.Time, voice.IsPlaying));
        Assert.Contains(wire.Sent, text => text.Contains("\"command\":17", StringComparison.Ordinal));
    }

    [Fact]
    public void Whoever_leads_takes_the_guests_along_to_a_place_close_by()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        // The command goes out at once, while the station itself gets up to a second to change.
        Global.stationVisit.ChangeStationTogether("102");
        Assert.Contains(wire.Sent, text => text.StartsWith("""{"command":9,"param":{"stringParam":"102",""", StringComparison.Ordinal));
        Host.Run(1);
        Assert.Equal("102", Global.contentManager.currentStation!.stationID);
    }

    [Fact]
    public void What_follows_a_new_tour_waits_until_it_has_been_taken()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        Tell("a", 4, """{"version":0,"stations":[{"stationID":"301","active":true}]}""".Replace("\"", "\\\"", StringComparison.Ordinal));
        // This comes one frame after the tour that contains the place. It has to wait until the
        // tour is taken in, or the place would be looked up too early.
        Tell("a", 9, "301");
        Assert.True(Host.RunUntil(() => Global.contentManager.currentStation?.stationID == "301", 2));
    }

    [Fact]
    public void A_command_that_fails_takes_none_with_it_that_waited_like_it()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        // Makes a command fail while the change of scene is still waiting. That 002 is reached all
        // the same shows that the queue outlives the exception, which must turn up among the
        // errors.
        Global.stationVisit.mayEnter = _ => throw new InvalidOperationException("No way in");
        Bus.RunCommand(new() { command = TourCommandType.setTexts, param = new("{}") });
        Bus.RunCommand(new() { command = TourCommandType.showIdleScreen });
        Bus.RunCommand(new() { command = TourCommandType.setCurrentScene, param = new("002") });
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);
        Assert.True(Host.RunUntil(() => Global.contentManager.currentScene?.sceneID == "002", 2));
        Assert.Contains("No way in", TakeErrors(), StringComparison.Ordinal);
    }

    /// <summary>Only another board, or another way to find the place, sends guests looking for it again.</summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("stations[0].angleZtoNorth", false)]
    public void Guests_stay_before_their_scene_while_the_guide_edits_the_tour(string moved, bool stays)
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        Global.arCalibrationManager.OnCameraOnboardingFinished();
        Host.Run(0.5);
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Host.Run(0.5);
        var scene = Global.arSceneManager.currentARSceneGO!;

        var tour = JObject.Parse(DatabaseText.Write(Global.databaseManager.dataRoot));
        // The stamp lies far ahead, so that the edited tour passes for newer than the one in hand.
        tour["timestamp"] = "2100-01-01T00-00-00Z";
        tour["stations"]![0]!["titleTerm"] = "ada-station101.title";
        if (moved != "") tour.SelectToken(moved)!.Replace(12);
        // The texts go first, so that the new title term can be resolved as soon as the tour names
        // it.
        Tell("guide", 27, Escaped("{\"ada-station101.title\":{\"en\":\"The ship that waits\"}}"));
        Tell("guide", 4, Escaped(tour.ToString(Formatting.None)));
        Host.Run(0.5);
        Assert.Equal("The ship that waits", Global.contentManager.currentStation!.GetTitle());
        // The scene object was fetched before the edit. If it still exists, it was kept and not
        // built again; calibration and scene stay or go together.
        Assert.Equal((stays, stays), (Global.arCalibrationManager.IsCalibrated(), scene.Exists()));
    }

    [Fact]
    public void Guests_of_a_tour_that_was_just_begun_may_visit_its_first_place()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        Global.databaseManager.ResetToEmptyDatabase();
        string tour = DatabaseText.Write(Global.databaseManager.dataRoot);
        UserManager.CurrentPersona = new Guest();
        Global.databaseManager.ResetToEmptyDatabase();
        // The guest's own empty database leaves the place closed, so if it opens later, that comes
        // from the guide's tour.
        Assert.False(Station("001").active);
        Tell("guide", 4, Escaped(JObject.Parse(tour).ToString(Formatting.None)));
        Assert.True(Host.RunUntil(() => Station("001").active, 1));
    }

    /// <summary>While it was out of reach, the guide may have closed it.</summary>
    [Theory]
    [InlineData("pictures/quiet-bell", true)]
    [InlineData("", false)]
    public void Who_comes_back_to_a_picture_sees_it_without_a_break(string stillShown, bool isShown)
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        Tell("guide", 14, "pictures/quiet-bell", number: 1);
        Host.Run(2);
        Assert.False(Global.idleScreen.IsVisible());
        bool isSentHome = false;
        Messages.Get<CloseARMsg>().AddListener(() => isSentHome = true);
        Tell("guide", 13, stillShown, number: 1);
        // Checked right after the single frame of Tell: if the picture is still shown, the idle
        // screen must not flash up even briefly. With an empty text the guest is sent home in that
        // same frame.
        Assert.Equal((!isShown, !isShown), (Global.idleScreen.IsVisible(), isSentHome));
        Host.Run(0.5);
        Assert.Equal(isShown, Global.fullscreenMediaViewController.isVisible);

        // A film has gone on for the others meanwhile.
        wire.Sent.Clear();
        Tell("guide", 14, stillShown, number: 1);
        Assert.Equal(isShown, wire.Sent.Exists(text => text.StartsWith("""{"command":2,""", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_picture_that_the_guide_closes_closes_for_all()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        // Run on the guide's own bus rather than received. The picture has to load first, hence
        // the wait of up to 5 seconds.
        Bus.RunCommand(new() { command = TourCommandType.showFullScreenMedia, param = new("pictures/quiet-bell", numParam: 1) });
        var viewer = Global.fullscreenMediaViewController;
        Assert.True(Host.RunUntil(() => viewer.isVisible, 5));
        wire.Sent.Clear();
        Tell("late", 0);
        Host.Run(0.5);
        Assert.Contains("""{"command":14,"param":{"stringParam":"pictures/quiet-bell",""", wire.Sent[^1], StringComparison.Ordinal);
        wire.Sent.Clear();
        viewer.ShowView(false);
        Host.Run(0.5);
        // Closing is told with the same command as showing, but with 0 as its number, and just
        // once. The guest below gets such a command and falls back to the idle screen.
        Assert.Single(wire.Sent, text => text.Contains("\"command\":14", StringComparison.Ordinal) && text.Contains("\"numParam\":0", StringComparison.Ordinal));

        UserManager.CurrentPersona = new Guest();
        Tell("guide", 14, "", maySteer: true);
        Host.Run(0.5);
        Assert.True(Global.idleScreen.IsVisible());
    }

    /// <summary>
    /// Keeps the text of each command in the order of sending. The addressee and the reliability
    /// handed to Send are dropped, so tests read the addressee from the JSON itself.
    /// </summary>
    private sealed class Wire : ITourTransport
    {
        public readonly List<string> Sent = [];

        public string PeerId => "me";

        public bool IsRunning => true;

        public bool IsFull => false;

        public void Start() { }

        public void Stop() { }

        public void Send(string command, string toPeer, bool reliably) => Sent.Add(command);
    }
}
