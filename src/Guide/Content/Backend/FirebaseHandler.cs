namespace Lumavo.Network;

/// <summary>
/// The one door to the backend: remote files, sign-in, user codes and events. Without a configured server this device
/// keeps all of it itself.
/// </summary>
public sealed partial class FirebaseHandler : Singleton<FirebaseHandler>
{
    private const double SignInPause = 5, ShortPause = 1, LongestSignIn = 15;

    private IBackend? backend;
    private CancellationTokenSource? cancellationTokenSource;
    private int transfers;

    /// <summary>What was here when the tour of all was due last. It still is as long as nothing else has come.</summary>
    private DataRoot? tourToReplace;

    /// <summary>Also a visitor without an account.</summary>
    public BackendUser? loggedinUser { get; private set; }

    public bool isFirebaseLoggedIn => loggedinUser != null;

    public bool operationInProgress => transfers > 0;

    /// <summary>Grows whenever somebody comes or goes, or only tries to. What goes on after a wait compares it first, or it would reach whoever comes next.</summary>
    internal int Turn { get; private set; }

    /// <summary>What is sent leaves this device.</summary>
    internal bool HasServer => Backend is ServerBackend;

    private IBackend Backend => backend ??= ContentServer.AccountsOrigin is { } origin ? new ServerBackend(origin) : new DeviceBackend();

    /// <summary>What nobody has asked for comes later: somebody stands in a scene, reads a story or follows a guide, or the tour of a link is on its way.</summary>
    private static bool HasToWait =>
        AppStatus.IsInCamera || Global.Instance.previewPanelController.HasStoryToClose || DeepLinkManager.IsTourComing || GroupRole.IsLed;

    internal static Outcome Overtaken => Outcome.Failure(UploadDownloadHandlerStatus.GenericError, "Somebody else signed in meanwhile");

    /// <summary>Copies a remote file into this device's data folder. It bears its name only when it is complete.</summary>
    public Task<Outcome> DownloadToFile(string fromFileName, string toFileName) =>
        Transfer(toFileName, (path, token) => Backend.Download(fromFileName.TrimStart('/'), path, token));

    internal Task<Results> LookFor(string fileName) => Backend.LookFor(fileName.TrimStart('/'));

    /// <summary>Whether there is a tour of this login (none: of whoever is logged in); blank stands for the tour of all.</summary>
    internal Task<Results> LookForTour(string? login) => LookFor(DatabaseManager.GetDatabaseRemotePath(login) + DatabaseManager.databaseFileName);

    /// <summary>Copies a file of this device's data folder to the backend and replaces what is there.</summary>
    public Task<Outcome> UploadFromFile(string fromFileName, string toFileName) =>
        Transfer(fromFileName, (path, token) => Backend.Upload(path, toFileName.TrimStart('/'), token));

    /// <summary>The same where other devices write, too: fails if something else lies there than this device's copy, or anything if it has none.</summary>
    internal Task<Outcome> ReplaceFromFile(string fromFileName, string toFileName, string? copyName) =>
        Transfer(fromFileName, (path, token) =>
            Backend.Replace(path, toFileName.TrimStart('/'), copyName == null ? null : Path.Combine(Files.DataFolder, copyName), token));

    /// <summary>The sheet with the texts that authors send.</summary>
    internal string TermSheetAddress => Backend.TermSheetAddress;

    /// <summary>Sends texts of whoever is signed in; replacing, the sheet holds all that they have.</summary>
    internal Task<Outcome> UploadTerms(string sheet, bool replace) => Backend.SendTerms(sheet, replace);

    public void CancelOperation()
    {
        if (!operationInProgress || cancellationTokenSource is not { } source) return;
        Logger.LogToConsole("*** Cancelling operation *** ...");
        cancellationTokenSource = null;
        source.Cancel();
    }

    public Task<UserCode> LookupUserCode(string login) => Backend.LookupUserCode(login);

    public Task<(Results Results, string? Login)> ResolveUserCode(string code) => Backend.ResolveUserCode(code);

    /// <summary>For whoever is signed in; replaces their previous code.</summary>
    public Task<Results> StoreUserCode(string code) =>
        loggedinUser is { login: not "" } ? Backend.StoreUserCode(code) : Task.FromResult(Results.NotLoggedIn);

