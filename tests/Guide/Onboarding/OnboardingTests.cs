/*
 * Walks through the introduction by touching its buttons as a visitor would, and checks which page
 * or app state comes out. Introducing prepares the edition, Enter or Begin starts it, and Host.Run
 * lets time pass so that pages can change between touches. Stored preferences, device rights and
 * the network are shared state that a test sets itself, some before the start and some while a
 * page is open, and that order decides what is tested.
 */
namespace Lumavo.Tests.Onboarding;

public sealed class OnboardingTests : GuideTest
{
    private static OnboardingController Onboarding => Global.Instance.onboardingController;
    private static AppStatus.AppUIState State => AppStatus.Instance!.appUIState;

    /// <summary>
    /// Needs an introduction that is on screen: without a handler or a current page this throws
    /// instead of returning null.
    /// </summary>
    private static string Shown => Onboarding.Node.Find<OnboardingEventsHandler>()!.CurrentScreen!.Node.Name;

    /// <summary>
    /// The order lists only the two rights and the end; the welcome and language pages come before
    /// them without being named here.
    /// </summary>
    private static Edition Introducing(bool asksForRights = false)
    {
        var edition = Load("self-guided");
        edition.Configuration.showOnboardingAtStart = edition.Configuration.allowSkipOnboarding = true;
        edition.Configuration.permissionBasedOnboarding = asksForRights;
        edition.Configuration.onboardingScreenOrder =
            [OnboardingController.OnboardingState.FineLocation, OnboardingController.OnboardingState.Camera, OnboardingController.OnboardingState.Complete];
        return edition;
    }

    [Fact]
    public void The_first_start_leads_over_the_language_to_the_map_and_the_second_goes_there_at_once()
    {
        Enter(Introducing());
        Assert.Equal(AppStatus.AppUIState.onboarding, State);
        Touch("Choose a language and start");
        Touch("Deutsch");
        // From here on the buttons carry German labels, because the touch before changed the
        // language.
        Touch("Weiter");
        Touch("Karte öffnen");
        Host.Run(1);
        Assert.Equal(AppStatus.AppUIState.map, State);
        Assert.False(Onboarding.Node.Active);

        // The second start has to find both the finished introduction and the chosen language in
        // what is saved here.
        Preferences.Save();
        TakeUp(DeviceProfile.Tablet);
        Enter(Introducing());
        Assert.Equal((AppStatus.AppUIState.map, "de"), (State, Localisation.CurrentCode));
        Assert.False(Onboarding.Node.Active);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void Leaving_right_at_the_start_ends_on_the_map_for_good(bool asksForRights)
    {
        Begin(Introducing(asksForRights));
        Onboarding.FinishedOnboarding();
        // Five seconds pass before the check, so that a step still pending from the start would
        // show if it took the visitor away from the map.
        Host.Run(5);
        Assert.Equal(AppStatus.AppUIState.map, State);
    }

    [Fact]
    public void Progress_stored_by_a_longer_introduction_hides_nothing()
    {
        // Nine lies beyond the three entries of the configured order, so the stored number fits no
        // page of this introduction.
        Preferences.Set("onboarding_progress", 9);
        Enter(Introducing());
        Touch("Skip the introduction");
        Host.Run(1);
        Assert.Equal(AppStatus.AppUIState.map, State);
    }

    [Fact]
    public void Each_missing_right_is_explained_before_the_device_asks()
    {
        Enter(Introducing(asksForRights: true));
        // Taken back before the location page is reached, so that this page has something to ask
        // for. The last Continue below belongs to its explanation, and only then does Allow answer
        // the device.
        Permissions.Set(DevicePermission.Location, PermissionState.NotAsked);
        Host.Run(2);
        Touch("Continue");
        Touch("English");
        Touch("Continue");
        Touch("Continue");
        Touch("Allow");
        Host.Run(1);
        Assert.Equal(PermissionState.Granted, Permissions.StateOf(DevicePermission.Location));

        // Now the same for the camera, but with a refusal: the page stays until the visitor goes
        // on without the right, and the introduction still ends on the map.
        Touch("Continue");
        Touch("Don’t allow");
        Touch("Go on without");
        Host.Run(1);
        Assert.Equal(AppStatus.AppUIState.map, State);
    }

    [Fact]
    public void Asked_for_again_it_passes_over_what_is_allowed_and_waits_for_the_last_button()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Enter(Introducing(asksForRights: true));
        Assert.Equal(AppStatus.AppUIState.map, State);
        // The start went straight to the map because of the stored 0, so the introduction has to
        // be forced. The two touches of Continue pass the welcome and the language; no page for a
        // right may come between them and the last button.
        Onboarding.ShowOnboarding(force: true);
        Host.Run(1.5);
        Touch("Continue");
        Touch("Continue");
        Touch("Open the map");
        Host.Run(1);
        Assert.Equal(AppStatus.AppUIState.map, State);
    }

