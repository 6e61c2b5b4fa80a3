/*
 * Checks who uses the guide, what that persona may do and how an account logs in and out. The
 * current persona and login are static on UserManager, while logging in goes through the manager
 * held by Global.Instance, so those tests call Enter first. LogIn wraps the asynchronous call and
 * moves the host on until it has ended.
 */
namespace Lumavo.Tests.Foundation;

public class UserTests : GuideTest
{
    private const string Login = "ada@lumavo.example", Password = "Twelve ships";

    private static UserManager Users => Global.Instance.userManager;

    [Theory]
    [InlineData(AppFlow.Guided, typeof(Guest))]
    [InlineData(AppFlow.SelfGuided, typeof(Traveller))]
    [InlineData(AppFlow.SelfGuidedWithoutMap, typeof(Traveller))]
    public void The_flow_decides_who_a_newcomer_is(AppFlow flow, Type persona)
    {
        int changes = 0;
        UserManager.OnPersonaChanged += _ => changes++;
        // The handler is already listening, so 0 shows that the first choice of a persona isn't
        // announced; nor is setting the same object again.
        new Node("Global").Add(new Global { settings = new ProjectConfiguration { appFlow = flow } });
        Assert.IsType(persona, UserManager.CurrentPersona);
        Assert.Equal(0, changes);
        UserManager.CurrentPersona = UserManager.CurrentPersona;
        Assert.Equal(0, changes);
        UserManager.CurrentPersona = new Traveller();
        Assert.Equal(1, changes);
    }

    [Fact]
    public void Rights_follow_the_persona()
    {
        Assert.False(new Guest().Can(Access.Map));
        Assert.True(new Traveller().Can(Access.Map));
        Assert.False(new Tarvine().Can(Access.Multipeer));
        Assert.All([Access.EditTools, Access.Timebase, Access.CloudAnchorPlacement, Access.Map], access => Assert.True(new Creator().Can(access)));
        Assert.True(new Guide().Can(Access.Multipeer));
        // Rights don't build on each other: a Guide has Multipeer, while a Creator with all its
        // editing rights hasn't.
        Assert.False(new Creator().Can(Access.Multipeer));
        Assert.All(Enum.GetValues<Access>(), access => Assert.False(new NullPersona().Can(access)));
    }

    [Fact]
    public void An_account_brings_its_persona_back_until_it_logs_out()
    {
        Enter("self-guided");
        int logins = 0;
        Users.OnUserLogin += () => logins++;
        // Blanks at the ends and capitals don't matter: the current login is trimmed and in small
        // letters.
        Assert.True(LogIn(" Ada@Lumavo.example ").IsSuccess);
        Assert.Equal(1, logins);
        Assert.Equal(Login, UserManager.CurrentLogin);
        Assert.IsType<Creator>(UserManager.CurrentPersona);
        UserManager.CurrentPersona = new Guide();

        // A second login without a logout keeps the Guide chosen in between; after the logout the
        // same account is a Creator again.
        Assert.True(LogIn(Login).IsSuccess);
        Assert.IsType<Guide>(UserManager.CurrentPersona);

        _ = Users.Logout(signInAgainAnonymously: true);
        Host.Run(0.5);
        Assert.Null(UserManager.CurrentLogin);
        Assert.Equal("", Global.Instance.firebaseHandler.loggedinUser?.login);
        Assert.True(LogIn(Login).IsSuccess);
        Assert.IsType<Creator>(UserManager.CurrentPersona);
    }

    [Fact]
    public void A_wrong_password_changes_nothing_and_is_answered_with_the_reason()
    {
        Enter("self-guided");
        // The right password is accepted first, so the refusal below comes from the password and
        // not from the name.
        LogIn(Login);
        _ = Users.Logout(signInAgainAnonymously: true);
        Host.Run(0.5);
        var answer = LogIn(Login, "wrong");
        Assert.Equal(UploadDownloadHandlerStatus.PermissionDenied, answer.Status);
        Assert.NotEqual("", answer.Message);
        Assert.False(Users.isLoggedIn);
    }

    [Fact]
    public void A_password_left_in_plain_sight_moves_to_the_protected_store()
    {
        Preferences.Set("LoginPassword", Password);
        Assert.Equal(Password, UserManager.GetAndDecryptPassword());
        Assert.False(Preferences.Has("LoginPassword"));
        // The plain entry is gone, so this second read has to come from the other store.
        Assert.Equal(Password, UserManager.GetAndDecryptPassword());
    }

    [Fact]
    public void Paths_are_allowed_by_their_beginning()
    {
        var users = new UserManager();
        Assert.False(users.CurrentUserHasPermissionForPath(""));
        users.currentUserPrefs = new UserPreferences { allowedContentPaths = ["harbour/"] };
        Assert.True(users.CurrentUserHasPermissionForPath("harbour/ship.png"));
        // Capitals count when the beginnings are compared.
        Assert.False(users.CurrentUserHasPermissionForPath("Harbour/ship.png"));
    }

    private static Outcome LogIn(string name, string password = Password)
    {
        var login = Users.LoginWithUserAndPassword(name, password);
        // Result would block on an unfinished task while the host stands still, so completion has
        // to come first.
        Assert.True(Host.RunUntil(() => login.IsCompleted));
        return login.Result;
    }
}
