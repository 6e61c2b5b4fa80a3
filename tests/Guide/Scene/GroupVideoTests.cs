/*
 * Checks that films follow the commands of a group, first on one device and then between two whole
 * programs. GroupVideoTests hands commands straight to MultipeerManager, or looks at what a played
 * group was sent. TwoDevicesTests keeps the guide on the test's thread and the guest in a
 * SecondProgram, whose steps and actions go through Do, which waits for their end. Run moves both
 * on by one frame and then carries their commands across, so nothing reaches the other side unless
 * Run is called.
 */
namespace Lumavo.Tests.Scene;

public class GroupVideoTests : SceneTest
{
    [Fact]
    public void A_guides_commands_move_the_video_that_they_name_once_it_is_seen()
    {
        var scene = new SceneRecord { sceneID = "films", active = true };
        // Both objects show the same film file, so only the id in a command can tell them apart.
        foreach (string id in new[] { "rope", "other" }) scene.objects.Add(new() { objectID = id, videoPath = "videos/rope-film" });
        Choose(scene);
        Place();
        Global.arCalibrationManager.IsAREnabled = true;
        Host.Run(0.1);
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Scenes.ShowARScene(Scenes.currentARSceneGO, true);
        Host.Run(1.5);
        var (rope, other) = (Player("rope"), Player("other"));

        // Asks for a start at second 2, half a second from now. After 0.4 seconds the film must
        // still wait; after 1.0 it has run for about 0.5 and stands near 2.5, hence the range.
        Command(TourCommandType.seekAndPlayVideo, new("rope", 2, Now + 500));
        Host.Run(0.4);
        Assert.False(rope.IsPlaying);
        Host.Run(0.6);
        Assert.True(rope.IsPlaying);
        Assert.False(other.IsPlaying);
        Assert.InRange(rope.Time, 2.2, 2.8);

        // Here the third value is a frame, not a time as in the command before: the film has to
        // stop at frame 25.
        Command(TourCommandType.seekAndPauseVideo, new("rope", 0, 25));
        Host.Run(0.5);
        Assert.Equal((25, false), ((int)rope.Frame, rope.IsPlaying));
        Command(TourCommandType.seekVideoImmediately, new("rope", 1));
        Host.Run(0.5);
        Assert.Equal(1, rope.Time, 0.05);
        Assert.False(rope.IsPlaying);
    }

    [Fact]
    public void Who_is_late_asks_the_host_what_the_others_see()
    {
        var group = new PlayedGroup();
        Global.networkManager = new Node("Group").Add(group);
        group.StartService().Forget();
        Host.Run(0.1);
        // With someone else as host, this device has somebody to ask.
        group.ChooseHost("ann");
        var scene = new SceneRecord { sceneID = "films", active = true };
        scene.objects.Add(new() { objectID = "rope", videoPath = "videos/rope-film" });
        Choose(scene);
        Place();
        // Looks only at the last byte, which is the kind of a message as long as nothing follows
        // it.
        bool IsAsked() => group.Sent.Exists(static message => message[^1] == (byte)NetTypes.AskForState);
        Assert.False(IsAsked());
        // Placing the scene must not send the question yet; showing it must, and at once, without
        // a frame in between.
        Scenes.ShowARScene(Scenes.currentARSceneGO, true);
        Assert.True(IsAsked());
    }

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    private static VideoPlayer Player(string id) => Scenes.currentARSceneGO!.FindNode(id)!.Find<VideoPlayer>()!;

    private static void Command(TourCommandType command, TourCommandParam param) =>
        MultipeerManager.Instance!.RunCommand(new() { command = command, param = param });
}

/// <summary>A guide's and a guest's program, with nothing between them but their commands.</summary>
public sealed class TwoDevicesTests : IDisposable
{
    private const double Frame = 0.05;

    private readonly SecondProgram elsewhere = new();
    private readonly GroupDevice guide;
    /// <summary>
    /// Dynamic because the guest's class comes from another copy of the assembly: to the runtime it
    /// is a different type, and a cast to GroupDevice would fail.
    /// </summary>
    private readonly dynamic guest;

