using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;
using Lumavo.Network;

namespace Lumavo.Tests.Scene;

public class GroupVideoTests : SceneTest
{
    [Fact]
    public void A_guides_commands_move_the_video_that_they_name_once_it_is_seen()
    {
        var scene = new SceneRecord { sceneID = "films", active = true };
        foreach (string id in new[] { "rope", "other" }) scene.objects.Add(new() { objectID = id, videoPath = "videos/rope-film" });
        Choose(scene);
        Place();
        Global.arCalibrationManager!.IsAREnabled = true;
        Host.Run(0.1);
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Scenes.ShowARScene(Scenes.currentARSceneGO, true);
        Host.Run(1.5);
        var (rope, other) = (Player("rope"), Player("other"));

        Command(TourCommandType.seekAndPlayVideo, new("rope", 2, Now + 500));
        Host.Run(0.4);
        Assert.False(rope.IsPlaying);
        Host.Run(0.6);
        Assert.True(rope.IsPlaying);
        Assert.False(other.IsPlaying);
        Assert.InRange(rope.Time, 2.2, 2.8);

        Command(TourCommandType.seekAndPauseVideo, new("rope", 0, 25));
        Host.Run(0.5);
        Assert.Equal((25, false), ((int)rope.Frame, rope.IsPlaying));
        Command(TourCommandType.seekVideoImmediately, new("rope", 1));
        Host.Run(0.5);
        Assert.Equal(1, rope.Time, 0.05);
        Assert.False(rope.IsPlaying);
    }

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    private static VideoPlayer Player(string id) => Scenes.currentARSceneGO!.FindNode(id)!.Find<VideoPlayer>()!;

    private static void Command(TourCommandType command, TourCommandParam param) =>
        MultipeerManager.Instance!.RunCommand(new() { command = command, param = param });
}
