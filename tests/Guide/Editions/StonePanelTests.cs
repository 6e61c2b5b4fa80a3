/*
 * Builds the panels round a memorial stone from made-up data and plays a visitor who looks, taps
 * and walks away. The constructor prepares the edition, the eye and a person with a portrait,
 * three spoken stories and an album of two pictures. A test may change that data, and must do so
 * before `Show`, which builds and fills the panels. After that the eye's pose and the taps drive
 * everything, and the waits give the movements time to end.
 */
using System.Numerics;

namespace Lumavo.Tests.Editions;

/// <summary>Panels round a stone: what a look, a tap and a few steps away do to them.</summary>
public sealed class StonePanelTests : HostTest
{
    private readonly Node root, eye;
    private readonly DataConfig stone;
    /// <summary>
    /// Null until `Show` has run, so `Gaze` must not be called earlier.
    /// </summary>
    private StonePanels panels = null!;

    public StonePanelTests()
    {
        LeaveTestRunner();
        var edition = Edition.Load("memoriva");
        edition.OpenTexts();
        Theme.Use(edition.Configuration.theme!);
        root = new Node("Memorial");
        eye = root.Child("Eye");
        // At eye height, 1.6 metres before the stone and near enough for the house to show.
        eye.LocalPosition = new(0, 1.4f, -1.6f);
        eye.Add(new Camera { IsMain = true });
        stone = root.Add(new DataConfig());
        Host.Run(0.1);
        stone.basicInfo.stonename = "Hanna Feldt";
        stone.basicInfo.portraitTexture = new(30, 40);
        // 16000 samples at 8000 a second make two seconds, which matters where a test waits for a
        // story to end.
        var voice = AudioClip.FromSamples("voice", new float[16000], 1, 8000);
        stone.arraySwipeStory = [.. Enumerable.Range(0, 3).Select(_ => new DataConfig.SwipeStory { swipestoryImage = new(40, 30), swipestoryAudio = voice })];
        stone.arrayBildGallery = [new() { bildGalleryImage = new(40, 30) }, new() { bildGalleryImage = new(30, 40) }];
    }

    private void Show()
    {
        panels = StonePanels.Build(root);
        panels.Node.Active = true;
        Await(panels.Fill());
        Host.Run(0.5);
    }

    /// <summary>
    /// Looks among inactive nodes too, because a panel without content is switched off and a test
    /// asks for just such a one.
    /// </summary>
    private GazeBehaviour Gaze(GazeBehaviour.PanelType type) => panels.Node.FindAll<GazeBehaviour>(includeInactive: true).First(gaze => gaze.my_Paneltype == type);

    /// <summary>
    /// Two seconds let the panel finish coming nearer before its place or its words are used.
    /// </summary>
    private void LookAt(Node thing)
    {
        eye.LookAt(thing.Position);
        Host.Run(2);
    }

