using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;

namespace Lumavo.Tests.Scene;

public class VideoTests : SceneTest
{
    [Fact]
    public void A_packed_video_loops_at_half_its_width()
    {
        var figure = Show(new() { objectID = "figure", videoPath = "videos/weigh-mistress", isAlphaPackedVideo = true, isLooping = true });
        LookAtOrigin();
        Host.Run(1);
        var player = figure.Find<VideoPlayer>()!;
        var surface = figure.Find<MeshRenderer>()!;
        Assert.True(player.IsPlaying);
        Assert.Equal("VideoAlphaPacked", surface.Material!.Shader.Name);
        Assert.Equal(player.Width / 2f / player.Height, surface.Node.LocalScale.X, 0.01f);
    }

    [Fact]
    public void A_video_shows_its_first_picture_until_it_is_played_and_gives_way_to_others()
    {
        var scene = new SceneRecord { sceneID = "films", active = true };
        foreach (string id in new[] { "first", "second" })
            scene.objects.Add(new() { objectID = id, videoPath = "videos/rope-film" });
        Choose(scene);
        Scenes.ShowARScene(Place(), true);
        Host.Run(1.5);
        var films = new[] { "first", "second" }.Select(id => Scenes.currentARSceneGO!.FindNode(id)!.Find<VideoPrefabBehaviour>()!).ToArray();
        Assert.All(films, film =>
        {
            Assert.True(film.GetVideoPlayer().IsPaused);
            Assert.Equal(0, film.GetVideoPlayer().Frame);
            Assert.Equal("play", film.Node.Find<IconImage>()!.Name);
            Assert.NotNull(film.Node.Find<MeshRenderer>()!.Material!.MainTexture);
        });

        films[0].OnVideoRePlayButton();
        Host.Run(0.5);
        films[1].OnVideoRePlayButton();
        Host.Run(0.5);
        Assert.False(films[0].GetVideoPlayer().IsPlaying);
        Assert.True(films[1].GetVideoPlayer().IsPlaying);

        Scenes.ShowARScene(Scenes.currentARSceneGO, false);
        Assert.False(films[1].GetVideoPlayer().IsPlaying);
    }

    [Fact]
    public void Controls_leave_a_playing_video_alone_and_a_paused_one_keeps_them()
    {
        var film = Show(new() { objectID = "film", videoPath = "videos/rope-film", autoPlay = true });
        var controls = film.FindNode("Controls")!.Find<CanvasGroup>()!;
        Host.Run(2);
        Assert.Equal(1, controls.Alpha);
        Host.Run(3);
        Assert.Equal(0, controls.Alpha);
        film.Get<VideoPrefabBehaviour>()!.OnVideoRePlayButton();
        Host.Run(5);
        Assert.Equal(1, controls.Alpha);
    }

    [Fact]
    public void A_picture_of_a_later_moment_waits_for_it_unless_nobody_speaks()
    {
        var late = new SceneObjectRecord { objectID = "late", imagePath = "pictures/landing", timelineStart = 12, timelineEnd = 30 };
        var picture = Show(late).Find<VistaPrefabBehaviour>()!;
        Host.Run(1.1);
        Assert.Equal(1, Opacity());

        Global.contentManager!.currentScene!.audioFiles.SetAsset(Localisation.CurrentCode, "sounds/001-en");
        picture.OnSceneActivated();
        Assert.Equal(0, Opacity());
        picture.OnKeyframeEnter(12.1f);
        Host.Run(0.5);
        Assert.InRange(Opacity(), 0.3f, 0.7f);
        picture.OnKeyframeExit(40);
        Assert.Equal(0, Opacity());
        picture.OnKeyframeEnter(20);
        Assert.Equal(1, Opacity());

        float Opacity() => picture.Node.Find<SpriteRenderer>()!.Material!.GetColour("_TintColor").A;
    }

    [Fact]
    public void A_looping_video_that_is_damaged_is_tried_once_and_named()
    {
        Directory.CreateDirectory(Path.Combine(Files.DataFolder, "videos"));
        File.WriteAllText(Path.Combine(Files.DataFolder, "videos", "torn.mp4"), "no video");
        Resources.Folders.Add(Files.DataFolder);
        int attempts = 0;
        Log.Written += line => attempts += line.Text.Contains("can't be played", StringComparison.Ordinal) ? 1 : 0;

        Show(new() { objectID = "figure", videoPath = "videos/torn", isLooping = true });
        LookAtOrigin();
        Host.Run(1);
        Assert.Equal(1, attempts);
        Assert.Contains(Global.infoOverlay!.Toasts, toast => toast.currentTerm!.Contains("“torn.mp4”", StringComparison.Ordinal));
    }

    private static Node Show(SceneObjectRecord item)
    {
        var scene = new SceneRecord { sceneID = "test", active = true };
        scene.objects.Add(item);
        Choose(scene);
        Scenes.ShowARScene(Place(), true);
        return Scenes.currentARSceneGO!.FindNode(item.objectID)!;
    }

    private static void LookAtOrigin()
    {
        var eye = new Node("Camera") { Position = Origin.Position - Origin.Forward * 5, Rotation = Origin.Rotation };
        eye.Add(new Camera { IsMain = true });
        eye.Add(new ArCamera());
    }
}
