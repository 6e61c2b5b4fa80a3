/*
 * Builds a small node tree with the managers that content code reaches through Global, so derived
 * tests need not load the main scene. The database, backend and user objects are the same
 * instances that Global holds, so a change made through a field or through LogIn is seen by the
 * code under test.
 */
namespace Lumavo.Tests.Content;

/// <summary>The content room of an edition, without the rest of the main scene.</summary>
public abstract class ContentTest : GuideTest
{
    protected readonly ProjectConfiguration Settings = new() { projectName = "demo", appFlow = AppFlow.SelfGuided };
    protected readonly DatabaseManager Database = new();
    protected readonly FirebaseHandler Backend = new();
    private readonly UserManager users = new();

    protected ContentTest(HostMode mode = HostMode.Headless) : base(mode)
    {
        var root = new Node("Main");
        Theme.Use(Edition.Load("demo").Configuration.theme!);
        // Empties the shared list of folders; a derived test adds the ones it needs after this
        // constructor has run.
        Resources.Folders.Clear();
        var global = root.Add(new Global
        {
            settings = Settings, databaseManager = Database, firebaseHandler = Backend,
            userManager = users, contentManager = new(), previewPanelController = new(), uiManager = new(),
        });
        global.genericPopup = PopupWindow.Build(root, global.iconRepository);
        global.infoOverlay = InfoOverlay.Build(root);
        root.Add(users);
        root.Add(Backend);
        Localisation.Sources.Add(new TermSource("Terms") { Languages = { new Language("English", "en") } });
    }

    /// <summary>
    /// Signs in at the backend first and then sets the user state by hand, with the login doubling
    /// as the email.
    /// </summary>
    protected void LogIn(string login)
    {
        LeaveTestRunner();
        Await(Backend.SignInUserWithEmailAndPasswordAsync(login, "secret"));
        users.currentUserPrefs = new() { userEmail = login };
        users.isLoggedIn = true;
    }

    /// <summary>
    /// Resets only the user state; the backend is not told.
    /// </summary>
    protected void LogOut()
    {
        users.isLoggedIn = false;
        users.currentUserPrefs = null;
    }

    protected static string InData(string name) => Path.Combine(Files.DataFolder, name);
}
