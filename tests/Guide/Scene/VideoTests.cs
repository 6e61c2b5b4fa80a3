/*
 * Checks films and timed pictures in a scene: when they start, pause, fade and are heard, and how
 * they share the fullscreen viewer and the audio guide. Show builds a scene with a single object,
 * places and shows it, and returns that object's node; ShowFilm does so for a film that may fill
 * the screen. Tests then press buttons, enter or leave keyframes by hand, or move time on with
 * Host.Run, and read the player, its surface and its controls. Loops also need LookAtOrigin,
 * because they play only while a camera sees them.
 */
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
        // Only half of the packed frame's width is picture, so a frame of 1000 by 1000 gives a
        // surface 0.5 wide for a height of 1.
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

        // Starting the second film has to stop the first, since only one may be heard. Hiding the
        // scene stops the second at once, without another frame.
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
        // A screen reader brings the controls back over a playing film and holds them there, as
        // its user could not reach what has faded.
        ScreenReader.IsActive = true;
        Host.Run(4);
        Assert.Equal(1, controls.Alpha);
        ScreenReader.IsActive = false;
        Host.Run(4);
        Assert.Equal(0, controls.Alpha);
        Scenes.ShowARScene(Scenes.currentARSceneGO, false);
        Host.Run(0.3);
        Assert.False(controls.Node.Active);
        Host.Run(2);

        Scenes.ShowARScene(Scenes.currentARSceneGO, true);
        Host.Run(2);
        // With autoPlay the film is running again by now, so this press pauses it. Five seconds
        // were enough for the controls to fade at the start, but here they must stay.
        film.Get<VideoPrefabBehaviour>()!.OnVideoRePlayButton();
        Host.Run(5);
        Assert.True(controls.Node.Active);
        Assert.Equal(1, controls.Alpha);
    }

    [Fact]
    public void A_film_is_heard_from_its_place_but_not_while_it_fills_the_screen()
    {
        var (film, viewer) = (ShowFilm(), Global.fullscreenMediaViewController);
        film.OnVideoRePlayButton();
        Host.Run(1);
        // Three ways out of full screen: closing the viewer, giving it another medium, and closing
        // it once more after that change. Each has to return the sound to the film's place.
        Action[] ends = [viewer.Hide, () => viewer.SetMedia(new Texture(4, 2)), viewer.Hide];
        foreach (var end in ends)
        {
            Assert.Equal(1, film.GetVideoPlayer().SoundSource!.Spatial);
            film.EnterFullscreenMode();
            Host.Run(1);
            // Spatial 0 means heard evenly, 1 means heard from the film's place. The film must
            // play on across the change.
            Assert.Equal((true, 0), (film.GetVideoPlayer().IsPlaying, film.GetVideoPlayer().SoundSource!.Spatial));
            end();
            Host.Run(1);
            // After SetMedia the viewer is still open and is closed here; after the other ends
            // this is a second Hide, which must do no harm.
            viewer.Hide();
            Host.Run(1);
        }
        // The loop looks at the sound only at the start of a round, so the last return is checked
        // here.
        Assert.Equal(1, film.GetVideoPlayer().SoundSource!.Spatial);
    }

    [Fact]
    public void A_film_that_is_played_over_the_whole_screen_is_heard_alone_as_in_its_place()
    {
        var (film, viewer, asked) = (ShowFilm(), Global.fullscreenMediaViewController, new List<int>());
        film.EnterFullscreenMode();
        Host.Run(1);
        MediaManager.Instance!.OnPauseTriggered += asked.Add;
        viewer.PlayPauseButton();
        Host.Run(1);
        // The signal to pause others carries the viewer's id. The film behind the viewer must not
        // take it as meant for itself and stop.
        Assert.Equal([viewer.Id], asked);
        Assert.True(film.GetVideoPlayer().IsPlaying);
    }

    [Fact]
    public void A_film_that_is_ready_only_after_its_full_screen_was_closed_stays_in_its_place()
    {
        var (film, viewer, picture) = (ShowFilm(), Global.fullscreenMediaViewController, new Texture(4, 2));
        var player = film.GetVideoPlayer();
        // A disabled player does not get ready, which holds the film back until the viewer has
        // been closed and given to a picture.
        player.Enabled = false;
        film.EnterFullscreenMode();
        Host.Run(0.5);
        viewer.Hide();
        Host.Run(0.5);
        viewer.Show();
        viewer.SetMedia(picture);
        player.Enabled = true;
        Assert.True(Host.RunUntil(() => player.IsPrepared, 2));
        Host.Run(0.5);
        // Once ready, the film must see that its full screen was given up: the sound stays in
        // place and the viewer keeps the picture.
        Assert.Equal(1, player.SoundSource!.Spatial);
        Assert.Same(picture, viewer.Node.FindNode("Picture")!.Get<RawImage>()!.Texture);
    }

    [Fact]
    public void A_film_of_a_later_moment_is_neither_seen_nor_heard_before_and_after_it()
    {
        var scene = new SceneRecord { sceneID = "test", active = true };
        scene.audioFiles.SetAsset(Localisation.CurrentCode, "sounds/001-en");
        // The sound file matters as much as the times: without a voice, a timed object is shown
        // from the start.
        scene.objects.Add(new() { objectID = "late", videoPath = "videos/rope-film", autoPlay = true, timelineStart = 12, timelineEnd = 30 });
        Choose(scene);
        Scenes.ShowARScene(Place(), true);
        var film = Scenes.currentARSceneGO!.FindNode("late")!.Get<VideoPrefabBehaviour>()!;
        Host.Run(2);
        Assert.Equal((false, false, false), What());

        // The voice that it belongs to would never come to its end.
        MediaManager.Instance!.OnPauseTriggered += _ => Assert.Fail("It silences the audio guide.");
        // The test does the timeline's work here, setting the flag and then telling the film that
        // 12.1, just past its start at 12, has been reached.
        film.IsKeyframeActive = true;
        film.OnKeyframeEnter(12.1f);
        Host.Run(1);
        Assert.Equal((true, true, true), What());
        film.OnKeyframeExit(30);
        Host.Run(1.2);
        Assert.Equal((false, false, false), What());

        // Whoever goes back to its moment can play it, though it doesn't begin by itself.
        film.ObjectRecord!.autoPlay = false;
        film.OnKeyframeEnter(12.1f);
        Host.Run(1);
        // The sheet can be seen and touched, so the visitor is able to start the film.
        Assert.True(film.Node.FindNode("Sheet")!.Get<CanvasGroup>() is { Alpha: 1, BlocksInput: true });
        film.OnKeyframeExit(30);
        Host.Run(1.2);

        // In a scene that was found anew the voice may be in the middle of it.
        film.IsKeyframeActive = true;
        Scenes.ShowARScene(Scenes.currentARSceneGO, false);
        Host.Run(2);
        Scenes.ShowARScene(Scenes.currentARSceneGO, true);
        Host.Run(1);
        // Showing the scene again must clear the flag, or the film would pass for one whose moment
        // has already been entered.
        Assert.False(film.IsKeyframeActive);

        (bool Picture, bool Controls, bool Playing) What() =>
            (film.Node.Find<MeshRenderer>()!.Visible, film.Node.FindNode("Sheet")!.Active, film.GetVideoPlayer().IsPlaying);
    }

    [Fact]
    public void A_silent_loop_has_its_first_picture_before_anybody_looks_and_a_damaged_one_gives_up()
    {
        LookAtOrigin();
        // The camera stands 5 behind the origin and looks forward, so at -50 the loop is well
        // behind it: it gets its first picture but does not play.
        var loop = Show(new() { objectID = "loop", sceneRelZ = -50, videoPath = "videos/weigh-mistress", isAlphaPackedVideo = true, isLooping = true });
        Host.Run(1.5);
        var player = loop.Find<VideoPlayer>()!;
        Assert.NotNull(loop.Find<MeshRenderer>()!.Material!.MainTexture);
        Assert.False(player.IsPlaying);

        int failures = 0;
        player.Failed += (_, _) => failures++;
        string file = Path.Combine(Files.DataFolder, "damaged.mp4");
        File.WriteAllText(file, "no video");
        player.Url = file;
        Host.Run(1);
        // One report and no more within the second: a damaged file must not be tried again and
        // again.
        Assert.Equal(1, failures);
    }

    [Fact]
    public void A_picture_of_a_later_moment_waits_for_it_unless_nobody_speaks()
    {
        var late = new SceneObjectRecord { objectID = "late", imagePath = "pictures/landing", timelineStart = 12, timelineEnd = 30 };
        var picture = Show(late).Find<VistaPrefabBehaviour>()!;
        Host.Run(1.1);
        Assert.Equal(1, Opacity());

        Global.contentManager.currentScene!.audioFiles.SetAsset(Localisation.CurrentCode, "sounds/001-en");
        // The voice was added after the scene was shown, so the picture is activated again to take
        // notice; it then vanishes at once.
        picture.OnSceneActivated();
        Assert.Equal(0, Opacity());
        // Entered at 12.1, close to its start, the picture fades in over about a second and is
        // half there after 0.5 s. Left at 40, far past its end, or entered at 20, in the middle,
        // it changes at once, as after a jump in the voice.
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
    public void A_video_that_is_damaged_is_named()
    {
        Directory.CreateDirectory(Path.Combine(Files.DataFolder, "videos"));
        File.WriteAllText(Path.Combine(Files.DataFolder, "videos", "torn.mp4"), "no video");
        // With the data folder among the resource folders, "videos/torn" leads to the file just
        // written.
        Resources.Folders.Add(Files.DataFolder);

        Show(new() { objectID = "figure", videoPath = "videos/torn", isLooping = true });
        LookAtOrigin();
        Host.Run(1);
        Assert.Contains(Global.infoOverlay.Toasts, toast => toast.currentTerm!.Contains("“torn.mp4”", StringComparison.Ordinal));

        bool isSought = false;
        var player = new Node("Screen").Add(new VideoPlayer { Url = Path.Combine(Files.DataFolder, "videos", "torn.mp4") });
        // A seek in a film that cannot be opened must still call back, or whoever waits for it
        // would wait for ever.
        new SyncedVideoPlayerHandler(player, new()).Seek(3, () => isSought = true);
        Assert.True(Host.RunUntil(() => isSought));
    }

    /// <summary>
    /// Neither autoPlay nor isLooping is set, so the film rests on its first picture until a test
    /// starts it.
    /// </summary>
    private static VideoPrefabBehaviour ShowFilm() =>
        Show(new() { objectID = "film", videoPath = "videos/rope-film", allowFullscreenPlayback = true }).Get<VideoPrefabBehaviour>()!;

    private static Node Show(SceneObjectRecord item)
    {
        var scene = new SceneRecord { sceneID = "test", active = true };
        scene.objects.Add(item);
        Choose(scene);
        Scenes.ShowARScene(Place(), true);
        // The fade-in has only just begun here, so tests let time pass before they look at opacity
        // or playing.
        return Scenes.currentARSceneGO!.FindNode(item.objectID)!;
    }

    private static void LookAtOrigin()
    {
        // Goes back along the origin's own forward axis and shares its rotation, so the origin
        // stays in the middle of the view however it is turned.
        var eye = new Node("Camera") { Position = Origin.Position - Origin.Forward * 5, Rotation = Origin.Rotation };
        eye.Add(new Camera { IsMain = true });
        eye.Add(new ArCamera());
    }
}
