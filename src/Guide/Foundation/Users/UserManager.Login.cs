using Newtonsoft.Json;

namespace Lumavo.Users;

public sealed partial class UserManager
{
    private const string UserNameKey = "LoginUsername";
    private const string PasswordKey = "LoginPassword";
    private const string LocalPreferences = "currentUserPrefs.json";

    private static FirebaseHandler Backend => Global.Instance.firebaseHandler;

    /// <summary>The name that goes with the saved password, or "" when there is none.</summary>
    internal static string SavedName => Preferences.GetText(UserNameKey);

    /// <summary>The saved password, or "" when there is none.</summary>
    public static string GetAndDecryptPassword()
    {
        // Earlier versions kept it in plain sight.
        string plain = Preferences.GetText(PasswordKey);
        if (plain.Length > 0)
        {
            ProtectedStore.Set(PasswordKey, plain);
            Preferences.Delete(PasswordKey);
            Preferences.Save();
        }
        return ProtectedStore.Get(PasswordKey) ?? "";
    }

    internal static void SaveLogin(string username, string password)
    {
        Preferences.Set(UserNameKey, username);
        ProtectedStore.Set(PasswordKey, password);
        Preferences.Save();
    }

    /// <summary>Nor does it let anybody in if it is being tried just now.</summary>
    internal static void ForgetLogin()
    {
        Backend.TurnAway();
        ProtectedStore.Delete(PasswordKey);
        foreach (string key in (string[])[UserNameKey, PasswordKey, DeepLinkManager.StoredLink]) Preferences.Delete(key);
        Preferences.Save();
    }

    /// <summary>
    /// Signs in at the backend. The answer comes once the account is accepted; its tour follows, and is announced as
    /// every change of the database is.
    /// </summary>
    public async Task<Outcome> LoginWithUserAndPassword(string username, string password)
    {
        username = username.Trim().ToLowerInvariant();
        var answer = await Backend.SignInUserWithEmailAndPasswordAsync(username, password);
        if (!answer.IsSuccess) return answer;
        if (!await Backend.KeepsTurn(DownloadUserPreferences(username)) || Backend.loggedinUser?.login != username) return FirebaseHandler.Overtaken;

        bool wentOnAlone = isLoggedIn;
        SaveLogin(username, password);
        if (!wentOnAlone) Welcome(username);
        (IsVisitors(username) ? Backend.BringVisitorsTour(username) : Backend.BringAuthorsTour(username)).Forget();
        return Outcome.Success;
    }

    /// <summary>None unless both name and password are saved.</summary>
    public async Task<Outcome?> TryLoginWithSavedCredentials()
    {
        string username = SavedName, password = GetAndDecryptPassword();
        return username.Length > 0 && password.Length > 0 ? await LoginWithUserAndPassword(username, password) : null;
    }

    /// <summary>It isn't tried again, so whoever it was is told once. Visitors have never heard of the login that they share.</summary>
    internal void GiveUpSavedPassword()
    {
        ProtectedStore.Delete(PasswordKey);
        if (!IsVisitors(SavedName)) OnSavedLoginRefused.Raise();
    }

    /// <summary>Without a connection nobody can be asked; an author works on, with the plainest rights.</summary>
    internal void GoOnWithSavedLogin()
    {
        string username = SavedName.Trim().ToLowerInvariant();
        currentUserPrefs = new() { userEmail = username };
        Welcome(username);
    }

    private void Welcome(string username)
    {
        isLoggedIn = true;
        CurrentPersona = PersonaOf(username);
        OnUserLogin.Raise();
    }

    /// <summary>Keeps the persona: the caller chooses the next one.</summary>
    public async Task Logout(bool signInAgainAnonymously)
    {
        if (currentUserPrefs is not null)
        {
            Preferences.Delete(PersonaKeyPrefix + currentUserPrefs.userEmail);
            Preferences.Save();
        }
        isLoggedIn = false;
        currentUserPrefs = null;
        var signedOut = Backend.SignOut(signInAgainAnonymously);
        OnUserLogout.Raise();

        if (await signedOut) await Backend.BringVisitorsTour("");
    }

    /// <summary>Without a file of their own, users have the plainest rights. What comes late is nobody's.</summary>
    public async Task DownloadUserPreferences(string username)
    {
        int turn = Backend.Turn;
        var outcome = await Backend.DownloadToFile(DatabaseManager.GetDatabaseRemotePath(username) + BackendRights.Preferences, LocalPreferences);
        Logger.LogToUI(Logger.LogType.Logic, outcome.IsSuccess ? "Downloaded User Preferences" : "Failed to download User Preferences");
        var preferences = (outcome.IsSuccess ? await ReadPreferences() : null) ?? new UserPreferences();
        preferences.userEmail = username;
        if (turn == Backend.Turn) currentUserPrefs = preferences;
    }

    private static async Task<UserPreferences?> ReadPreferences()
    {
        string text = await Work.Run(() => File.ReadAllText(Path.Combine(Files.DataFolder, LocalPreferences)));
        try
        {
            return Json.Read<UserPreferences>(text);
        }
        catch (JsonException error)
        {
            Log.Warning($"The user's preferences can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>A login is an author's, unless all visitors of the edition share it.</summary>
    private static Persona.Persona PersonaOf(string username)
    {
        if (IsVisitors(username)) return new Traveller();
        return StoredPersona.Create(Preferences.GetText(PersonaKeyPrefix + username)) ?? new Creator();
    }

    internal static bool IsVisitors(string username) => Global.Instance.settings.clientLoginName.ToLowerInvariant() == username.ToLowerInvariant();
}
