using System.Text;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Content;

/// <summary>Several people, one after the other, with one device on a slow network.</summary>
public sealed class TakingTurnsTests : StationTest
{
    private const string Ada = "ada@x.org", Bob = "bob@x.org";

    /// <summary>Whose session came with the last request.</summary>
    private string? session;

    private Func<HttpCall, double> delay = static _ => 0;

    public TakingTurnsTests()
    {
        Http.Handler = async (call, _) =>
        {
            if (delay(call) is > 0 and var wait) await Clock.Delay(wait);
            return Answer(call);
        };
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
    }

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
        Host.Run(1);
        LogIn(Bob);
        Host.Run(40);
        Assert.Equal(Bob, UserManager.CurrentLogin);
        Assert.NotNull(Station(Bob));
        Assert.IsType<Creator>(UserManager.CurrentPersona);
        Await(Global.firebaseHandler.LookForTour(null));
        Assert.Equal($"Bearer {Bob}", session);
    }

    [Theory, InlineData("/sign-out"), InlineData("/sign-in")]
    public void Whoever_went_back_while_their_login_was_on_its_way_takes_nobodys_place(string slow)
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        delay = call => call.Address.EndsWith(slow, StringComparison.Ordinal) ? 8 : 0;
        TryToLogIn(Ada);
        Host.Run(4);
        Global.loginViewController.Hide();
        Host.Run(1);
        LogIn(Bob);
        Assert.False(Host.RunUntil(() => UserManager.CurrentLogin != Bob || Station(Bob) is null || Global.genericPopup.currentlyActive, 20));
    }

    [Fact]
    public void Clearing_everything_takes_nothing_from_who_logs_in_next()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        delay = static call => call.Address.EndsWith("/sign-out", StringComparison.Ordinal) ? 8 : 0;
        Global.settingsViewController.ClearCache();
        Host.Run(0.5);
        Touch("Yes");
        Host.Run(3);
        Touch("Okay");
        LogIn(Bob);
        Host.Run(20);
        Assert.Equal((Bob, Bob), (UserManager.CurrentLogin, UserManager.SavedName));
        Assert.IsType<Creator>(UserManager.CurrentPersona);
    }

    [Fact]
    public void Whoever_follows_an_author_is_a_visitor_though_no_server_answers()
    {
        Begin(requireLogin: false);
        LogIn(Ada);
        Http.Handler = static (_, _) => Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
        Global.settingsViewController.OnLogoutButton();
        Assert.True(Host.RunUntil(() => UserManager.CurrentPersona is Traveller, 60));
    }

    /// <summary>It was still being tried when its author logged out.</summary>
    [Theory, InlineData("/sign-in"), InlineData("ada%40x.org/preferences.json")]
    public void A_saved_login_that_is_accepted_late_lets_nobody_in(string slow)
    {
        UserManager.SaveLogin(Ada, "secret");
        bool isDown = true;
        delay = call => call.Address.EndsWith(slow, StringComparison.Ordinal) ? 8 : 0;
        var answer = Http.Handler!;
        Http.Handler = (call, token) => isDown ? Task.FromResult(new HttpAnswer(HttpOutcome.HttpError, 503, [], "busy", null)) : answer(call, token);
        Begin(requireLogin: false);
        Assert.True(Host.RunUntil(() => UserManager.CurrentLogin == Ada, 60));
        isDown = false;
        Host.Run(7);

        Global.settingsViewController.OnLogoutButton();
        Host.Run(1);
        delay = static _ => 0;
        LogIn(Bob);
        Assert.False(Host.RunUntil(() => (UserManager.CurrentLogin, UserManager.SavedName, Station(Bob) is null) != (Bob, Bob, false), 20));
    }

    /// <summary>It is opened once more at each start, and the server is slow to tell whose tour it is.</summary>
    [Fact]
    public void Nobody_is_asked_about_the_link_of_the_visitor_before_them()
    {
        Preferences.Set("deeplinkURL", "lumavo://join?Ab-_09");
        delay = static call => call.Address.EndsWith("/codes/Ab-_09", StringComparison.Ordinal) ? 8 : 0;
        Begin(requireLogin: false);
        LogIn(Bob);
        Assert.False(Host.RunUntil(() => Global.genericPopup.currentlyActive || Station(Bob) is null, 20));
    }

    private void Begin(bool requireLogin)
    {
        var edition = Load("../../editions/demo");
        edition.Configuration.requireLogin = requireLogin;
        Enter(edition);
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        Host.Run(1);
    }

    private static void TryToLogIn(string name)
    {
        var view = Global.loginViewController;
        view.ShowLoginViewWithBackButton();
        Host.Run(0.5);
        foreach (var field in view.Node.FindAll<TextField>()) field.SetQuietly(name);
        view.OnLoginButton();
    }

    private static void LogIn(string name)
    {
        TryToLogIn(name);
        Assert.True(Host.RunUntil(() => !Global.loginViewController.isVisible || Global.genericPopup.currentlyActive, 60));
        Assert.False(Global.genericPopup.currentlyActive);
    }

    private HttpAnswer Answer(HttpCall call)
    {
        session = call.Headers.GetValueOrDefault("Authorization");
        string? text = call.Address.Split("/backend/")[^1] switch
        {
            "sign-in" => $$"""{"token":"{{(SignedIn(call) is "" ? "visitor" : SignedIn(call))}}","login":"{{SignedIn(call)}}"}""",
            "sign-out" => "",
            "codes/Ab-_09" => $$"""{"code":"Ab-_09","login":"{{Ada}}"}""",
            "files/zozezizovudDatabase.json" => TourOf("all"),
            var file when file.EndsWith("zozezizovudDatabase.json", StringComparison.Ordinal) => TourOf(Uri.UnescapeDataString(file.Split('/')[^2])),
            _ => null,
        };
        if (text is null) return new(HttpOutcome.HttpError, 404, [], "nothing", null);
        if (call.SaveTo is { } path) File.WriteAllText(path, text);
        return new(HttpOutcome.Success, 200, Encoding.UTF8.GetBytes(text), null, null);
    }

    private static string SignedIn(HttpCall call) => (string?)JObject.Parse(call.Json!)["login"] ?? "";

    private static string TourOf(string login) => $$"""{"login":"{{login}}","stations":[{"stationID":"{{login}}"}]}""";
}
