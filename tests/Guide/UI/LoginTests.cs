/*
 * Drives the login view as a visitor would and checks when it asks, gives way, refuses or stays.
 * Each case starts in the self-guided tour; the two-string Enter then fills both fields and
 * submits them. A login is complete only when a tour is settled for it, so tests of that gap call
 * BlockTour before Enter and let Receive deliver a tour by hand. The persona, the saved password
 * and the settings view are checked as consequences of logging in and out.
 */
namespace Lumavo.Tests.UI;

public sealed class LoginTests : GuideTest
{
    private const string Name = "ada@lumavo.example";

    public LoginTests() => Enter("self-guided");

    private static Global Global => Global.Instance;
    private static LoginViewController View => Global.loginViewController;

    [Fact]
    public void A_login_without_a_tour_goes_on_with_the_one_at_hand()
    {
        // No tour is put on the backend for this login, so the stations already loaded stay and
        // are counted as its own.
        Enter(Name, "Twelve ships");
        Assert.False(View.isVisible);
        Assert.True(Global.databaseManager.BelongsToLogin(Name));
        Assert.NotEmpty(Global.databaseManager.stations);
    }

    /// <summary>Guests rest until their guide comes.</summary>
    [Theory]
    [InlineData("self-guided", true)]
    [InlineData("guided", false)]
    public void Where_every_tour_has_a_login_it_is_asked_for_on_the_way_to_the_map(string name, bool isAsked)
    {
        Restart(new() { IsDevelopment = true });
        var edition = Load(name);
        // Must be set before the edition is entered, as the question comes on the way to the map.
        edition.Configuration.requireLogin = true;
        Enter(edition);
        Host.Run(3);
        Assert.Equal(isAsked, View.isVisible);
        if (!isAsked) return;
        // Where a login is required, going back must not lead past it.
        View.GoBack();
        Host.Run(1);
        Assert.True(View.isVisible);

        Enter(Name, "Twelve ships");
        Host.Run(1);
        Assert.False(View.isVisible);
        Assert.Single(Global.databaseManager.stations);
        Assert.Single(Global.mapController.stationMarkers);
    }

    [Fact]
    public void A_login_counts_once_its_own_tour_is_there()
    {
        BlockTour();
        Enter(" Ada@Lumavo.example ", "Twelve ships");
        // A tour under another login must not end the wait.
        Receive("somebody@lumavo.example");
        Assert.True(View.isVisible);
        Receive(Name);
        Assert.False(View.isVisible);
        Assert.IsType<Creator>(UserManager.CurrentPersona);

        // Logging out has to clear the stored password as well as the login, or the next start
        // could use it again.
        View.Logout();
        Host.Run(1);
        Assert.Null(UserManager.CurrentLogin);
        Assert.Equal("", UserManager.GetAndDecryptPassword());
    }

    [Fact]
    public void If_its_tour_never_comes_the_login_fails_and_can_be_tried_again()
    {
        BlockTour();
        Enter(Name, "Twelve ships");
        // Enter has already run half a second after submitting, so nothing may be reported at 14.5
        // seconds, while the popup must be there at 16.5.
        Host.Run(14);
        Assert.False(Global.genericPopup.currentlyActive);
        Host.Run(2);
        Assert.True(Global.genericPopup.currentlyActive);
        // A tour that comes after the failure no longer completes the login; the view stays and
        // its fields can be used again.
        Receive(Name);
        Assert.True(View.isVisible);
        Assert.All(View.Node.FindAll<TextField>(), field => Assert.True(field.Interactable));
    }

    /// <summary>Else no shared tour would open any more, and what an author made next would be nobody's.</summary>
    [Theory, InlineData(""), InlineData(Name)]
    public void Whoever_mistypes_a_password_goes_on_as_before(string login)
    {
        const string colleague = "bob@lumavo.example";
        Host.Run(1);
        // The colleague signs in once with this password, so "Ten ships" below is refused as a
        // wrong one.
        Await(Global.firebaseHandler.SignInUserWithEmailAndPasswordAsync(colleague, "Eleven ships"));
        Await(Global.firebaseHandler.SignOut(signInAgainAnonymously: true));
        if (login != "") Enter(login, "Twelve ships");
        Enter(colleague, "Ten ships");
        Assert.True(Global.genericPopup.currentlyActive);
        // With an empty login the user must still exist and carry an empty name: a missing user
        // gives null, which does not equal "". Whoever was there before the mistake is thus signed
        // in again, be it a named login or an anonymous guest.
        Assert.True(Host.RunUntil(() => Global.firebaseHandler.loggedinUser?.login == login, 5));
        Assert.Equal(login, UserManager.CurrentLogin ?? "");
    }

