/*
 * Plays logins, logouts, clearing and links on one device against a pretend backend whose answers
 * can be held back call by call. The constructor installs it through Serve: the handler waits as
 * long as the delay field says, then Answer notes the Authorization header in session and replies.
 * A test calls Begin to enter an edition, slows down or replaces Http.Handler, and moves time on
 * with Host.Run or Host.RunUntil while one person's requests overlap the next one's. TourOf uses
 * the login as the id of the first station, so Station(login) tells whose tour is on the device.
 * Whatever should affect the start, such as a saved login or link, has to be set before Begin.
 */
using System.Text;
using Lumavo.Users.TourSharing;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Content;

/// <summary>Several people, one after the other, with one device on a slow network.</summary>
public sealed class TakingTurnsTests : StationTest
{
    private const string Ada = "ada@x.org", Bob = "bob@x.org", Guests = "guests@quay.example";

    /// <summary>Whose session came with the last request.</summary>
    private string? session;

    /// <summary>
    /// Seconds to hold back the answer to a call. It is read once, when the request arrives, so a
    /// change affects later requests only and those already waiting keep their time.
    /// </summary>
    private Func<HttpCall, double> delay = static _ => 0;

    /// <summary>
    /// xUnit makes a new instance for each test, so delay and session start afresh and the handler
    /// uses the fields of this instance.
    /// </summary>
    public TakingTurnsTests() => Serve();

    /// <summary>
    /// The slow part is matched anywhere in the address. "/" therefore slows down each request by 3
    /// seconds, while the other values hold up one step of leaving.
    /// </summary>
    [Theory]
    [InlineData("/terms.csv", 5)]
    [InlineData("/terms.csv", 5, true)]
    [InlineData("/sign-out", 8)]
    [InlineData("/", 3)]
    [InlineData("/", 3, true)]
    public void Whoever_logs_in_while_somebody_else_is_still_leaving_has_their_own_tour(string slow, double seconds, bool requireLogin = false)
    {
        Begin(requireLogin);
        LogIn(Ada);
        Assert.NotNull(Station(Ada));

        delay = call => call.Address.Contains(slow, StringComparison.Ordinal) ? seconds : 0;
        Global.settingsViewController.OnLogoutButton();
        // One second is less than any of the delays, so Bob logs in while Ada's logout still waits
        // for answers.
        Host.Run(1);
        LogIn(Bob);
        // Long enough for the late answers to Ada's logout to arrive, which must change nothing
        // for Bob.
        Host.Run(40);
        Assert.Equal(Bob, UserManager.CurrentLogin);
        Assert.NotNull(Station(Bob));
        Assert.IsType<Creator>(UserManager.CurrentPersona);
        // This sends one more request only to see its header: session must hold Bob's token, not
        // Ada's or none.
        Await(Global.firebaseHandler.LookForTour(null));
        Assert.Equal($"Bearer for-{Bob}", session);
    }

    [Fact]
    public void Whoever_follows_an_author_is_a_visitor_though_no_server_answers()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        // From here on each call fails at once with no status, the sign-out included. Logging out
        // must make a visitor of the author without the server's consent.
        Http.Handler = static (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
        Global.settingsViewController.OnLogoutButton();
        Assert.True(Host.RunUntil(() => UserManager.CurrentPersona is Traveller, 60));
    }