    /// <summary>
    /// Signs in: with the edition's client login if it has one, else with the saved login if asked to, and as a visitor
    /// when there is none or it is refused. A visitor then gets the tour of all. While nobody answers, whoever was let in
    /// before goes on with what the device holds.
    /// </summary>
    public async Task SignIn(bool tryWithSavedCredentials)
    {
        bool isClient = SaveClientLogin();
        var users = Global.Instance.userManager;
        var trying = isClient || tryWithSavedCredentials ? users.TryLoginWithSavedCredentials() : Task.FromResult<Outcome?>(null);
        if (!await KeepsTurn(trying)) return;
        var answer = await trying;
        if (IsUnanswered(answer, isClient))
        {
            users.GoOnWithSavedLogin();
            KeepTrying(users, isClient).Forget();
            return;
        }
        if (answer is { IsSuccess: false }) users.GiveUpSavedPassword();
        if (loggedinUser is { login: not "" }) return;
        tourToReplace = Global.Instance.databaseManager.dataRoot;
        if (await SignInAnonymouslyAsync()) await BringVisitorsTour("");
    }

    /// <summary>After an author has left. A server that keeps them waiting lets them in later.</summary>
    internal Task LetVisitorIn() => Task.WhenAny(SignIn(tryWithSavedCredentials: false), Clock.Delay(LongestSignIn));

    /// <summary>After a login that failed. The tour of all may have been on its way before, or not yet asked for.</summary>
    internal async Task LetVisitorInAgain()
    {
        if (!await SignOut(signInAgainAnonymously: true)) return;
        var database = Global.Instance.databaseManager;
        bool isDue = tourToReplace == database.dataRoot || database.Unsent.KnownCopies.Count == 0;
        if (isDue) await BringVisitorsTour("");
    }

    /// <summary>
    /// Fetches the tour of visitors, who haven't asked for it. So nobody loses a scene or a story for it, or the tour of a link: it comes
    /// when they are back, or when the link has led nowhere, and the caller doesn't wait for that.
    /// </summary>
    internal async Task BringVisitorsTour(string login)
    {
        if (DeepLinkManager.HasTour && !DeepLinkManager.IsTourComing) return;
        var database = Global.Instance.databaseManager;
        var (turn, tour) = (Turn, tourToReplace = database.dataRoot);
        var result = HasToWait ? Results.Failure : await database.BringDatabase(login, () => turn != Turn || HasToWait);
        if (result == Results.Failure && turn == Turn) BringLater(login, turn, tour).Forget();
    }

    /// <summary>The same for authors, who wait for theirs: at once, or when the server is back. Till then they have the tour of whoever was here before.</summary>
    internal async Task BringAuthorsTour(string login)
    {
        var database = Global.Instance.databaseManager;
        int turn = Turn;
        var result = await database.BringDatabase(login, () => turn != Turn);
        if (result == Results.Failure && turn == Turn) BringLater(login, turn, database.dataRoot).Forget();
    }

    /// <summary>Fails also for whom somebody else has overtaken meanwhile.</summary>
    public async Task<Outcome> SignInUserWithEmailAndPasswordAsync(string email, string password)
    {
        int turn = ++Turn;
        var answer = await Backend.SignIn(email, password);
        if (turn != Turn) return Overtaken;
        if (answer.Result is { } user) loggedinUser = user;
        return answer;
    }

    /// <summary>Answers whether a visitor is signed in again.</summary>
    public async Task<bool> SignOut(bool signInAgainAnonymously)
    {
        int turn = ++Turn;
        loggedinUser = null;
        await Backend.SignOut();
        return signInAgainAnonymously && turn == Turn && await SignInAnonymouslyAsync();
    }

    /// <summary>Whoever is still waiting for an answer isn't let in any more.</summary>
    internal void TurnAway() => Turn++;

    /// <summary>Waits for what has just begun. Whether nobody else has come or gone by then.</summary>
    internal async Task<bool> KeepsTurn(Task begun)
    {
        int turn = Turn;
        await begun;
        return turn == Turn;
    }

