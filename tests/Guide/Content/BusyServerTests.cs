/*
 * Plays through how tours arrive when the content server refuses, delays or resumes its answers.
 * The constructor installs an HTTP handler that returns 503 while isBusy is true and otherwise
 * takes its reply from Answer; tests flip the flag midway or install their own handler through
 * Serve. Station 301 marks the tour behind the link code Ab-_09, and 201 the tour of all. Tests
 * then run the host for a while and look at which of these stations exists.
 */
using Lumavo.Users.TourSharing;

namespace Lumavo.Tests.Content;

/// <summary>A server that has too much to do for a while.</summary>
public sealed class BusyServerTests : StationTest
{
    /// <summary>
    /// The handler reads this field at each call, so a change takes effect with the next request.
    /// It starts as true, and tests that need a working server clear it first.
    /// </summary>
    private bool isBusy = true;

    /// <summary>
    /// The test class is constructed anew for each case, so each one starts with this handler and a
    /// busy server.
    /// </summary>
    public BusyServerTests() => Serve((call, _) => Task.FromResult(isBusy ? new(HttpOutcome.HttpError, 503, [], "busy", null) : Answer(call)));

    [Fact]
    public void A_shared_tour_opens_by_itself_once_the_server_has_time_for_it()
    {
        Begin();
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 40));
        // The link stays stored while the popup is up, and no second activation follows below: the
        // tour has to come from the retries alone.
        Assert.Equal("lumavo://join?Ab-_09", Preferences.GetText("deeplinkURL"));

        isBusy = false;
        Assert.True(Host.RunUntil(() => Station("301") is not null, 40));
        Assert.True(Host.RunUntil(() => !Global.genericPopup.currentlyActive, 1));
    }

    /// <summary>The tour of the last link is fetched again at each start, which nobody has asked for.</summary>
    [Fact]
    public void A_tour_that_is_opened_once_more_waits_until_the_camera_is_closed()
    {
        // Stores the link as an earlier session would have left it, so the fetch starts without
        // OnDeepLinkActivated.
        Preferences.Set("deeplinkURL", "lumavo://join?Ab-_09");
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Begin();
        Global.stationVisit.Enter(Station("101"));
        Assert.True(Host.RunUntil(() => Global.arCalibrationManager.IsAREnabled, 5));
        isBusy = false;
        // The server answers from here on, so only the open camera can be what keeps station 301
        // away during this run.
        Host.Run(30);
        Assert.Null(Station("301"));

        Global.stationVisit.Leave();
        Assert.True(Host.RunUntil(() => Station("301") is not null, 10));
    }

    /// <summary>The server comes back while the link is being opened, or between two tries.</summary>
    [Theory, InlineData("Ab-_09", true, "301"), InlineData("nobody", true, "201"), InlineData("nobody", false, "201"), InlineData("no-tour", true, "201")]
    public void Whoever_follows_a_link_gets_the_tour_of_all_only_if_it_leads_nowhere(string code, bool isBetweenTries, string tour)
    {
        Begin();
        // Notes the first station at each database change. Comparing the whole list with a single
        // entry also catches a tour that is loaded twice, or the tour of all appearing briefly
        // before the linked one.
        var tours = new List<string>();
        Global.databaseManager.OnDatabaseChanged += () => tours.Add(Global.databaseManager.stations[0].stationID);
        DeepLinkManager.Instance!.OnDeepLinkActivated($"lumavo://join?{code}");
        // The stored deeplinkURL is empty once a try has ended. Without this wait the server
        // recovers while the link is still being opened.
        if (isBetweenTries) Assert.True(Host.RunUntil(() => DeepLinkManager.Instance.deeplinkURL == "", 40));
        isBusy = false;
        Assert.True(Host.RunUntil(() => tours.Count > 0, 40));
        Host.Run(10);
        Assert.Equal([tour], tours);
    }

    /// <summary>The server is there, and says so: only the tour itself is too much for it, or for the connection.</summary>
    [Theory, InlineData(503), InlineData(0)]
    public void The_tour_of_all_comes_once_it_gets_through_and_is_not_asked_for_all_the_time(int status)
    {
        var refusal = new HttpAnswer(status == 0 ? HttpOutcome.ConnectionError : HttpOutcome.HttpError, status, [], "not now", null);
        int tries = 0;
        Serve((call, _) =>
        {
            // Only the download of the tour file is refused. Other calls are answered, so a check
            // of whether the server is reachable succeeds and cannot be what holds the tour back.
            bool isBroken = isBusy && call.SaveTo is not null && call.Address.EndsWith("/files/zozezizovudDatabase.json", StringComparison.Ordinal);
            if (isBroken) tries++;
            return Task.FromResult(isBroken ? refusal : Answer(call));
        });
        Begin();
        Host.Run(60);
        Assert.Null(Station("201"));
        // Two tries at least prove that it is repeated; at most 20 within 60 seconds means no more
        // than one in three seconds on average.
        Assert.InRange(tries, 2, 20);

        isBusy = false;
        Assert.True(Host.RunUntil(() => Station("201") is not null, 12));
    }

    /// <summary>The server comes back meanwhile, or the tour is on its way already.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_reads_a_story_when_the_tour_of_all_comes_reads_it_to_the_end(bool isOnItsWay)
    {
        // In this case the new handler ignores isBusy and delays each download by 5, so the tour
        // is already under way when the story opens.
        if (isOnItsWay) Serve(async (call, _) =>
        {
            if (call.SaveTo is not null) await Clock.Delay(5);
            return Answer(call);
        });
        Begin();
        Global.previewPanelController.ShowPanelForStation(Station("103"), null, false);
        Host.Run(1);
        isBusy = false;
        // Runs well past the delay of 5, so the tour has had time to arrive and must be waiting
        // for the story to close.
        Host.Run(30);
        Assert.True(Global.previewPanelController.IsTellingStory);
        Assert.Null(Station("201"));

        Global.previewPanelController.CloseStory();
        Assert.True(Host.RunUntil(() => Station("201") is not null, 12));
    }

    [Fact]
    public void Whoever_could_not_log_in_remains_a_visitor_and_still_gets_the_tour_of_all_but_once()
    {
        Begin();
        // Counts database changes over both failed logins. The first happens while the server is
        // busy, the second after the tour of all has come, and only one change may result.
        int changes = 0;
        Global.databaseManager.OnDatabaseChanged += () => changes++;
        FailToLogIn();
        isBusy = false;
        Assert.True(Host.RunUntil(() => Station("201") is not null, 40));
        FailToLogIn();
        Host.Run(20);
        Assert.Equal(1, changes);

        // Fills each text field with the same word, presses login and waits for the popup that
        // reports the failure. The popup is closed again, since otherwise the wait of the next
        // call would be met at once.
        static void FailToLogIn()
        {
            Global.loginViewController.ShowLoginViewWithBackButton();
            foreach (var field in Global.loginViewController.Node.FindAll<TextField>()) field.SetQuietly("nobody");
            Global.loginViewController.OnLoginButton();
            Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 60));
            Global.genericPopup.HidePromptUI();
            Host.Run(1);
        }
    }

    /// <summary>The device has it from the last time, and the camera opens while it is fetched once more.</summary>
    [Fact]
    public void Whoever_has_the_tour_of_a_link_keeps_it_after_the_camera()
    {
        // The first session fetches the linked tour with a working server, so that it is on the
        // device before the restart.
        isBusy = false;
        Enter("../../editions/demo");
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Assert.True(Host.RunUntil(() => Station("301") is not null, 10));
        Host.Run(5);

        Restart();
        bool isAsked = false, answers = false;
        Serve(async (call, _) =>
        {
            // Holds back the answer for ada's tour until the test sets answers. The loop's
            // initialiser sets isAsked, which tells the test that the request is pending.
            if (call.Address.EndsWith("/guides/ada/zozezizovudDatabase.json", StringComparison.Ordinal))
                for (isAsked = true; !answers;) await Clock.Delay(0.1);
            return Answer(call);
        });
        Enter("../../editions/demo");
        Assert.True(Host.RunUntil(() => isAsked, 10));
        // The camera opens between request and answer. This order matters: released earlier, the
        // answer would arrive before the camera state and the test would miss the overlap.
        AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.AR);
        answers = true;
        Host.Run(10);
        AppStatus.Instance.SetAppUIState(AppStatus.AppUIState.map);
        Host.Run(20);
        Assert.NotNull(Station("301"));
    }

    /// <summary>The tour has come by that link before. Once the server has time, a newer one may come, but nobody is taken anywhere.</summary>
    [Fact]
    public void A_link_to_a_place_that_is_on_the_device_already_opens_it_without_the_server()
    {
        isBusy = false;
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Enter("../../editions/demo");
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        // The first link has to be finished before the server turns busy, or its tour would not be
        // on the device for the second link.
        Assert.True(Host.RunUntil(() => !DeepLinkManager.IsTourComing, 10));
        isBusy = true;
        DeepLinkManager.Instance.OnDeepLinkActivated("lumavo://join?Ab-_09#301");
        // Waits for either outcome, so a popup ends the wait early and the next assertion then
        // fails.
        Assert.True(Host.RunUntil(() => Global.contentManager.manuallySelectedStation || Global.genericPopup.currentlyActive, 40));
        Assert.True(Global.contentManager.manuallySelectedStation);

        Host.Run(1);
        // Cleared by hand so that a selection made by the newer tour would show up in the last
        // assertion.
        Global.contentManager.manuallySelectedStation = false;
        bool hasCome = false;
        Global.databaseManager.OnDatabaseChanged += () => hasCome = true;
        isBusy = false;
        Assert.True(Host.RunUntil(() => hasCome, 40));
        Host.Run(10);
        Assert.False(Global.contentManager.manuallySelectedStation);
    }

    /// <summary>They were a traveller on the day before.</summary>
    [Fact]
    public void Where_guides_lead_a_link_opens_once_and_the_next_guest_rests()
    {
        isBusy = false;
        Preferences.Set("deeplinkURL", "lumavo://join?Ab-_09");
        Enter("guided");
        // The link stored above is not followed in this edition: the tour of all loads and the
        // idle screen stays.
        Assert.True(Host.RunUntil(() => Station("201") is not null, 10));
        Assert.True(Global.idleScreen.IsVisible());

        // Links that lead nowhere are tried from the idle screen and from the login view. Either
        // way the login view must be closed and the idle screen shown afterwards.
        foreach (var (code, isAtLogin) in ((string, bool)[])[("nobody", false), ("nobody", true), ("no-tour", false)])
        {
            if (isAtLogin) Global.idleScreen.OnLoginButton();
            Host.Run(2);
            Assert.Equal((isAtLogin, !isAtLogin), (Global.loginViewController.isVisible, Global.idleScreen.IsVisible()));
            DeepLinkManager.Instance!.OnDeepLinkActivated($"lumavo://join?{code}");
            Host.Run(5);
            Assert.Equal((false, true), (Global.loginViewController.isVisible, Global.idleScreen.IsVisible()));
        }
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Assert.True(Host.RunUntil(() => Station("301") is not null, 10));
        Assert.False(Global.idleScreen.IsVisible());
    }

    /// <summary>
    /// Replaces the handler for all later requests and then names a content server, so that the
    /// program has one to ask. A second call in a test takes over from the constructor's handler.
    /// </summary>
    private static void Serve(Func<HttpCall, CancellationToken, Task<HttpAnswer>> answer)
    {
        Http.Handler = answer;
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
    }

    /// <summary>
    /// Picks the reply by address. An address without a match leaves the text empty and becomes
    /// 404, which is how unknown codes and bob's tour fail.
    /// </summary>
    private static HttpAnswer Answer(HttpCall call)
    {
        string text = call.Address switch
        {
            var address when address.Contains("/sign-in", StringComparison.Ordinal) => """{"token":"session","login":""}""",
            var address when address.EndsWith("/codes/no-tour", StringComparison.Ordinal) => """{"code":"no-tour","login":"bob"}""",
            var address when address.EndsWith("/codes/Ab-_09", StringComparison.Ordinal) => """{"code":"Ab-_09","login":"ada"}""",
            var address when address.Contains("/guides/ada/zozez", StringComparison.Ordinal) => """{"login":"ada","stations":[{"stationID":"301"}]}""",
            var address when address.EndsWith("/files/zozezizovudDatabase.json", StringComparison.Ordinal) => """{"stations":[{"stationID":"201"}]}""",
            _ => "",
        };
        if (text == "") return new(HttpOutcome.HttpError, 404, [], "nothing", null);
        // A caller that gives SaveTo looks for the content in that file, so success alone would
        // not be enough.
        if (call.SaveTo is { } path) File.WriteAllText(path, text);
        return new(HttpOutcome.Success, 200, System.Text.Encoding.UTF8.GetBytes(text), null, null);
    }
}