    /// <summary>The server was away at the start, and knows another password by now.</summary>
    [Fact]
    public void Whose_saved_login_is_refused_late_hears_of_it_and_leaves_a_visitor_behind()
    {
        int refusal = 503;
        var answer = Http.Handler!;
        // The lambda reads refusal at each call. While it is 503 everything fails; once it is 401
        // only calls whose body names Ada fail, so a visitor's own requests get normal answers.
        Http.Handler = (call, token) => refusal == 503 || call.Json?.Contains(Ada, StringComparison.Ordinal) == true
            ? Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, refusal, [], "no", null)) : answer(call, token);
        UserManager.SaveLogin(Ada, "secret");
        Begin(requireLogin: false);
        // While the server is away, the saved login alone is enough to work as an author.
        Assert.True(Host.RunUntil(() => UserManager.CurrentPersona is Creator, 60));
        refusal = 401;
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 60));
        Assert.IsType<Traveller>(UserManager.CurrentPersona);
    }

    /// <summary>It was still being tried when its author logged out.</summary>
    [Theory, InlineData("/sign-in"), InlineData("ada%40x.org/preferences.json")]
    public void A_saved_login_that_is_accepted_late_lets_nobody_in(string slow)
    {
        UserManager.SaveLogin(Ada, "secret");
        bool isDown = true;
        // The address holds the @ as %40, so the second row slows down Ada's preferences and
        // nobody else's.
        delay = call => call.Address.EndsWith(slow, StringComparison.Ordinal) ? 8 : 0;
        var answer = Http.Handler!;
        // While isDown holds, calls fail at once, because the delay sits in the handler that is
        // bypassed.
        Http.Handler = (call, token) => isDown ? Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, 503, [], "busy", null)) : answer(call, token);
        Begin(requireLogin: false);
        Assert.True(Host.RunUntil(() => UserManager.CurrentLogin == Ada, 60));
        isDown = false;
        // Stays below the delay of 8 seconds, so that an attempt made in this time is still
        // unanswered when Ada logs out.
        Host.Run(7);

        Global.settingsViewController.OnLogoutButton();
        Host.Run(1);
        // Bob's requests are quick from here, but an answer to Ada that is already waiting still
        // arrives late.
        delay = static _ => 0;
        LogIn(Bob);
        // RunUntil has to time out: at no moment in 20 seconds may the login, the saved name or
        // the tour be other than Bob's. Checking only at the end would miss a short relapse.
        Assert.False(Host.RunUntil(() => (UserManager.CurrentLogin, UserManager.SavedName, Station(Bob) is null) != (Bob, Bob, false), 20));
    }

    [Theory, InlineData("/sign-out"), InlineData("/sign-in")]
    public void Whoever_goes_back_while_they_are_being_let_in_makes_way_for_the_next_one(string slow)
    {
        Begin(requireLogin: false);
        // Somebody is logged in beforehand, so that there is a session to sign out of when Ada
        // asks to be let in.
        LogIn("eve@x.org");
        delay = call => call.Address.EndsWith(slow, StringComparison.Ordinal) ? 8 : 0;
        // Ask returns without waiting for the login, which leaves room to go back in the middle of
        // it.
        Ask(Ada);
        Host.Run(2);
        Global.loginViewController.GoBack();
        Host.Run(1);
        LogIn(Bob);
        Host.Run(30);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.Equal(Bob, UserManager.CurrentLogin);
        Assert.NotNull(Station(Bob));
    }

    [Theory, InlineData("/terms.csv"), InlineData("/zozezizovudDatabase.json")]
    public void Whoever_logs_in_while_the_device_is_still_being_cleared_is_let_in(string slow)
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        // Bob's sign-in takes 4 seconds and starts about 2.5 seconds after the clearing. It is
        // answered at about 6.5, when a clearing request sent at the start has had its 5 seconds,
        // so the end of the clearing falls into his login.
        delay = call => call.Address.EndsWith(slow, StringComparison.Ordinal) ? 5 : call.Address.EndsWith("/sign-in", StringComparison.Ordinal) ? 4 : 0;
        Global.settingsViewController.ClearCache();
        Touch("Yes");
        Host.Run(2);
        LogIn(Bob);
        Host.Run(20);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.Equal((Bob, Bob), (UserManager.CurrentLogin, UserManager.SavedName));
        Assert.NotNull(Station(Bob));
    }

    /// <summary>The server had accepted them, and nobody waits for the rest any more.</summary>
    [Fact]
    public void Whoever_clears_the_device_while_somebody_is_being_let_in_has_no_part_in_their_session()
    {
        Begin(requireLogin: false);
        // Only the preferences are slow, so Ada's sign-in has been accepted and her token given
        // out when she goes back.
        delay = static call => call.Address.EndsWith("/preferences.json", StringComparison.Ordinal) ? 8 : 0;
        Ask(Ada);
        Host.Run(2);
        Global.loginViewController.GoBack();
        Host.Run(1);
        Global.settingsViewController.ClearCache();
        Touch("Yes");
        Host.Run(20);
        Await(Global.firebaseHandler.LookForTour(""));
        Assert.Equal("Bearer for-", session);
    }

    /// <summary>
    /// The link comes one second into a logout that waits 5 seconds for the texts. The end of that
    /// logout must not clear away Bob's tour, to which the code belongs.
    /// </summary>
    [Fact]
    public void A_link_that_is_opened_while_somebody_is_still_leaving_keeps_its_tour()
    {
        Begin(requireLogin: false);
        delay = static call => call.Address.EndsWith("/terms.csv", StringComparison.Ordinal) ? 5 : 0;
        Global.loginViewController.Logout();
        Host.Run(1);
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Host.Run(20);
        Assert.NotNull(Station(Bob));
    }

    /// <summary>The device was cleared without a connection, and its visitor is still being let in.</summary>
    [Fact]
    public void A_link_that_is_opened_soon_after_clearing_keeps_its_tour()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        var answer = Http.Handler!;
        // The clearing has to finish without the server. The handler is put back only after it, so
        // the visitor's sign-in is still outstanding when Ada returns.
        Http.Handler = static (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
        Global.settingsViewController.ClearCache();
        Touch("Yes");
        Host.Run(5);
        Http.Handler = answer;
        LogIn(Ada);
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        // An author is asked before a link replaces the tour, and the link goes on only after this
        // answer.
        Touch("Continue");
        Host.Run(20);
        Assert.NotNull(Station(Bob));
    }

    /// <summary>Else the next one has the tools and the name of whoever was there before.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whoever_logs_out_or_clears_everything_is_gone_though_the_texts_take_long(bool clears)
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        delay = static call => call.Address.EndsWith("/terms.csv", StringComparison.Ordinal) ? 20 : 0;
        if (clears)
        {
            Global.settingsViewController.ClearCache();
            Touch("Yes");
        }
        else Global.settingsViewController.OnLogoutButton();
        // Two seconds against a delay of 20: the login and the author's tools must go at once, not
        // when the texts have arrived.
        Host.Run(2);
        Assert.Null(UserManager.CurrentLogin);
        Assert.IsType<Traveller>(UserManager.CurrentPersona);
    }

    /// <summary>Else what they send then would take their places' names along.</summary>
    [Fact]
    public void Whoever_comes_back_at_once_finds_all_that_they_have_named()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        // SetText returns the term, not the words, and both the station and the local variable get
        // it. Translate below turns it back into "The lost compass".
        string name = Station(Ada).titleTerm = RecordTerms.SetText("station1.title", "The lost compass");
        Global.databaseManager.KeepTourEdit();
        delay = static call => call.Address.EndsWith("/terms.csv", StringComparison.Ordinal) ? 5 : 0;
        Global.settingsViewController.OnLogoutButton();
        Host.Run(1);
        LogIn(Ada);
        // The name must be right from the moment the login is done and stay so for 20 seconds,
        // well past the 5 that the late texts need.
        Assert.False(Host.RunUntil(() => Localisation.Translate(name) != "The lost compass", 20));
    }

    /// <summary>Their connection breaks off when the server has just let them in. Else they would go on with a colleague's tour as their own.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whose_tour_cannot_be_had_at_the_login_gets_it_later(bool requireLogin)
    {
        Begin(requireLogin);
        LogIn(Ada);
        var answer = Http.Handler!;
        // Only the tour file fails, so the sign-in succeeds and Bob is let in without a tour.
        Http.Handler = (call, token) => call.Address.EndsWith("/zozezizovudDatabase.json", StringComparison.Ordinal)
            ? Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null)) : answer(call, token);
        // LogIn would fail if a popup came up, which this test leaves open, so Ask is used and the
        // time is run by hand.
        Ask(Bob);
        Host.Run(20);
        Assert.Equal(Bob, UserManager.CurrentLogin);
        Http.Handler = answer;
        // Nothing is touched after the connection is back; the tour has to arrive by itself.
        Assert.True(Host.RunUntil(() => Station(Bob) is not null, 20));
    }

    [Fact]
    public void Nobody_is_told_that_somebody_elses_tour_could_not_be_sent()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        Global.databaseManager.KeepTourEdit();
        var answer = Http.Handler!;
        // Only uploads are held for 6 seconds and then refused. Other calls go to the earlier
        // handler, so the logout and Bob's login work normally.
        Http.Handler = async (call, token) =>
        {
            if (call.Method != "POST" || !call.Address.Contains("/files/", StringComparison.Ordinal)) return await answer(call, token);
            await Clock.Delay(6);
            return new(HttpOutcome.HttpError, 503, [], "busy", null);
        };
        var sending = Global.databaseManager.UploadDatabase(allowNotLoggedIn: false);
        Host.Run(3);
        Global.settingsViewController.OnLogoutButton();
        Host.Run(1);
        LogIn(Bob);
        // The refusal arrives after Ada has left. The caller still gets false, but no popup may
        // show it to Bob.
        Assert.False(Await(sending));
        Assert.False(Global.genericPopup.currentlyActive);
    }

    /// <summary>
    /// The second round is the real check: Ada's upload is held for 20 seconds and a round takes
    /// only a few, so Bob is asked and answers while hers is still under way.
    /// </summary>
    [Fact]
    public void Whoever_comes_while_somebody_elses_tour_is_still_being_sent_may_send_theirs()
    {
        Begin(requireLogin: false);
        foreach (string author in (string[])[Ada, Bob])
        {
            LogIn(author);
            Global.databaseManager.KeepTourEdit();
            // The task is not awaited, because it stays open until the question is answered with
            // Touch below.
            Global.sendingOffer.Ask().Forget();
            Host.Run(0.5);
            Assert.True(Global.genericPopup.currentlyActive);
            delay = static call => call.Method == "POST" && call.Address.Contains("/files/", StringComparison.Ordinal) ? 20 : 0;
            Touch("Yes");
            Host.Run(1);
            Global.settingsViewController.OnLogoutButton();
            Host.Run(1);
        }
    }

    /// <summary>It is opened once more at each start, and the server is slow to tell whose tour it is.</summary>
    [Fact]
    public void Nobody_is_asked_about_the_link_of_the_visitor_before_them()
    {
        // Stored before Begin, so the start finds the link and asks the server for its owner,
        // which takes 8 seconds.
        Preferences.Set("deeplinkURL", "lumavo://join?Ab-_09");
        delay = static call => call.Address.EndsWith("/codes/Ab-_09", StringComparison.Ordinal) ? 8 : 0;
        Begin(requireLogin: false);
        LogIn(Ada);
        // Ada is in long before the owner is known. For 20 seconds no question may appear and her
        // tour may not give way to Bob's.
        Assert.False(Host.RunUntil(() => Global.genericPopup.currentlyActive || Station(Ada) is null, 20));
    }

    /// <summary>The places of all tours have the same numbers.</summary>
    [Fact]
    public void What_was_seen_on_the_tour_of_a_link_counts_there_and_nowhere_else()
    {
        Begin(requireLogin: false);
        Assert.True(Host.RunUntil(() => Station("all") is not null, 20));
        // Seen on the tour without a link. The later steps check that this 001 does not show up on
        // the tours of links, whose stations have the same ids.
        See("001");
        Open("Ab-_09", Bob);
        Assert.Equal((Bob, ""), (Global.contentManager.currentStation?.stationID, Seen()));
        See("002");
        Open("of-ada", Ada);
        Assert.Equal("", Seen());
        // Going back to Bob's link brings back its own 002, so progress is kept for each link and
        // not dropped on a change.
        Open("Ab-_09", Bob);
        Assert.Equal("002", Seen());

        // Both the link's tour and its progress have to survive a restart. Serve is called again
        // so that the restarted app finds the backend.
        Restart();
        Serve();
        Begin(requireLogin: false);
        Host.Run(5);
        Assert.Equal((true, "002"), (Station(Bob) is not null, Seen()));
        // A login leaves the link, and the progress from before the links counts again: 001, not
        // 002.
        LogIn(Ada);
        Assert.Equal("001", Seen());
        Global.settingsViewController.OnLogoutButton();
        Host.Run(5);
        Assert.Equal((true, "001"), (Station("all") is not null, Seen()));

        // Lists the visited stations in tour order, so an empty string means that none was
        // visited.
        static string Seen() => string.Join(" ", Global.databaseManager.stations.Where(Global.contentManager.IsVisited).Select(station => station.stationID));

        static void See(string station)
        {
            Global.contentManager.manuallySelectedStation = true;
            Global.contentManager.BeginAt(Station(station));
            Global.contentManager.AdvanceStationProgress();
        }

        // Waits for the link to be finished as well as for the station, so that what follows does
        // not run into a tour still being put in place.
        static void Open(string code, string owner)
        {
            DeepLinkManager.Instance!.OnDeepLinkActivated($"lumavo://join?{code}");
            Assert.True(Host.RunUntil(() => Station(owner) is not null && !DeepLinkManager.IsTourComing, 20));
        }
    }

    /// <summary>Without it nobody gets a code for their picture.</summary>
    [Theory, InlineData("Log out"), InlineData("Clear everything"), InlineData("Open a link")]
    public void Where_all_visitors_share_a_login_it_is_back_when_an_author_has_left(string how)
    {
        // This edition has a shared login for visitors, so the device starts with a name although
        // nobody has logged in by hand.
        Begin(requireLogin: false, "quay");
        Assert.Equal(Guests, UserManager.CurrentLogin);
        LogIn(Ada);
        if (how == "Log out") Global.settingsViewController.OnLogoutButton();
        else if (how == "Clear everything") Global.settingsViewController.ClearCache();
        else DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        // Logging out asks nothing, while the other two ways wait for an answer under different
        // labels.
        if (how != "Log out") Touch(how == "Open a link" ? "Continue" : "Yes");
        Host.Run(20);
        Assert.Equal((Guests, Guests), (UserManager.CurrentLogin, UserManager.SavedName));
        Assert.IsType<Traveller>(UserManager.CurrentPersona);
        // The name on the device is not enough: the next request must also carry the guests' token
        // instead of Ada's.
        Await(Global.firebaseHandler.LookForTour(null));
        Assert.Equal($"Bearer for-{Guests}", session);
    }

    /// <summary>
    /// An author is asked before a link replaces the tour; guests with a shared login have nothing
    /// to leave, so the link must open without a popup.
    /// </summary>
    [Fact]
    public void Guests_who_share_a_login_can_neither_leave_it_nor_are_asked_to()
    {
        Begin(requireLogin: false, "quay");
        Global.settingsViewController.Show();
        Host.Run(1);
        Assert.DoesNotContain(Global.settingsViewController.Node.FindAll<TextGraphic>(), label => label.Text is "Log out" or Guests or "Share your tour");
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Host.Run(5);
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.NotNull(Station(Bob));
    }

    [Fact]
    public void An_author_whose_connection_drops_at_the_question_for_a_link_sees_the_map_again_and_has_the_tour_later()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Host.Run(2);
        var answer = Http.Handler!;
        // The connection drops between the question and its answer, so the link's tour cannot be
        // fetched when Continue is touched.
        Http.Handler = static (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
        Touch("Continue");
        Assert.True(Global.loadingScreen.isVisible);
        // The loading screen must give up by itself while still offline, or the author would be
        // stuck behind it. The link is not forgotten, though: once the server answers, Bob's tour
        // comes without another touch.
        Assert.True(Host.RunUntil(() => !Global.loadingScreen.isVisible, 20));
        Http.Handler = answer;
        Assert.True(Host.RunUntil(() => Station(Bob) is not null, 20));
    }

    /// <summary>
    /// The configuration is changed before Enter, so that the start already goes by it. Host.Run(1)
    /// gives the first requests time; those with a longer delay are still open when this returns.
    /// </summary>
    private void Begin(bool requireLogin, string name = "demo")
    {
        var edition = Load("../../editions/" + name);
        edition.Configuration.clientLoginPassword = "secret";
        edition.Configuration.showOnboardingAtStart = false;
        edition.Configuration.requireLogin = requireLogin;
        Enter(edition);
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        Host.Run(1);
    }

    /// <summary>
    /// Waits until the login view closes or a popup appears, and takes a popup as failure. Slow
    /// answers are fine as long as the whole login stays within 60 seconds.
    /// </summary>
    private static void LogIn(string name)
    {
        Ask(name);
        Assert.True(Host.RunUntil(() => !Global.loginViewController.isVisible || Global.genericPopup.currentlyActive, 60));
        Assert.False(Global.genericPopup.currentlyActive);
    }

    /// <summary>
    /// Fills each text field with the name, so the password is the name too; Answer does not check
    /// it. It returns right after the button, for tests that step in before the login is done.
    /// </summary>
    private static void Ask(string name)
    {
        var view = Global.loginViewController;
        view.ShowLoginViewWithBackButton();
        Host.Run(0.5);
        foreach (var field in view.Node.FindAll<TextField>()) field.SetQuietly(name);
        view.OnLoginButton();
    }

    private void Serve()
    {
        Http.Handler = async (call, _) =>
        {
            // The wait comes before Answer, so session changes when a call is answered, not when
            // it is sent. The cancellation token is ignored, so the handler itself goes on to
            // answer calls that nobody waits for any more.
            if (delay(call) is > 0 and var wait) await Clock.Delay(wait);
            return Answer(call);
        };
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
    }

    private HttpAnswer Answer(HttpCall call)
    {
        session = call.Headers.GetValueOrDefault("Authorization");
        string? text = call.Address.Split("/backend/")[^1] switch
        {
            "sign-in" => $$"""{"token":"for-{{SignedIn(call)}}","login":"{{SignedIn(call)}}"}""",
            "sign-out" => "",
            "codes/Ab-_09" => """{"code":"Ab-_09","login":"bob@x.org"}""",
            "codes/of-ada" => """{"code":"of-ada","login":"ada@x.org"}""",
            "files/zozezizovudDatabase.json" => TourOf("all"),
            var file when file.EndsWith("zozezizovudDatabase.json", StringComparison.Ordinal) => TourOf(Uri.UnescapeDataString(file.Split('/')[^2])),
            _ => null,
        };
        // terms.csv and preferences.json have no case above, so they end here as 404. Tests that
        // slow them down are holding back this answer.
        if (text is null) return new(HttpOutcome.HttpError, 404, [], "nothing", null);
        // A call may ask for its result in a file, which then has to exist before the answer is
        // returned.
        if (call.SaveTo is { } path) File.WriteAllText(path, text);
        return new(HttpOutcome.Success, 200, Encoding.UTF8.GetBytes(text), null, null);
    }

    /// <summary>
    /// Needs a call with a JSON body. A missing login becomes an empty name, which gives the
    /// visitor's token "for-".
    /// </summary>
    private static string SignedIn(HttpCall call) => (string?)JObject.Parse(call.Json!)["login"] ?? "";

    /// <summary>
    /// The first station carries the login as its id and so shows whose tour it is, while 001 and
    /// 002 are the same in each tour.
    /// </summary>
    private static string TourOf(string login) => $$"""{"login":"{{login}}","stations":[{"stationID":"{{login}}"},{"stationID":"001"},{"stationID":"002"}]}""";
}