    [Fact]
    public void The_settings_of_an_author_lead_a_group_and_log_out()
    {
        Global.settings.useMultipeerGuideSync = true;
        Global.settingsViewController.Show();
        Host.Run(0.5);
        // Before a login neither entry may appear, even though group sync is switched on.
        Assert.DoesNotContain(SettingsTexts(), text => text is "Lead a group" or "Log out");

        Enter(Name, "Twelve ships");
        Receive(Name);
        Global.settingsViewController.Show();
        Host.Run(0.5);
        Assert.Contains(Name, SettingsTexts());
        Assert.Contains("Your own tour", SettingsTexts());
        // The toggle turns the author into a guide; logging out below must undo that too and leave
        // a traveller.
        Global.settingsViewController.Node.FindNode("Settings.GuideMode")!.Find<ToggleSlider>()!.DoToggle();
        Assert.IsType<Users.Persona.Personas.Guide>(UserManager.CurrentPersona);

        Touch("Log out");
        Host.Run(1);
        Assert.False(Global.settingsViewController.isVisible);
        Assert.True(View.isVisible);
        Assert.All(View.Node.FindAll<TextField>(), field => Assert.Equal("", field.Text));
        Assert.IsType<Traveller>(UserManager.CurrentPersona);
    }

    [Fact]
    public void Whose_saved_login_no_longer_counts_is_asked_for_it_once()
    {
        Enter(Name, "Twelve ships");
        // Replaces the saved password by one that does not belong to the login, so the next start
        // is refused.
        UserManager.SaveLogin(Name, "Eleven ships");
        // The first start shows both the login and a popup. The second shows neither, so the
        // refused login must have been forgotten in between.
        foreach (bool isAsked in (bool[])[true, false])
        {
            Restart(new() { IsDevelopment = true });
            Enter("self-guided");
            Host.Run(2);
            Assert.Equal((isAsked, isAsked), (View.isVisible, Global.genericPopup.currentlyActive));
        }
    }

