/*
 * Drives the fullscreen viewer of the loaded main scene with films, pictures and broken files.
 * Play starts a film and returns once a frame is on show; tests then advance the host and read the
 * result from the viewer's nodes through the small properties below. The ends counter and the idle
 * screen event record what the viewer reports. Guest tests change the current persona before they
 * show the view.
 */
namespace Lumavo.Tests.Content;

public class FullscreenMediaTests : GuideTest
{
    private readonly FullscreenMediaController viewer;
    private int ends;

    public FullscreenMediaTests()
    {
        MainScene.Define(Edition.Load("demo"));
        // A film that any machine decodes in time.
        Resources.Folders.Add(Path.Combine(Edition.Shared, "../../tests/Guide/Content/Files"));
        Scenes.Load("Lumavo_Main");
        // Lets the scene run before the viewer is taken from Global and its event is subscribed.
        Host.Run(1);
        viewer = Global.Instance.fullscreenMediaViewController;
        viewer.OnPlaybackEnded += () => ends++;
    }

    /// <summary>
    /// Opacity of the controls: 1 is fully visible, 0 faded out.
    /// </summary>
    private float Controls => viewer.Node.FindNode("Controls")!.Get<CanvasGroup>()!.Alpha;

    private bool HasPlayback => viewer.Node.FindNode("Playback")!.Get<CanvasGroup>()!.Interactable;

    /// <summary>The button shows what a tap will do.</summary>
    private bool ShowsPause => viewer.Node.FindNode("PlayPause")!.Children[1].Active;

    private float Ratio => Picture.Node.Get<AspectFitter>()!.Ratio;

    private RawImage Picture => viewer.Node.FindNode("Picture")!.Get<RawImage>()!;

    /// <summary>Whoever listens to the screen finds only what is there.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void Controls_fade_while_a_video_plays_and_stay_while_it_rests(bool isRead, float whilePlaying)
    {
        ScreenReader.IsActive = isRead;
        Play("small-film");
        // The controls are still there after 3 seconds and gone after 7, unless a screen reader is
        // active, which needs them to stay.
        Host.Run(3);
        Assert.Equal(1, Controls);
        Host.Run(4);
        Assert.Equal((true, whilePlaying), (viewer.IsPlaying, Controls));
        viewer.PlayPauseButton();
        // Longer than the viewer needed to fade them while playing, yet a paused film keeps its
        // controls.
        Host.Run(6);
        Assert.Equal(1, Controls);
        Assert.False(ShowsPause);
        viewer.PlayPauseButton();
        Assert.True(viewer.IsPlaying && ShowsPause);
    }

    [Fact]
    public void At_each_end_a_video_gives_way_to_its_thumbnail()
    {
        Play("small-film");
        // The second round proves that a replay ends in the same way as the first playback.
        for (int end = 1; end <= 2; end++)
        {
            // Kept for comparison: at the end another texture must replace it, and playing again
            // must bring back this very one.
            var film = Picture.Texture;
            Assert.True(Host.RunUntil(() => ends == end, 15));
            Assert.Equal(1, Controls);
            Host.Run(1);
            Assert.False(viewer.IsPlaying);
            Assert.True(Picture.Texture.Exists());
            Assert.NotSame(film, Picture.Texture);
            viewer.PlayPauseButton();
            Assert.True(Host.RunUntil(() => viewer.IsPlaying && Picture.Texture == film));
        }
    }

    [Fact]
    public void After_its_end_a_video_goes_where_the_slider_is_let_go()
    {
        Play("small-film");
        // Gives the film time to end, since the slider is to be moved only after that.
        Host.Run(12);
        var slider = viewer.Node.FindNode("Progress")!.Get<Slider>()!;
        viewer.IsDraggingSlider(true);
        // Set between the start and end of the drag, as a finger would do; letting go is what
        // applies the position.
        slider.SetQuietly(4);
        viewer.IsDraggingSlider(false);
        // Looks at each of 90 frames, 1.5 seconds in all, so even a brief jump back to the end
        // would be noticed.
        for (int frame = 0; frame < 90; frame++)
        {
            Host.Step(1 / 60.0);
            Assert.Equal(4, slider.Value, 0.3f);
        }
        Assert.False(viewer.IsPlaying || ShowsPause);
    }

    [Fact]
    public void A_picture_that_comes_late_leaves_the_newer_film_alone()
    {
        // Not awaited, so the picture is still loading when the film is requested. Its late result
        // must not take away the film's playback controls.
        _ = viewer.SetMedia(new SceneObjectRecord { imagePath = "pictures/keeper" });
        Play("small-film");
        Host.Run(1);
        Assert.True(HasPlayback && viewer.IsPlaying);
    }

    [Fact]
    public void A_damaged_film_that_guests_are_told_to_open_leads_back_to_their_resting_screen()
    {
        UserManager.CurrentPersona = new Guest();
        File.WriteAllText(Path.Combine(Files.DataFolder, "damaged.mp4"), "no video");
        // Makes the name "damaged" resolve to the text file written above, so the failure comes
        // from decoding and not from a missing file.
        Resources.Folders.Add(Files.DataFolder);
        var idle = new List<bool>();
        viewer.OnIdleScreenWanted += idle.Add;
        _ = viewer.SetMedia(new SceneObjectRecord { videoPath = "damaged" });
        viewer.ShowView(true);
        Host.Run(3);
        Assert.False(viewer.isVisible);
        // False comes when the view opens and true when it closes, so guests are not left in front
        // of an empty viewer.
        Assert.Equal([false, true], idle);
    }

