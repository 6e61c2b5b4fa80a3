/*
 * Checks that the parts of a started guide are connected: managers, settings, buttons, texts and
 * popups. Enter or Begin brings up an edition, Host.Run gives it time, and a test then changes
 * something and reads what has followed elsewhere. Found asks Global.Instance anew at each use, so
 * it also follows a main scene that is loaded again.
 */
namespace Lumavo.Tests.Foundation;

public class WiringTests : GuideTest
{
    private static Global Found => Global.Instance;

    [Fact]
    public void Without_an_onboarding_the_map_comes_up_with_the_editions_tour()
    {
        Enter("self-guided");
        Host.Run(0.5);
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance!.appUIState);
        Assert.Equal(["001", "002", "003", "004"], Found.databaseManager.stations.Select(station => station.stationID));
        Assert.Equal(120, Clock.TargetRate);
        // The settings in use are an object of their own, so setting a property there leaves the
        // project's object as it was.
        Assert.NotSame(Found.projectManager.settings, Found.settings);
    }

    [Fact]
    public void A_main_scene_that_starts_again_is_as_good_as_the_first()
    {
        Enter("self-guided");
        // Both are kept for comparison, as the static instances must point to new objects after
        // the reload.
        var (first, status) = (Found, AppStatus.Instance);
        Scenes.Load(SceneLoadingHelpers.sceneNameMain);
        Host.Run(2);
        Assert.NotSame(first, Found);
        Assert.NotSame(status, AppStatus.Instance);
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance!.appUIState);
        Assert.NotNull(Network.MultipeerManager.Instance);
        Assert.NotNull(InternetChecker.Instance);
        Assert.Equal(4, Found.databaseManager.stations.Count);
    }

    [Fact]
    public void The_buttons_over_the_camera_depend_on_who_holds_the_device()
    {
        Enter("self-guided");
        Found.arBackToMapButton = new Node("Back");
        Found.guestModeSettingsButton = new Node("Settings");
        Found.arCalibrationManager.IsAREnabled = true;
        // Back shows with AR on before the Guest takes over; for the Guest with AR off it is
        // Settings instead.
        Assert.Equal((true, false), (Found.arBackToMapButton.Active, Found.guestModeSettingsButton.Active));
        UserManager.CurrentPersona = new Guest();
        Found.arCalibrationManager.IsAREnabled = false;
        Assert.Equal((false, true), (Found.arBackToMapButton.Active, Found.guestModeSettingsButton.Active));
    }

    [Fact]
    public void Memory_warnings_count_after_the_first_minute_and_once_a_minute()
    {
        Enter("self-guided");
        int collections = GC.CollectionCount(2);
        // Sends a warning and returns how many full collections have run since the count was last
        // taken. Each call moves the count on, so the next one starts from there.
        int Freed()
        {
            App.TellLowMemory();
            GC.WaitForPendingFinalizers();
            int before = collections;
            collections = GC.CollectionCount(2);
            return collections - before;
        }
        Host.Run(30);
        // Full collections that the runtime made during the wait mustn't be put down to the
        // warning, so the count is taken anew.
        collections = GC.CollectionCount(2);
        Assert.Equal(0, Freed());
        // 30 + 31 seconds is past the first minute, so this warning counts; the one 30 seconds
        // later falls within a minute of it.
        Host.Run(31);
        Assert.NotEqual(0, Freed());
        Host.Run(30);
        collections = GC.CollectionCount(2);
        Assert.Equal(0, Freed());
    }

    [Fact]
    public void Every_set_of_the_host_flag_is_announced()
    {
        Enter("self-guided");
        int changes = 0;
        Found.onHostChanged += () => changes++;
        Found.IsHost = false;
        Found.IsHost = true;
        Assert.Equal((2, true), (changes, Found.IsHost));
    }

    [Theory]
    [InlineData("Button.OK", "حسنًا", "حسنًا")]
    [InlineData("No.Such.Term", "No.Such.Term", "")]
    public void Terms_follow_the_language(string term, string orTerm, string orEmpty)
    {
        Enter("self-guided");
        Localisation.CurrentLanguage = "ar";
        // An unknown term comes back as itself from the one method and as nothing from the other.
        Assert.Equal((orTerm, orEmpty), (Found.GetTermTranslationOrTerm(term), Found.GetTermTranslationOrEmpty(term)));
        Assert.Equal("ar", Global.GetCultureForCurrentLanguage().TwoLetterISOLanguageName);
        // The culture writes a decimal point even when the language is Arabic.
        Assert.Equal("5.5", 5.5.ToString(Global.GetCultureForCurrentLanguage()));
    }

    [Fact]
    public void The_program_knows_when_and_from_what_it_was_built()
    {
        var build = Global.BuildInfo.Read();
        Assert.Matches(@"^\d{4}-\d\d-\d\d$", build.buildDate);
        Assert.InRange(build.buildHash.Length, 1, 7);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_a_map_the_loading_screen_covers_the_wait_for_the_tour(bool isOffline)
    {
        Engine.Network.IsOffline = isOffline;
        Begin("without-map");
        Host.Run(0.5);
        // Both rows expect the same: the screen is up after 0.5 seconds and gone by 8.5, with or
        // without a network.
        Assert.True(Found.loadingScreen.isVisible);
        Host.Run(8);
        Assert.False(Found.loadingScreen.isVisible);
        Assert.Equal(4, Found.databaseManager.stations.Count);
    }

    [Fact]
    public void Two_editions_ask_once_where_the_visitor_is()
    {
        Enter("brisko");
        Host.Run(0.5);
        var popup = Found.genericPopup;
        Assert.True(popup.currentlyActive);
        Touch("At home");
        Host.Run(1);
        // The answer has to reach the settings, the current station and the markers on the map.
        Assert.True(Found.settings.showOnlyHomeModeStations);
        Assert.Equal(CalibrationMode.FreePlacement, Found.contentManager.currentStation!.calibrationMode);
        Assert.All(Found.mapController.stationMarkers, marker => Assert.Equal(CalibrationMode.FreePlacement, marker.station.calibrationMode));
        popup.ResetPrompt();

        // Leaving the map and coming back would bring the question up again if the answer weren't
        // kept.
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        AppStatus.Instance.appUIState = AppStatus.AppUIState.map;
        Host.Run(0.5);
        Assert.False(popup.currentlyActive);
    }
}
