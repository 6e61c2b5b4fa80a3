/*
 * Drives MultipeerManager through handwritten JSON messages and reads its answers from a recording
 * transport. Join loads the tour, turns syncing on and puts the Wire in place; after that Tell
 * hands a message straight to Bus.Receive, while Wire.Sent keeps whatever the bus sends. Most
 * checks then move the host's time on, because commands carry the moment at which they take
 * effect. Outcomes are read from the content manager, the viewers and the peer counts.
 */
namespace Lumavo.Tests.Station;

/// <summary>The bus with another device at its other end, whose commands are written by hand.</summary>
public sealed class TourCommandTests : StationTest
{
    private readonly Wire wire = new();

    private static MultipeerManager Bus => MultipeerManager.Instance!;

    /// <summary>
    /// Begin comes first, because the settings and the bus belong to the guide that it loads. The
    /// message from "first" makes one peer known, which later counts have to include.
    /// </summary>
    private void Join()
    {
        Begin();
        Global.settings.useMultipeerGuideSync = true;
        Bus.transport = wire;
        Tell("first", 0);
    }

    /// <summary>
    /// The text is put into the JSON as it is, so a caller must escape quotes in it beforehand.
    /// Each call also runs one frame, so consecutive calls lie a sixtieth of a second apart.
    /// </summary>
    private static void Tell(string id, int command, string text = "", long inMilliseconds = 0, bool maySteer = true, string to = "")
    {
        long at = new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds() + inMilliseconds;
        Bus.Receive($$"""{"command":{{command}},"param":{"stringParam":"{{text}}"},"schedule":1,"fromPeer":"{{id}}","toPeer":"{{to}}","scheduleEpochTime":{{at}}}""", new(id, maySteer));
        Host.Step(1 / 60.0);
    }

    [Fact]
    public void A_command_runs_everywhere_at_the_stamped_moment()
    {
        Join();
        // The sender waits for the stamp too: the message is on the wire at once, but the scene is
        // still "001" and turns to "002" only within the 0.7 seconds.
        Global.guideModeController.SyncedChangeScene(next: true);
        Assert.Contains("\"command\":7", wire.Sent[^1], StringComparison.Ordinal);
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);
        Host.Run(0.7);
        Assert.Equal("002", Global.contentManager.currentScene.sceneID);

        // Stamped 300 ms ahead, the command is still waiting after Tell's single frame of about 17
        // ms. A further 0.4 seconds carry the clock past the stamp.
        Tell("a", 8, "002", inMilliseconds: 300);
        Assert.Equal("002", Global.contentManager.currentScene.sceneID);
        Host.Run(0.4);
        Assert.Equal("001", Global.contentManager.currentScene.sceneID);
    }

    /// <summary>
    /// An empty address means everybody. This device is "me", so a command for "somebody else"
    /// leaves it at "001", as does one whose sender may not steer.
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
        // The two are "first" from Join and "a", of whom only "a" has sent command 1.
        Assert.Equal(2, Bus.GetConnectedPeerCount());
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
        // Drops what was sent before the newcomer spoke, so that the list below holds nothing but
        // the answer to "late".
        wire.Sent.Clear();
        Tell("late", 0);
        Host.Run(0.5);
        var commands = wire.Sent.Select(text => (int)Newtonsoft.Json.Linq.JObject.Parse(text)["command"]!).ToList();
        // The order counts as well as the content, for Sent keeps messages as they were sent.
        Assert.Equal([25, 13, 6, 11, 4, 9, 10], commands);
        Assert.All(wire.Sent, text => Assert.Contains("\"toPeer\":\"late\"", text, StringComparison.Ordinal));
    }

    [Fact]
    public void What_follows_a_new_tour_waits_until_it_has_been_taken()
    {
        Join();
        UserManager.CurrentPersona = new Guest();
        // The tour is JSON inside a JSON string, so its quotes are escaped to survive the outer
        // message. The station command follows one frame later and must not be lost while the tour
        // is being taken.
        Tell("a", 4, """{"version":0,"stations":[{"stationID":"301","active":true}]}""".Replace("\"", "\\\"", StringComparison.Ordinal));
        Tell("a", 9, "301");
        Assert.True(Host.RunUntil(() => Global.contentManager.currentStation?.stationID == "301", 2));
    }

    [Fact]
    public void A_picture_that_the_guide_closes_closes_for_all()
    {
        Join();
        UserManager.CurrentPersona = new Guide();
        Bus.RunCommand(new() { command = TourCommandType.showFullScreenMedia, param = new("pictures/quiet-bell", numParam: 1) });
        var viewer = Global.fullscreenMediaViewController;
        Assert.True(Host.RunUntil(() => viewer.isVisible, 5));
        // Showing the picture was sent as well; clearing here leaves only the closing to be
        // counted, which must go out exactly once.
        wire.Sent.Clear();
        viewer.ShowView(false);
        Host.Run(0.5);
        Assert.Single(wire.Sent, text => text.Contains("\"command\":14", StringComparison.Ordinal) && text.Contains("\"numParam\":0", StringComparison.Ordinal));

        UserManager.CurrentPersona = new Guest();
        Tell("guide", 14, "", maySteer: true);
        Host.Run(0.5);
        Assert.True(Global.idleScreen.IsVisible());
    }

    /// <summary>
    /// Keeps messages in memory and drops the address argument, so tests read the addressee from
    /// the message text itself.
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