    /// <summary>Unless somebody has logged in by then, or something else has brought a tour. Meanwhile the server may come and go.</summary>
    private async Task BringLater(string login, int turn, DataRoot tour)
    {
        // It has just broken off, or its server was too busy.
        if (!HasToWait) await Clock.Delay(SignInPause, real: true, Alive);
        for (bool isAnswered = false; !isAnswered;)
        {
            while (HasToWait) await Clock.Delay(ShortPause, real: true, Alive);
            isAnswered = await LookForTour(login) != Results.Failure;
            if (IsDestroyed || turn != Turn || tour != Global.Instance.databaseManager.dataRoot) return;
            if (!isAnswered) await Clock.Delay(SignInPause, real: true, Alive);
        }
        await BringVisitorsTour(login);
    }

    /// <summary>Until the saved login is let in or refused, or somebody does something else.</summary>
    private async Task KeepTrying(UserManager users, bool isClient)
    {
        for (Outcome? answer = null; answer == null || IsUnanswered(answer, isClient);)
        {
            if (!await KeepsTurn(Clock.Delay(SignInPause, real: true)) || IsDestroyed) return;
            var trying = users.TryLoginWithSavedCredentials();
            if (!await KeepsTurn(trying)) return;
            answer = await trying;
            if (answer is { IsSuccess: true } or null) return;
        }
        users.GiveUpSavedPassword();
        await users.Logout(signInAgainAnonymously: true);
    }

    /// <summary>
    /// Nobody said no: there was no connection, or something stood in the way. That there are no accounts can be true only for the
    /// edition's own login; whoever else has a saved one was let in before, and "not found" is a proxy's or a network's word.
    /// </summary>
    private static bool IsUnanswered(Outcome? answer, bool isClient) => answer is { IsSuccess: false, Status: not UploadDownloadHandlerStatus.PermissionDenied }
        && !(isClient && answer.Status == UploadDownloadHandlerStatus.NotFound);

    /// <summary>Tries until the backend answers. False when somebody else signed in meanwhile.</summary>
    private async Task<bool> SignInAnonymouslyAsync()
    {
        int turn = ++Turn;
        while (turn == Turn && !IsDestroyed)
        {
            var answer = await Backend.SignIn(null, null);
            if (turn != Turn) return false;
            if (answer.Result is { } user)
            {
                loggedinUser = user;
                return true;
            }
            Logger.LogToUI(Logger.LogType.Logic, $"Can't sign in yet: {answer.Message}");
            // Nobody has accounts there, and asking again won't change that.
            if (answer.Status == UploadDownloadHandlerStatus.NotFound) return false;
            await Clock.Delay(SignInPause, real: true);
        }
        return false;
    }

    /// <summary>Some editions sign all their visitors in with a login of their own.</summary>
    private static bool SaveClientLogin()
    {
        var settings = Global.Instance.settings;
        if (!settings.autoLoginWithClientCredentialsIfSupported || !settings.SignsVisitorsIn) return false;
        UserManager.SaveLogin(settings.clientLoginName, settings.clientLoginPassword);
        return true;
    }

    private async Task<Outcome> Transfer(string localName, Func<string, CancellationToken, Task<Outcome>> transfer)
    {
        if (ToPath(localName) is not { } path)
            return Outcome.Failure(UploadDownloadHandlerStatus.ParameterError, $"\"{localName}\" is no file of this device");
        Exception? offline = null;
        if (!Global.TestNetworkConnectivity(error => offline = error)) return new(UploadDownloadHandlerStatus.ConnectionError, offline);

        transfers++;
        cancellationTokenSource ??= new();
        try
        {
            return await transfer(path, cancellationTokenSource.Token);
        }
        catch (OperationCanceledException error)
        {
            return new(UploadDownloadHandlerStatus.GenericError, error);
        }
        finally
        {
            transfers--;
        }
    }

    /// <summary>Only files below the data folder can be meant, however they are named.</summary>
    private static string? ToPath(string name)
    {
        if (Uri.TryCreate(name, UriKind.Absolute, out var address) && address.IsFile) name = address.LocalPath;
        string folder = Path.GetFullPath(Files.DataFolder);
        string path = Path.GetFullPath(name, folder);
        return Path.GetRelativePath(folder, path) is var relative && Files.Inside(folder, relative.Replace('\\', '/')) != null ? path : null;
    }
}