    /// <summary>The refusal came while the visitor looked through the camera.</summary>
    [Fact]
    public void Whoever_has_logged_in_since_hears_no_more_of_a_refused_login()
    {
        Enter(Name, "Twelve ships");
        Global.userManager.isLoggedIn = false;
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        // Given up in the AR state, where the message has to wait. The login is marked as valid
        // before the map returns, so the message has lost its reason.
        Global.userManager.GiveUpSavedPassword();
        Host.Run(0.1);
        Global.userManager.isLoggedIn = true;
        AppStatus.Instance.appUIState = AppStatus.AppUIState.map;
        Host.Run(0.1);
        // Nobody is logged in again after this, which would bring the message back if it were
        // still waiting for that condition.
        View.Logout();
        Host.Run(1);
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void The_makers_sign_opens_the_settings_above_the_login()
    {
        View.Show(true, showBackButton: false);
        Host.Run(0.5);
        for (int i = 0; i < 3; i++) Pointer.Click(View.Node.FindNode("Lumavo")!);
        Host.Run(0.5);
        Touch("Language");
        Assert.Contains(SettingsTexts(), text => text == "Deutsch");
    }

    [Fact]
    public void One_can_type_at_once_and_Escape_takes_nothing_back()
    {
        View.ShowLoginViewWithBackButton();
        Host.Run(0.5);
        // No field is touched first: the text has to land in the user name because the view opens
        // with that field ready.
        InputFeed.Type("ada");
        // The first Enter only moves on to the password, so nothing is reported yet; the second
        // submits with the password empty and brings the hint.
        Strike(Key.Enter);
        Assert.Null(Missing());
        Strike(Key.Enter);
        Host.Run(0.1);
        Assert.NotNull(Missing());
        InputFeed.Type("Twelve");
        // The first Escape keeps the view and both texts; only the second closes the view.
        Strike(Key.Escape);
        Assert.Equal(["ada", "Twelve"], View.Node.FindAll<TextField>().Select(field => field.Text));
        Assert.True(View.isVisible);
        Strike(Key.Escape);
        Assert.False(View.isVisible);
    }

    [Theory, InlineData(1), InlineData(2)]
    public void On_a_phone_held_across_one_sees_what_one_writes(float letters)
    {
        TakeUp(DeviceProfile.Phone);
        Screen.Hold(ScreenOrientation.LandscapeLeft);
        Enter("self-guided");
        (Device.FontScale, Device.ShowsKeyboard) = (letters, true);
        View.ShowLoginViewWithBackButton();
        Host.Run(1);
        // Submitting empty fields puts the visitor into the first one, which the loop expects to
        // be in editing.
        View.OnLoginButton();
        var fields = View.Node.FindAll<TextField>();
        // Tab leads from the first field to the second, and Shift with Tab back again, so the
        // first is checked both on arrival and on return.
        foreach (var field in (TextField[])[fields[0], fields[1], fields[0]])
        {
            Host.Run(1);
            Assert.True(field.IsEditing);
            var corners = field.Node.Rect.WorldCorners;
            // Y grows upwards: corner 0 is the lower edge, which must clear the keyboard, and
            // corner 2 the upper edge, which must stay on the screen.
            Assert.True(corners[0].Y >= Device.KeyboardHeight && corners[2].Y <= Screen.Height, $"{field.Node.Name} reaches from {corners[0].Y} to {corners[2].Y}");
            if (field == fields[1]) InputFeed.KeyDown(Key.Shift);
            Strike(Key.Tab);
            InputFeed.KeyUp(Key.Shift);
        }
    }

    [Fact]
    public void Whoever_listens_is_led_to_what_is_missing_as_often_as_they_go_on()
    {
        View.ShowLoginViewWithBackButton();
        ScreenReader.IsActive = true;
        Host.Run(1);
        var said = new List<string>();
        Speech.Began += said.Add;
        for (int i = 0; i < 2; i++)
        {
            // Emptied for each round, so the second must speak all three sentences again and not
            // just the button.
            said.Clear();
            ScreenReader.Elements.Find(element => element.Spoken == "Continue, button")!.Select();
            ScreenReader.Press();
            Host.Run(6);
            Assert.Equal(["Continue, button", "User name, text field, empty", "This is still missing."], said);
        }
    }

    [Theory, InlineData(ScreenOrientation.LandscapeLeft), InlineData(ScreenOrientation.Portrait)]
    public void Nothing_behind_the_login_can_be_touched(ScreenOrientation held)
    {
        Screen.Hold(held);
        View.ShowLoginViewWithBackButton();
        Host.Run(0.5);
        // Tries a grid of ten by ten points from 0.05 to 0.95 of the screen. A point that hits
        // nothing gives null and fails just like one that hits something outside the login.
        for (float x = 0.05f; x < 1; x += 0.1f)
        {
            for (float y = 0.05f; y < 1; y += 0.1f)
                Assert.True(Pointer.HitTest(Screen.Size * new System.Numerics.Vector2(x, y))?.IsInside(View.Node), $"At {x:0.00}, {y:0.00}");
        }
    }

    /// <summary>There is a tour, but something lies where it would arrive.</summary>
    private static void BlockTour()
    {
        Files.Write(Path.Combine(Files.DataFolder + "-backend", "files", "guides", Name, DatabaseManager.databaseFileName), "{}");
        // A folder that is not empty stands at the path of the new database file, so the download
        // cannot be put there.
        Directory.CreateDirectory(Path.Combine(DatabaseManager.persistentFilePath + ".new", "in the way"));
    }

    private static IEnumerable<string> SettingsTexts() => Global.settingsViewController.Node.FindAll<TextGraphic>().Select(label => label.Text);

    /// <summary>
    /// Fills both fields without raising their events, then reports the password as finished, which
    /// submits the login. The half second before lets the view open, the one after lets the answer
    /// arrive.
    /// </summary>
    private static void Enter(string name, string password)
    {
        View.ShowLoginViewWithBackButton();
        Host.Run(0.5);
        var fields = View.Node.FindAll<TextField>();
        fields[0].SetQuietly(name);
        fields[1].SetQuietly(password);
        View.OnPasswordFieldDone(password, EditEnd.Done);
        Host.Run(0.5);
    }

    /// <summary>
    /// Null as long as the hint is not on the view.
    /// </summary>
    private static TextGraphic? Missing() => View.Node.FindAll<TextGraphic>().Find(label => label.Text == "This is still missing.");

    private static void Strike(Key key)
    {
        InputFeed.KeyDown(key);
        InputFeed.KeyUp(key);
        Host.Run(0.5);
    }

    /// <summary>
    /// Hands over a tour of one scene and one station as if it had just arrived. The login written
    /// into it decides whether a waiting login view accepts it.
    /// </summary>
    private static void Receive(string login)
    {
        var scene = new SceneRecord { sceneID = "001" };
        Global.databaseManager.LoadFromParsedJSON(new()
        {
            login = login,
            scenes = { scene },
            stations = { new() { stationIDInt = 1, stationID = "001", scenes = { scene } } },
        });
        Host.Run(0.5);
    }
}