    /// <summary>
    /// Press and release each get frames of their own, so the input is seen as two events. The
    /// point is worked out at the press, so the node should be in view and at rest.
    /// </summary>
    private static void Tap(Node node)
    {
        InputFeed.Press(0, Pointer.ScreenPoint(node));
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.05);
    }

    /// <summary>
    /// Portrait, stories and album fill three panels. Without stories and album, but with a spoken
    /// story, it is two; a null list and an empty one count alike.
    /// </summary>
    [Fact]
    public void Only_what_is_known_has_a_panel()
    {
        Show();
        Assert.Equal(3, Filled());
        Assert.False(Gaze(GazeBehaviour.PanelType.Others).Node.ActiveInTree);
        Assert.Null(panels.Node.FindNode("Near", includeInactive: false));

        panels.Node.DestroyNow();
        (stone.arraySwipeStory, stone.arrayBildGallery) = (null, []);
        stone.AS.audiostoryAudio = AudioClip.FromSamples("voice", new float[80], 1, 8000);
        Show();
        Assert.Equal(2, Filled());
        panels.Choose(panels.Node.Find<StonePanel>()!); // a person of whom there is no picture but the portrait
        Assert.False(panels.Node.Find<StonePanel>()!.IsOpen);

        int Filled() => panels.Node.FindAll<StonePanel>(includeInactive: false).Count(panel => panel.IsFilled);
    }

    /// <summary>A person of whom no picture is left still has a name.</summary>
    [Theory]
    [InlineData("Hanna Feldt", null, "HANNA FELDT")]
    [InlineData("Hanna Feldt", "Her school", "HANNA FELDT, A picture of a life")]
    [InlineData(" ", null, "")]
    public void Without_pictures_the_name_stands_on_brass(string name, string? caption, string words)
    {
        (stone.basicInfo.stonename, stone.basicInfo.portraitTexture, stone.arraySwipeStory, stone.arrayBildGallery) = (name, null, null, null);
        // The entry has a text but no picture, and it is enough for a second heading to appear.
        if (caption is not null) stone.arrayBasaleInfo = [new() { basaletext = caption }];
        Show();
        // Both sides are sorted, since the order of texts in the tree is not what is tested. A
        // blank name must leave no words at all.
        var said = panels.Node.FindAll<TextGraphic>(includeInactive: false).Select(text => text.Text).Where(text => text.Length > 0).Order(StringComparer.Ordinal);
        Assert.Equal(words.Split(", ", StringSplitOptions.RemoveEmptyEntries).Order(StringComparer.Ordinal), said);
    }

    /// <summary>
    /// Looking steeply up gives the resting state first: depth 0, scale 1, no picture. A look
    /// brings the panel 0.015 nearer, makes it a tenth larger and shows the picture; looking away
    /// undoes all three.
    /// </summary>
    [Fact]
    public void A_panel_comes_nearer_and_shows_a_picture_while_one_looks_at_it()
    {
        Show();
        var gaze = Gaze(GazeBehaviour.PanelType.Gallery);
        eye.LocalAngles = new(-80, 0, 0);
        Host.Run(1);
        Assert.Equal((0, 1, false), (gaze.Node.LocalPosition.Z, gaze.Node.LocalScale.X, gaze.GazeImage!.Active));
        LookAt(gaze.Node);
        Assert.Equal((-0.015, 1.1, true), (Math.Round(gaze.Node.LocalPosition.Z, 4), Math.Round(gaze.Node.LocalScale.X, 4), gaze.GazeImage.Active));
        Assert.Equal(3001, gaze.Node.Children[0].Get<MeshRenderer>()!.Material!.Queue);
        // Movement must really stop, not creep on towards its goal.
        Assert.False(gaze.Moving);
        eye.LocalAngles = new(-80, 0, 0);
        Host.Run(2);
        Assert.Equal((0, 1, false), (Math.Round(gaze.Node.LocalPosition.Z, 4), Math.Round(gaze.Node.LocalScale.X, 4), gaze.GazeImage.Active));
    }

    /// <summary>
    /// The small picture flies to where the first item of the carousel shows its own, and is hidden
    /// once the panel is open. Opening the album must then close the stories and silence them, and
    /// closing the album leaves it enlarged, because the eye still rests on it.
    /// </summary>
    [Fact]
    public void A_tap_opens_one_panel_in_place_of_another_and_its_picture_grows_into_it()
    {
        Show();
        var story = Gaze(GazeBehaviour.PanelType.Swipe);
        LookAt(story.Node);
        Tap(story.Node.FindNode("Words")!);
        Host.Run(0.5);
        var picture = story.GazeImage!;
        var first = panels.Node.FindAll<MediaCarouselPanel>().First(panel => panel.my_Paneltype == MediaCarouselPanel.PanelType.Swipe).items[0];
        Assert.True(Vector3.Distance(picture.Position, first.mScaleTarget!.Position) < 0.01f);
        // The two pictures hang under differently scaled parents, so width times world scale is
        // compared, not the bare width.
        Assert.Equal(first.imgIcon!.Node.Rect.Width * first.imgIcon.Node.WorldScale.X, picture.Rect.Width * picture.WorldScale.X, 0.01f);
        Assert.True(first.AudioStory!.IsPlaying);
        Host.Run(2);
        Assert.False(picture.Active);

        var album = Gaze(GazeBehaviour.PanelType.Gallery);
        LookAt(album.Node);
        // The voice lasts two seconds and may have ended by now, which a time of 0 shows. What
        // must not happen is that a mere look at another panel stops it midway.
        Assert.True(first.AudioStory.IsPlaying || first.AudioStory.Time == 0);
        Tap(album.Node.FindNode("Words")!);
        Host.Run(2);
        Assert.Equal([album.Node.Parent], panels.Node.FindAll<StonePanel>().Where(panel => panel.IsOpen).Select(panel => panel.Node));
        Assert.DoesNotContain(panels.Node.FindAll<AudioSource>(includeInactive: true), source => source.IsPlaying);
        Tap(album.Node.Parent!.FindNode("Close")!);
        Host.Run(2);
        Assert.DoesNotContain(panels.Node.FindAll<StonePanel>(), panel => panel.IsOpen);
        Assert.Equal((1.1, true), (Math.Round(album.Node.LocalScale.X, 3), album.Gazing));
    }

    /// <summary>
    /// The 2 is the number of pictures in the album. The beginning alone is compared, so further
    /// words may follow.
    /// </summary>
    [Fact]
    public void The_screen_reader_finds_them_though_they_are_half_a_metre_wide()
    {
        Show();
        ScreenReader.IsEnabled = ScreenReader.IsActive = true;
        eye.LookAt(Gaze(GazeBehaviour.PanelType.Gallery).Node.Position);
        Host.Run(0.5);
        Assert.Contains(ScreenReader.Elements, element => element.Spoken.StartsWith("From the album, 2 pictures", StringComparison.Ordinal));
    }

    /// <summary>
    /// The panels are switched off with a story open and speaking. When they return, nothing may be
    /// open, audible or enlarged, and the next tap must start one voice, not a second beside a
    /// forgotten one.
    /// </summary>
    [Fact]
    public void Panels_that_were_put_away_come_back_closed_and_silent()
    {
        Show();
        var story = Gaze(GazeBehaviour.PanelType.Swipe);
        LookAt(story.Node);
        Tap(story.Node.FindNode("Words")!);
        Host.Run(1);
        // Without looking away the gaze would enlarge the panel again, and the scale of 1 could
        // not be checked.
        eye.LocalAngles = new(-80, 0, 0);
        panels.Node.Active = false;
        Host.Run(1);
        panels.Node.Active = true;
        Host.Run(2);
        Assert.Empty(panels.Node.FindAll<CanvasAppear>(includeInactive: false));
        Assert.DoesNotContain(panels.Node.FindAll<AudioSource>(includeInactive: true), source => source.IsPlaying);
        Assert.Equal(1, story.Node.LocalScale.X, 0.001f);
        LookAt(story.Node);
        Tap(story.Node.FindNode("Words")!);
        Host.Run(2);
        Assert.Single(panels.Node.FindAll<AudioSource>(), source => source.IsPlaying);
    }

    /// <summary>
    /// The house waits at its start for the first 2.5 seconds, then has arrived, to about a
    /// centimetre, after ten more. At six metres it fades from 0.8 to nothing and another label
    /// takes the place of its caption; coming back restores the 0.8.
    /// </summary>
    [Fact]
    public void The_old_house_glides_beside_the_stone_and_fades_for_those_who_go_away()
    {
        stone.myfassadeImage.fassadeImage = new(40, 30);
        Show();
        var house = panels.Node.Find<MoveHausFassade>()!;
        var material = house.Node.Get<MeshRenderer>()!.Material!;
        var start = house.Node.LocalPosition;
        Host.Run(2);
        Assert.Equal(start, house.Node.LocalPosition);
        Host.Run(10);
        Assert.True(Vector3.Distance(house.ToPos, house.Node.LocalPosition) <= 0.011f);
        Assert.Equal(0.8f, material.MainColour.A, 0.001f);
        Assert.Equal("The house as Hanna Feldt knew it", Words());

        eye.LocalPosition = new(0, 1.4f, -6);
        Host.Run(1.5);
        Assert.Equal(0, material.MainColour.A);
        Assert.NotEqual("The house as Hanna Feldt knew it", Words());
        var words = panels.Node.Find<lookatscript>()!.Node;
        // The text's forward axis points away from the eye, so that it is read from the front;
        // 0.999 allows about 2.6 degrees.
        Assert.True(Vector3.Dot(words.Forward, Vector3.Normalize(words.Position - eye.Position)) > 0.999f);

        eye.LocalPosition = new(0, 1.4f, -1.6f);
        Host.Run(1.5);
        Assert.Equal(0.8f, material.MainColour.A, 0.001f);

        string Words() => panels.Node.Find<lookatscript>()!.Node.Find<Label>(includeInactive: false)!.Text;
    }

    /// <summary>
    /// Counts what a usual frame leaves to the garbage collector, first at rest and then with a
    /// panel open. The 15 seconds let the house finish its glide, so that standing still is what is
    /// measured.
    /// </summary>
    [Fact]
    public void Standing_round_the_stone_they_leave_nothing_to_clean_up()
    {
        stone.myfassadeImage.fassadeImage = new(40, 30);
        Show();
        eye.LookAt(Gaze(GazeBehaviour.PanelType.Swipe).Node.Position);
        Host.Run(15);
        Assert.Equal(0, FrameGarbage.Usual());
        panels.Choose(panels.Node.FindAll<StonePanel>()[2]);
        Host.Run(3);
        Assert.Equal(0, FrameGarbage.Usual());
    }

    /// <summary>
    /// A share of 0.05 is meant for a sixtieth of a second and is converted to the length of the
    /// frame. At 20 frames a second a step stands for three sixtieths and leaves 0.95³, about
    /// 0.857. At either rate 0.95⁶⁰, about 0.046, is left after one second.
    /// </summary>
    [Theory]
    [InlineData(20)]
    [InlineData(144)]
    public void Shares_of_the_way_take_the_same_time_at_any_rate(int rate)
    {
        float left = 1;
        for (int i = 0; i < rate; i++)
        {
            // The step comes first, because the share depends on the length of the current frame.
            Host.Step(1.0 / rate);
            left *= 1 - Sixtieths.Share(0.05f);
        }
        Assert.Equal(MathF.Pow(0.95f, 60), left, 0.001f);
    }
}
