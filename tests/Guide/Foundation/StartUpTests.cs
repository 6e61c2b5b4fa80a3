/*
 * Starts the guide and follows it up to the main scene and the map, also with a stalled server, no
 * network or damaged files. Settings, files and the network state are put in place before the
 * scene is loaded, as the start depends on them; then Host.Run or Host.RunUntil moves time on. The
 * last test sets two scene loaders against each other.
 */
namespace Lumavo.Tests.Foundation;

public class StartUpTests : GuideTest
{
    private static CanvasGroup Splash => Scenes.Find<SplashscreenController>()!.canvasGroup!;

    [Fact]
    public void The_splash_fades_in_stays_and_gives_way_to_the_main_scene()
    {
        var edition = Load("self-guided");
        edition.Configuration.splashScreenDelay = 2;
        MainScene.Define(edition);
        Scenes.Load(0);
        Host.Run(0.1);
        Assert.InRange(Splash.Alpha, 0.01f, 0.99f);
        Host.Run(1.5);
        Assert.Equal(1, Splash.Alpha);
        Assert.False(Scenes.IsLoaded("Lumavo_Main"));

        // About 1.6 seconds have passed with a splash delay of 2, so the fade-out is still to come
        // and must begin within the next 2.
        Assert.True(Host.RunUntil(() => Splash.Alpha < 1, 2));
        Host.Run(0.25);
        Assert.InRange(Splash.Alpha, 0.01f, 0.99f);
        Assert.True(Host.RunUntil(() => Scenes.IsLoaded("Lumavo_Main"), 0.5));
        Assert.Equal(["Lumavo_Main"], Scenes.Loaded.Select(scene => scene.Name));
    }

    [Fact]
    public void A_long_name_has_room_on_a_phone()
    {
        TakeUp(DeviceProfile.Phone);
        var edition = Load("self-guided");
        edition.Configuration.appName = "The house by the dyke";
        MainScene.Define(edition);
        Scenes.Load(0);
        Host.Run(0.1);
        var name = Scenes.FindAll<Label>().Single(label => label.Text == edition.Configuration.appName);
        // The right edge of the caret behind the last letter must lie within the label's own
        // rectangle, or the name would run out of it.
        Assert.InRange(name.CaretAt(name.Text.Length).Right, name.Node.Rect.Local.X, name.Node.Rect.Local.Right);
    }

    [Theory]
    [InlineData(false, 10)]
    [InlineData(true, 1)]
    public void A_term_sheet_server_that_stalls_or_cannot_be_reached_holds_the_start_only_for_a_while(bool isOffline, double longest)
    {
        Engine.Network.IsOffline = isOffline;
        // Stalls for 600 real seconds unless the token is cancelled, far longer than the start may
        // take.
        Http.Handler = async (_, token) =>
        {
            await Clock.Delay(600, real: true, token);
            return new HttpAnswer(HttpOutcome.Success, 200, [], null, null);
        };
        var edition = Load("self-guided");
        edition.Configuration.termSheetUrl = "https://terms.example/sheet.csv";
        MainScene.Define(edition);
        Scenes.Load(0);
        // This allows 10 + 5 + 1 = 16 seconds for the stalled server and 1 + 5 + 1 = 7 without a
        // network.
        Assert.True(Host.RunUntil(() => Scenes.IsLoaded("Lumavo_Main"), longest + 5 + 1));
        // No sheet has come from the server, so the text shows that terms are there without it.
        Assert.Equal("OK", Global.Instance.GetTermTranslationOrTerm("Button.OK"));
    }

