/*
 * Checks what lies between choosing a station and seeing its camera view or story: refusals,
 * explanations, turning back and leaving. Most tests call Begin with a station, change one
 * condition, call ShowPreviewedStation with a callback and let the host run before they look at
 * Global's flags and views. An answer kept as a nullable bool tells a refusal, false, from
 * silence, null. Device profile, font size and orientation are set before Begin where the first
 * layout has to take them into account. Other tests look at the story card itself, its place on
 * the screen, its voice and the step to the next station.
 */
namespace Lumavo.Tests.Station;

public sealed class GateTests : StationTest
{
    /// <summary>Each refusal in the order of the checks: whatever comes later in the list no longer matters.</summary>
    [Theory]
    [InlineData("", "", 10, true)]
    [InlineData("", "", 199.9, true)]
    [InlineData("", "Toast.TooFarFromStation", 200.1, false)]
    [InlineData("location", "Toast.LocationServicesNotEnabled", 5000, false)]
    [InlineData("stations location", "Toast.NoStationsAvailable", 5000, false)]
    [InlineData("internet", "", 10, true)]
    [InlineData("internet content", "Toast.NeedInternetConnection", 5000, false)]
    [InlineData("internet objects", "", 10, true)]
    public void The_gate_says_why_it_stays_shut(string missing, string toast, double metres, bool opens)
    {
        // The words in missing each spoil one condition once the station is set up. Rows that
        // break several rules show which is told first: without stations and location at 5000
        // metres, the stations are named. Distance alone shuts the gate between 199.9 and 200.1
        // metres.
        Begin("101", metres);
        if (missing.Contains("location")) Messages.Get<LocationPermissionDeniedMsg>().Send();
        if (missing.Contains("stations")) Global.databaseManager.stations.Clear();

        if (missing.Contains("internet")) AppStatus.Instance!.internetAvailable = false;
        // Being offline does not shut the gate by itself. This replaces the scenes by one whose
        // image still has to come from a server, which does.
        if (missing.Contains("content")) Station("101").scenes = [new() { sceneID = "901", active = true, objects = { new() { imagePath = "on/a/server" } } }];
        // Scenes without objects have nothing to load, so the gate opens offline too.
        if (missing.Contains("objects")) foreach (var scene in Station("101").scenes) scene.objects.Clear();

        bool? answer = null;
        Global.previewPanelController.ShowPreviewedStation(isOpen => answer = isOpen);
        Host.Run(1);

        Assert.Equal(toast, Toasts.LastOrDefault(""));
        // A refusal has to be answered, since null would fail here as well. An open gate is known
        // by the camera flag.
        if (!opens) Assert.Equal(false, answer);
        else Assert.True(Global.currentLocationManager.isCameraUIStarted);
    }

    /// <summary>The device takes its time to find itself, and the visitor presses once more.</summary>
    [Fact]
    public void Impatient_presses_open_the_camera_once()
    {
        Begin();
        // Camera permission and the camera's introduction are settled beforehand, so the question
        // about location is what holds the presses up.
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Permissions.Set(DevicePermission.Location, PermissionState.NotAsked);
        int changes = 0;
        Global.contentManager.OnCurrentStationChanged += () => changes++;
        var answers = new List<bool>();
        // No frame runs between the three presses, so all of them wait for the same permission.
        for (int press = 0; press < 3; press++) Global.previewPanelController.ShowPreviewedStation(answers.Add);
        Touch("Allow");
        Host.Run(3);
        // The two earlier presses are answered with false and the last one opens the camera, so no
        // caller is left waiting.
        Assert.Equal([false, false, true], answers);
        // Pressing again for the chosen station must not count as a change of station.
        Assert.Equal((0, true), (changes, Global.arCalibrationManager.IsAREnabled));
    }

    /// <summary>How a scene comes to stand at home is said once; distance doesn't matter there.</summary>
    [Fact]
    public void At_home_the_first_way_in_leads_past_an_explanation()
    {
        // At 5000 metres a station such as 101 would be refused for its distance.
        Begin("107", metresAway: 5000);
        UserManager.CurrentPersona = new Creator();
        var explanation = Global.homeModeOnboardingViewController;
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(1);
        Assert.True(explanation.isVisible);
        Assert.False(Global.currentLocationManager.isCameraUIStarted);
        // Despite its name, going back from the explanation leads on into the camera.
        explanation.GoBack();
        Host.Run(1);
        Assert.True(Global.currentLocationManager.isCameraUIStarted);

        // The second entry has to skip the explanation, as it was shown the first time.
        Global.stationVisit.Leave();
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(1);
        Assert.False(explanation.isVisible);
        Assert.True(Global.currentLocationManager.isCameraUIStarted);
    }