    [Fact]
    public void Half_of_a_packed_video_is_its_picture()
    {
        Play("videos/weigh-mistress", isAlphaPacked: true);
        Assert.NotNull(Picture.Material);
        // Colour and alpha share the texture's width, so the shown ratio uses half of it: 1600 by
        // 800 gives 1, not 2.
        Assert.Equal((float)Picture.Texture!.Width / 2 / Picture.Texture.Height, Ratio, 0.01f);
    }

    [Fact]
    public void A_packed_video_of_the_scene_looks_the_same_before_it_plays()
    {
        var player = new Node("Scene").Add(new VideoPlayer { Url = Resources.FindFile("videos/weigh-mistress") });
        var video = new SyncedVideoPlayerHandler(player, new() { videoPath = "videos/weigh-mistress", isAlphaPackedVideo = true });
        viewer.ShowView(true);
        viewer.SetMedia(video);
        Assert.True(Host.RunUntil(() => Picture.Texture.Exists()));
        var (still, ratio) = (Picture.Texture, Ratio);
        // The still already carries its own transparency, so it is shown without the material that
        // unpacks a film. Its average alpha is checked next.
        Assert.Null(Picture.Material);
        Assert.InRange(ShareSeen(still!), 0.05, 0.8);

        viewer.PlayPauseButton();
        // Once playing, the viewer shows the player's own texture and needs the material; the
        // ratio must stay as it was, or the picture would jump.
        Assert.True(Host.RunUntil(() => Picture.Texture == player.Texture));
        Assert.NotNull(Picture.Material);
        Assert.Equal(ratio, Ratio, 0.01f);

        static double ShareSeen(Texture picture) => picture.Bytes.Where((_, at) => at % 4 == 3).Average(alpha => alpha / 255.0);
    }

    [Fact]
    public void A_still_picture_has_no_playback_unless_it_is_asked_for()
    {
        viewer.ShowView(true);
        viewer.SetMedia(new Texture(4, 2));
        Assert.False(HasPlayback);
        // Media is set again after the override, and the playback controls then show even for a
        // still picture. Its 4 by 2 pixels give the ratio 2.
        viewer.EnableUIActiveOverride(true);
        viewer.SetMedia(new Texture(4, 2));
        Assert.True(HasPlayback);
        Assert.Equal(2, Ratio);
    }

    [Fact]
    public void A_video_that_is_missing_closes_the_view()
    {
        viewer.ShowView(true);
        Host.Run(1);
        // No file has this name, so the view has to close without any film having started.
        _ = viewer.SetMedia(new SceneObjectRecord { videoPath = "videos/none" });
        Host.Run(1);
        Assert.False(viewer.isVisible);
    }

    [Fact]
    public void A_video_that_is_damaged_closes_the_view_with_a_word()
    {
        string file = Path.Combine(Files.DataFolder, "damaged.mp4");
        File.WriteAllText(file, "no video");
        viewer.PlayVideoClip(file);
        // The message comes first and the view may close a little later, hence the extra run
        // before the last check.
        Assert.True(Host.RunUntil(() => Global.Instance.infoOverlay.Toasts.Any(toast => toast.currentTerm == "Toast.MediaMissing")));
        Host.Run(2);
        Assert.False(viewer.isVisible);
    }

    [Fact]
    public void The_view_closes_with_the_scene()
    {
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Play("small-film");
        // Leaving the visible scene is the only thing that happens here; it must both hide the
        // view and stop the film.
        AppStatus.Instance.arState = AppStatus.ARState.calibrated;
        Host.Run(1);
        Assert.False(viewer.isVisible);
        Assert.False(viewer.IsPlaying);
    }

    [Fact]
    public void Guests_see_but_do_not_steer()
    {
        UserManager.CurrentPersona = new Guest();
        var idle = new List<bool>();
        viewer.OnIdleScreenWanted += idle.Add;
        viewer.ShowView(true);
        Host.Run(1);
        // Even an explicit request leaves the controls invisible for a guest.
        viewer.ShowControls(true);
        Assert.Equal(0, Controls);
        viewer.ShowView(false);
        Assert.Equal([false, true], idle);
    }

    /// <summary>
    /// Starts loading without awaiting it, shows the view and runs the host until the film plays
    /// and has a texture. A film that never starts fails here and not in the calling test.
    /// </summary>
    private void Play(string path, bool isAlphaPacked = false)
    {
        _ = viewer.SetMedia(new SceneObjectRecord { videoPath = path, isAlphaPackedVideo = isAlphaPacked });
        viewer.ShowView(true);
        Assert.True(Host.RunUntil(() => viewer.IsPlaying && Picture.Texture != null));
    }
}

public class MediaTimeTests
{
    /// <summary>
    /// Minutes are not carried over into hours: 3903 seconds are 65 times 60 plus 3, shown as
    /// 65:03. Both parts are padded to two digits.
    /// </summary>
    [Theory]
    [InlineData(65, 187, "01:05 / 03:07")]
    [InlineData(3903, 3903, "65:03 / 65:03")]
    public void Times_are_minutes_and_seconds(double time, double length, string text) =>
        Assert.Equal(text, FullscreenMediaController.FormatTime(time, length));
}