    /// <summary>A device that has been used before may show its map while the tour is still being read.</summary>
    [Theory]
    [InlineData("{\n\"stations\": [", false, "Can't parse JSON:", "(zozezizovudDatabase.json:2)")]
    [InlineData("{\n\"stations\": [", true, "Can't parse JSON:", "(zozezizovudDatabase.json:2)")]
    [InlineData(null, true, "The edition's database can't be read:", "(zozezizovudDatabase.json)")]
    public void Whoever_has_no_tour_because_its_file_is_damaged_or_missing_reads_so(string? file, bool isMapFirst, string error, string place)
    {
        var edition = Load("self-guided");
        string folder = Directory.CreateDirectory(Path.Combine(Files.DataFolder, "edition")).FullName;
        // The JSON breaks off in its second line, hence the ":2" in the expected place. With null
        // no file is written, and the place has no line number.
        if (file != null) File.WriteAllText(Path.Combine(folder, "zozezizovudDatabase.json"), file);
        Resources.Folders.Clear();
        Resources.Folders.AddRange([folder, Edition.Shared]);
        MainScene.Define(edition);
        Scenes.Load("Lumavo_Main");
        // With the map first, waiting ends as soon as Global exists, so the map state is set while
        // the database is still unread. Otherwise isLoaded is awaited, which comes true even for a
        // damaged file.
        Assert.True(Host.RunUntil(() => Global.isInstantiated && (isMapFirst || Global.Instance.databaseManager.isLoaded), 1));
        Assert.Equal(!isMapFirst, Global.Instance.databaseManager.isLoaded);
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        Host.Run(0.5);

        Assert.StartsWith(error, TakeErrors());
        var texts = Global.Instance.genericPopup.Node.FindAll<TextGraphic>().Select(label => label.Text);
        Assert.Contains(texts, text => text.Contains("damaged", StringComparison.Ordinal) && text.Contains(place, StringComparison.Ordinal));
        Assert.Empty(Global.Instance.infoOverlay.Toasts);
        Assert.Contains(Scenes.FindAll<TextGraphic>(), label => label.Text == "No places yet");
    }

    [Fact]
    public void An_author_whose_stored_tour_is_damaged_reads_where_it_was_put()
    {
        File.WriteAllText(DatabaseManager.persistentFilePath, "{\"stations\": [");
        Enter("self-guided");
        Assert.StartsWith("Can't parse JSON:", TakeErrors());
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        Host.Run(0.5);
        // The visitor isn't told; the popup is expected only once a Creator comes to the map.
        Assert.False(Global.Instance.genericPopup.currentlyActive);

        UserManager.CurrentPersona = new Creator();
        AppStatus.Instance.appUIState = AppStatus.AppUIState.map;
        Host.Run(0.5);
        // Single demands exactly one file set aside, and the popup has to name it.
        string aside = Path.GetFileName(Directory.GetFiles(Files.DataFolder, "*.unreadable-*").Single());
        Assert.Contains(Global.Instance.genericPopup.Node.FindAll<TextGraphic>(), label => label.Text.Contains(aside, StringComparison.Ordinal));
    }

    [Fact]
    public void A_scene_asked_for_while_another_loads_is_left_alone_with_its_cover_down()
    {
        Enter("self-guided");
        Scenes.Define("First", scene => scene.Root("First"));
        Scenes.Define("Second", scene => scene.Root("Second"));
        var (first, firstCover) = Loader("First");
        var (second, secondCover) = Loader("Second");
        first.LoadSceneAsync();
        second.LoadSceneAsync();
        Assert.True(firstCover.Active);
        Assert.False(secondCover.Active);

        Assert.True(Host.RunUntil(() => Scenes.IsLoaded("First") && !firstCover.Active, 2));
        Assert.False(Scenes.IsLoaded("Second"));
        // The second request was dropped and not queued, so it has to be made again once the first
        // scene is there.
        second.LoadSceneAsync();
        Assert.True(Host.RunUntil(() => Scenes.Active.Name == "Second", 2));
    }

    /// <summary>
    /// The cover starts inactive, so an active one shows that its loader has taken the request.
    /// </summary>
    private static (SceneLoader Loader, Node Cover) Loader(string scene)
    {
        var cover = new Node("Cover") { Active = false };
        cover.Add(new Canvas());
        cover.Add(new CanvasGroup());
        return (new Node("Loader").Add(new SceneLoader { sceneName = scene, viewBlocker = cover, loadAdditive = true }), cover);
    }
}