    [Fact]
    public void From_the_settings_it_greets_again_when_no_right_is_missing()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        // The welcome is marked as seen, and still it has to be the page that opens from the
        // settings.
        Preferences.Set("OnboardingWelcomeSeen", 1);
        Enter(Introducing(asksForRights: true));
        Global.Instance.settingsViewController.ShowOnboarding();
        Host.Run(4);
        Assert.Equal("Welcome", Shown);
        Touch("Continue");
        Touch("Continue");
        Host.Run(1);
        Assert.Equal(AppStatus.AppUIState.map, State);
    }

    [Fact]
    public void A_right_given_in_the_settings_moves_only_the_page_that_sent_the_visitor_there()
    {
        Enter(Introducing(asksForRights: true));
        Permissions.Set(DevicePermission.Location, PermissionState.NotAsked);
        Host.Run(2);
        Touch("Continue");
        Touch("Continue");
        Touch("Continue");
        Touch("Don’t allow");
        Touch("Open the settings");
        // The right arrives while the location page is open, and the next touch leaves that page
        // too. Both are reasons to move on, but together they may count as one step: the camera
        // page must be showing, not the one after it.
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        Touch("Go on without");
        Host.Run(5);
        Assert.Equal("Camera", Shown);
    }

    [Fact]
    public void A_film_whose_connection_is_still_checked_ends_with_its_page()
    {
        // Holds back the answer to the connection check until the test gives it, so that the page
        // can be left while the check is still under way.
        var check = new TaskCompletionSource<HttpAnswer>();
        Http.Handler = (_, _) => check.Task;
        Begin(Introducing(asksForRights: true));
        var media = Onboarding.Node.Find<OnboardingScreenMedia>(includeInactive: true)!;
        media.screenType = OnboardingScreenMedia.ScreenType.Video;
        media.videoUrlOrTerm = Path.Combine(Edition.Shared, "../demo/videos/arrival.mp4");
        Host.Run(3);
        Touch("Continue");
        // The check succeeds only after its page has gone. The late answer must neither start the
        // film nor change the page.
        check.SetResult(new(HttpOutcome.Success, 200, [], null, null));
        Host.Run(2);
        Assert.Equal("Language", Shown);
        Assert.False(Onboarding.Node.Get<VideoPlayer>()!.IsPlaying);
    }

    [Fact]
    public void A_film_that_lost_its_connection_comes_back_when_it_is_asked_for_again()
    {
        var edition = Introducing(asksForRights: true);
        Http.Handler = static (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, [], null, null));
        // The requests themselves would succeed, so it is this switch alone that keeps the film
        // from playing at first.
        Engine.Network.IsOffline = true;
        Begin(edition);
        var media = Onboarding.Node.Find<OnboardingScreenMedia>(includeInactive: true)!;
        media.screenType = OnboardingScreenMedia.ScreenType.Video;
        media.videoUrlOrTerm = Path.Combine(Edition.Shared, "../demo/videos/arrival.mp4");
        Host.Run(6);
        var player = Onboarding.Node.Get<VideoPlayer>()!;
        Assert.False(player.IsPlaying);

        Engine.Network.IsOffline = false;
        Touch("Try again");
        // A position above zero proves that the film really runs, not just that it was started;
        // the background has to be on at the same moment.
        Assert.True(Host.RunUntil(() => player.Time > 0 && media.background.Enabled, 10));
    }
}