    /// <summary>A link to another place, say.</summary>
    [Theory, InlineData("107"), InlineData("101")]
    public void Whoever_turns_back_before_the_camera_is_open_is_on_the_map_and_stays_there(string station)
    {
        Begin(station);
        bool? answer = null;
        Global.previewPanelController.ShowPreviewedStation(isOpen => answer = isOpen);
        Host.Run(1);
        // Which view is open depends on the station: 107 explains the home mode, 101 the camera.
        Assert.True(Global.homeModeOnboardingViewController.isVisible || Global.cameraOnboardingViewController.isVisible);
        Global.previewPanelController.TurnBack();
        // Two seconds give an entry that was not really cancelled the time to open the camera
        // after all.
        Host.Run(2);
        Assert.False(Global.homeModeOnboardingViewController.isVisible || Global.cameraOnboardingViewController.isVisible);
        Assert.False(Global.currentLocationManager.isCameraUIStarted);
        Assert.Equal(false, answer);
    }

    [Fact]
    public void Nobody_opens_the_camera_for_what_it_could_not_show()
    {
        Begin();
        // The mode is changed after Begin, so the station is already chosen when it becomes one
        // that can't be shown. The refusal comes as a popup, not as a toast.
        Station("101").calibrationMode = CalibrationMode.Geospatial;
        bool? answer = null;
        Global.previewPanelController.ShowPreviewedStation(isOpen => answer = isOpen);
        Host.Run(0.5);
        Assert.Equal(false, answer);
        Assert.True(Global.genericPopup.currentlyActive);
        Assert.False(Global.currentLocationManager.isCameraUIStarted);
    }