    public TwoDevicesTests()
    {
        guest = elsewhere.Create(typeof(GroupDevice), "guest", false);
        guide = new("guide", isGuide: true);
        // They greet each other, and the guest learns where the tour stands.
        Run(3);
        // The guide goes all the way to the film, the guest only finds the place, so each test
        // decides when or whether the guest arrives.
        guide.FindPlace();
        guide.ArriveAtFilm();
        elsewhere.Do(() => guest.FindPlace());
        // Goes on until each counts the other as its one calibrated peer, for at most ten rounds
        // of half a second.
        for (int tries = 0; tries < 10 && (guide.Peers, (int)guest.Peers) != (1, 1); tries++) Run(0.5);
    }

    [Fact]
    public void A_film_runs_on_both_as_the_guide_wants_it_and_goes_on_without_those_who_left()
    {
        elsewhere.Do(() => guest.ArriveAtFilm());
        Run(1);
        guide.PressPlay();
        Run(2.5);
        AssertTogether(arePlaying: true, from: 0.5);
        // The same button pauses a running film, so the touches of PressPlay in this test take
        // turns between playing and pausing.
        guide.PressPlay();
        Run(1);
        AssertTogether(arePlaying: false, from: 0.5);

        double before = guide.Time;
        guide.Skip(2);
        Run(0.5);
        // The skip also has to reach a paused guest: both must stand about 2 seconds further, with
        // 0.1 to spare.
        AssertTogether(arePlaying: false, from: before + 1.9);
        guide.PressPlay();
        Run(2);
        AssertTogether(arePlaying: true, from: before + 2.2);

        // The guest is out of reach when the guide pauses, and asks when it is back.
        elsewhere.Do(() => guest.IsCutOff = true);
        guide.PressPlay();
        Run(1);
        elsewhere.Do(() => guest.IsCutOff = false);
        elsewhere.Do(() => guest.AskForMedia());
        Run(2);
        // The guest missed the pause, so only the answer to its question can have stopped its
        // film.
        AssertTogether(arePlaying: false, from: before + 2.2);
        guide.PressPlay();
        Run(2);

        guide.OpenFullscreen();
        Run(1.2);
        Assert.True(guide.IsFullscreen && guest.IsFullscreen);
        guide.CloseFullscreen();
        Run(1.2);
        Assert.False(guide.IsFullscreen || guest.IsFullscreen);

        guide.PressPlay();
        elsewhere.Do(() => guest.LeaveAR());
        Run(1);
        // The guest has left AR, so this start has to come about without it.
        guide.PressPlay();
        Run(6);
        Assert.True(guide.IsPlaying);
    }

    [Fact]
    public void A_film_waits_for_nobody_who_is_still_on_the_way_and_they_join_in()
    {
        guide.PressPlay();
        Run(2);
        Assert.True(guide.IsPlaying);
        elsewhere.Do(() => guest.ArriveAtFilm());
        Run(3);
        // Five seconds have passed since the start and the guest arrived after two. A position of
        // at least 3 on both shows that it joined the running film and did not begin anew.
        AssertTogether(arePlaying: true, from: 3);
    }

    public void Dispose()
    {
        // The guest has to go first, on its own thread: once elsewhere is disposed of, its queue
        // takes no more orders and Do would throw.
        elsewhere.Do(() => guest.Dispose());
        elsewhere.Dispose();
        guide.Dispose();
    }

    private void AssertTogether(bool arePlaying, double from)
    {
        Assert.Equal((arePlaying, arePlaying), (guide.IsPlaying, (bool)guest.IsPlaying));
        Assert.InRange(guide.Time, from, 15);
        // Allows a little more than two frames of 0.05 between the films, as commands need a frame
        // to arrive.
        Assert.Equal(guide.Time, (double)guest.Time, 0.11);
    }

    /// <summary>Both clocks keep step, and commands arrive one frame later.</summary>
    private void Run(double seconds)
    {
        // Run(0.5) makes 10 frames. The guide's commands are delivered before the guest's, so what
        // the guest replies while taking one still reaches the guide in this round, but the
        // guide's reply to that waits for the next.
        for (int left = (int)(seconds / Frame); left > 0; left--)
        {
            guide.Step(Frame);
            elsewhere.Do(() => guest.Step(Frame));
            while (guide.Post is { } command) elsewhere.Do(() => guest.Take(command, "guide", true));
            while (guest.Post is string command) guide.Take(command, "guest", false);
        }
    }
}
