using System.Security.Cryptography;

namespace Lumavo.Users.TourSharing;

/// <summary>An author's tour is passed on by a short code: finds the code of a login, and brings the tour of a code.</summary>
public static class UserCodeShareHandler
{
    private const int CodeLength = 6;
    private const string Letters = "_-0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

    static UserCodeShareHandler() => Host.OnReset(() => CurrentUserCode = null);

    /// <summary>The last one known to belong to whoever is signed in.</summary>
    public static string? CurrentUserCode { get; private set; }

    private static Global Global => Global.Instance;
    private static FirebaseHandler Backend => Global.firebaseHandler;

    public static async Task<UserCode> GetUserCodeForCurrentUser()
    {
        if (UserManager.CurrentLogin is not { } login) return new(Results.NotFound);
        var answer = await Backend.LookupUserCode(login);
        if (answer.results == Results.Success && login == UserManager.CurrentLogin) CurrentUserCode = answer.code;
        return answer;
    }

    public static Task<UserCode> GetUserCodeForLogin(string login) => Backend.LookupUserCode(login);

    public static async Task<UserCode> GenerateNewUserCode()
    {
        if (UserManager.CurrentLogin is not { } login) return new(Results.NotLoggedIn);
        string code;
        Results isTaken;
        do
        {
            code = RandomNumberGenerator.GetString(Letters, CodeLength);
            (isTaken, _) = await Backend.ResolveUserCode(code);
        }
        while (isTaken == Results.Success);
        // It would take the place of the code that whoever has come meanwhile has passed on.
        if (isTaken != Results.NotFound || login != UserManager.CurrentLogin) return new(Results.Failure);

        var stored = await Backend.StoreUserCode(code);
        if (stored != Results.Success) return new(stored);
        if (login == UserManager.CurrentLogin) CurrentUserCode = code;
        return new(Results.Success, code);
    }

    public static async Task<Results> LoadDatabaseFromUserCode(string userCode) => await Open(userCode) ?? Results.Failure;

    /// <summary>
    /// An author is asked first whether to log out for somebody else's tour; their own comes as at a login. None for whoever stays, has
    /// logged in by the time that the tour comes, or no longer wants it.
    /// </summary>
    internal static async Task<Results?> Open(string userCode, Func<bool>? isStillWanted = null)
    {
        bool isOwn = await GetUserCodeForCurrentUser() is { results: Results.Success, code: { } own } && own == userCode;
        var (results, login) = isOwn ? (Results.Success, UserManager.CurrentLogin) : await Backend.ResolveUserCode(userCode);
        if (results == Results.Success && string.IsNullOrEmpty(login)) results = Results.NotFound;
        if (results != Results.Success) return results;
        if (isStillWanted?.Invoke() == false) return null;
        if (!isOwn && UserManager.CurrentAuthor is not null)
        {
            // Nobody need leave for a tour that is gone.
            if (await Backend.LookForTour(login) == Results.NotFound) return Results.NotFound;
            if (!await LogsOut()) return null;
            if (!Backend.isFirebaseLoggedIn) return Results.Failure;
        }
        var (persona, asker) = (UserManager.CurrentPersona, UserManager.CurrentLogin);
        if (!isOwn) UserManager.CurrentPersona = new Traveller();
        if (await Global.databaseManager.DownloadDatabaseFromLogin(login)) return Results.Success;
        // A code stays when its author's tour is taken off the server; asking again won't bring that back.
        bool isGone = await Backend.LookForTour(login) == Results.NotFound;
        if (asker != UserManager.CurrentLogin) return null;
        // Or no guide would find them any more.
        if (isGone && persona is Guest) UserManager.CurrentPersona = persona;
        return isGone ? Results.NotFound : Results.Failure;
    }

    internal static void ForgetCode() => CurrentUserCode = null;

    /// <summary>
    /// The author has left at once, however long the server takes to let a visitor in. False for whoever stays, or has come meanwhile.
    /// </summary>
    private static async Task<bool> LogsOut()
    {
        const string terms = "Share.CodeTriggeredWhilstLoggedIn";
        if (!await ContentPopups.Ask(terms + ".Title", terms + ".Message", "Button.Continue", "Button.Close")) return false;
        UserManager.ForgetLogin();
        Global.userManager.Logout(signInAgainAnonymously: false).Forget();
        UserManager.CurrentPersona = new Traveller();
        await Backend.LetVisitorIn();
        return UserManager.CurrentAuthor is null;
    }
}