    [Fact]
    public void A_station_without_scenes_is_refused_in_a_popup()
    {
        Begin();
        // The station itself remains, unlike in the gate's row without stations, so the visitor
        // gets a popup in place of a toast.
        Station("101").scenes.Clear();
        bool? answer = null;
        Global.previewPanelController.ShowPreviewedStation(isOpen => answer = isOpen);
        Host.Run(0.5);
        Assert.Equal(false, answer);
        Assert.True(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void A_station_without_AR_tells_its_story_and_counts_as_seen()
    {
        Begin("103");
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(0.5);
        Assert.True(Global.previewPanelController.IsTellingStory);
        // Opening the story isn't enough to count as a visit; finishing it is.
        Assert.False(Global.contentManager.IsVisited(Station("103")));

        Global.previewPanelController.OnStationPreviewFinished();
        Host.Run(2);
        Assert.False(Global.previewPanelController.IsTellingStory);
        Assert.True(Global.contentManager.IsVisited(Station("103")));
        // The tour moves on to the next station by itself, within the two seconds waited above.
        Assert.Equal("104", Global.contentManager.currentStation!.stationID);
    }

    [Theory]
    [InlineData(false, ScreenOrientation.Portrait, 1), InlineData(false, ScreenOrientation.Portrait, 2.5f), InlineData(false, ScreenOrientation.LandscapeLeft, 1)]
    [InlineData(true, ScreenOrientation.Portrait, 1), InlineData(true, ScreenOrientation.Portrait, 2.5f), InlineData(true, ScreenOrientation.LandscapeLeft, 1)]
    public void One_sees_how_a_story_begins_however_a_phone_is_held(bool isSmall, ScreenOrientation held, float letters)
    {
        TakeUp(isSmall ? DeviceProfile.SmallPhone : DeviceProfile.Phone);
        Screen.Hold(held);
        Device.FontScale = letters;
        Begin("103");
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(1);
        // Finds the story's text beside the single audio player, by the words it begins with.
        var story = Scenes.FindAll<PoiAudioComponent>().Single().Node.Parent!.FindAll<TextGraphic>().Find(text => text.Text.StartsWith("St. Nicholas"))!;
        var window = story.Node.Above<ScrollView>()!.Node;
        // Measures how much of the window lies below the story's top edge and asks for more than
        // one enlarged line. With the story's top at 500, the window's at 600 and a height of 300,
        // that is 500 - 600 + 300 = 200.
        Assert.True(TopOf(story.Node) - TopOf(window) + window.Rect.Height > story.LineHeight * story.Enlargement);

        static float TopOf(Node node) => Pointer.ScreenPoint(node, new(0, node.Rect.Local.Top)).Y;
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_story_with_a_long_title_in_large_letters_leaves_the_maps_buttons_free(bool isSmall)
    {
        TakeUp(isSmall ? DeviceProfile.SmallPhone : DeviceProfile.Phone);
        Device.FontScale = 2.5f;
        Begin("103");
        // Borrows the key of a toast, whose long text then stands as the title.
        Station("103").titleTerm = "Toast.SearchForStationMarker";
        Global.previewPanelController.ShowPreviewedStation(null);
        Host.Run(1);
        var card = Scenes.FindAll<StationCard>().Single().Node;
        var button = Global.centerOnUserButton!;
        // Screen heights grow upwards, so the card's top edge has to lie below the button's lower
        // edge.
        Assert.True(Pointer.ScreenPoint(card, new(0, card.Rect.Local.Top)).Y < Pointer.ScreenPoint(button, button.Rect.Local.Position).Y);
    }

    /// <summary>They are enlarged before the card is there, or while it is.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Large_letters_stay_on_a_tablets_card_and_apart(bool isLate)
    {
        TakeUp(DeviceProfile.Tablet);
        if (!isLate) Device.FontScale = 2.5f;
        Begin("104");
        Host.Run(1);
        // Changes something only in the late case; in the other the letters have been this large
        // since before the card was built.
        Device.FontScale = 2.5f;
        Host.Run(1);
        var card = Scenes.FindAll<StationCard>().Single().Node;
        float below = Pointer.ScreenPoint(card, card.Rect.Local.Position).Y, above = Screen.Height - Pointer.ScreenPoint(card, new(0, card.Rect.Local.Top)).Y;
        // Equal gaps above and below mean that the card is still centred, within one pixel.
        Assert.Equal(above, below, 1f);
        var words = card.FindNode("Texts")!;
        // A box lower than its layout prefers would push the lines into each other. One unit is
        // allowed for rounding.
        Assert.True(words.Rect.Height > words.Get<VerticalLayout>()!.PreferredSize.Y - 1);
    }

    /// <summary>What lies before it goes first; a story that is only to look at has no way out.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Escape_closes_a_story_as_the_cross_on_its_card_does(bool isPreview)
    {
        Begin("103");
        Global.previewPanelController.ShowPanelForStation(Station("103"), null, isPreview);
        // The popup lies over the story, so the first Escape has to close it alone and leave the
        // story open.
        Global.CreatePopup("Popup.Error.Title", "Popup.Error.StationHasNoScenes", new PromptButton("Button.Okay"));
        Host.Run(1);
        PressEscape();
        Assert.Equal((false, true), (Global.genericPopup.currentlyActive, Global.previewPanelController.IsTellingStory));
        PressEscape();
        Assert.Equal(isPreview, Global.previewPanelController.IsTellingStory);
        // Closing with Escape is not finishing, so the station stays unvisited.
        Assert.False(Global.contentManager.IsVisited(Station("103")));

        static void PressEscape()
        {
            // The key is held for a tenth of a second so that a frame sees it down, and the second
            // after its release lets the closing end.
            InputFeed.KeyDown(Key.Escape);
            Host.Run(0.1);
            InputFeed.KeyUp(Key.Escape);
            Host.Run(1);
        }
    }

    [Fact]
    public void A_story_keeps_its_voice_when_its_card_is_built_anew()
    {
        Begin("103");
        Global.previewPanelController.ShowPanelForStation(Station("103"), null, false);
        Host.Run(0.5);
        Assert.Equal("010-en", Global.mainAudioSource.Clip?.Name);
        Localisation.CurrentLanguage = "de";
        Host.Run(1);
        Assert.Equal("010-de", Global.mainAudioSource.Clip?.Name);
        // The new card loads the German voice but must not start it.
        Assert.Equal(Lumavo.Audio.VoiceState.Paused, Global.audioManager.State);
    }

    [Fact]
    public void Who_chooses_another_place_before_the_tour_leads_on_keeps_it()
    {
        Begin("103");
        Global.previewPanelController.OnStationPreviewFinished();
        // Half a second is too early for the tour to have moved on. The two seconds after the
        // visitor's choice then cover the moment at which it would, and 104 must not replace 106.
        Host.Run(0.5);
        Global.contentManager.SetCurrentStation(Station("106"), true);
        Host.Run(2);
        Assert.Equal("106", Global.contentManager.currentStation!.stationID);
    }

    [Fact]
    public void Leaving_clears_what_an_entry_has_begun()
    {
        Begin();
        // Sets by hand what a half-finished entry leaves behind. No frame runs after Leave, so it
        // has to clear both values at once.
        Global.currentLocationManager.isCameraUIStarted = true;
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        Global.stationVisit.Leave();
        Assert.False(Global.currentLocationManager.isCameraUIStarted);
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance.appUIState);
    }
}
