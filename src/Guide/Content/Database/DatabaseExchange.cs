using System.Collections.Immutable;

namespace Lumavo.General.Database;

using TermTexts = ImmutableDictionary<string, ImmutableDictionary<string, string>?>;

/// <summary>Brings databases from the server and sends the author's own there, keeping a copy of all that it replaces.</summary>
internal sealed class DatabaseExchange(DatabaseManager database)
{
    private const string FileName = DatabaseManager.databaseFileName;
    private const int MostBackupFailures = 5, MostUploadFailures = 6;
    private const double Pause = 1;

    private readonly Turnstile downloads = new(), uploads = new();
    private readonly ShortQueue loginRequests = new(size: 3);
    private Task<bool>? replacing;

    private static FirebaseHandler Backend => Global.Instance.firebaseHandler;

    private static ProjectConfiguration Settings => Global.Instance.settings;

    private static bool IsLoggedIn => UserManager.CurrentLogin != null;

    private static bool MayDownload =>
        !Settings.requireLogin || Settings.allowCopyingDBIfNotLoggedIn || IsLoggedIn;

    /// <summary>
    /// Saves the database and sends it to the folder of the login, its texts first; what was there before stays beside it.
    /// If another device has sent something since this one looked, its author decides which of the two it shall be.
    /// Answers whether the server has it all.
    /// </summary>
    public async Task<bool> Upload(bool allowNotLoggedIn)
    {
        if (Settings.requireLogin && !allowNotLoggedIn && !IsLoggedIn) return false;
        var (hasAuthorLeft, tour) = (Leaving(), database.Unsent.Id);
        return await uploads.Run(async () =>
        {
            bool hasTexts = false;
            for (int failures = 1; ; failures++)
            {
                var (copy, kept) = await KeepRemoteCopy();
                if (HasLeft() || (copy != null && await IsWantedInstead(copy))) return false;
                // Whoever has just refused another tour sends them once more, and so does who finds the server without one.
                hasTexts &= copy != null && database.Unsent.Refused == null;
                var texts = !kept.IsSuccess ? kept : hasTexts ? Outcome.Success : await SendTexts();
                hasTexts = texts.IsSuccess;
                if (HasLeft()) return false;
                // A server that takes no texts won't take them a second later. The tour is worth sending all the same.
                bool staysHere = kept.IsSuccess && texts.Status is UploadDownloadHandlerStatus.NotFound or UploadDownloadHandlerStatus.PermissionDenied;
                var sent = texts.IsSuccess || staysHere ? await SendTour(copy) : texts;
                if (sent.IsSuccess && staysHere) ContentPopups.ShowError("Popup.Error.CantSendTexts", texts.Message);
                if (sent.IsSuccess) return !staysHere;
                if (HasLeft()) return false;

                if (sent.Status == UploadDownloadHandlerStatus.Timeout || failures >= (kept.IsSuccess ? MostUploadFailures : MostBackupFailures))
                {
                    GiveUp(sent, kept.IsSuccess);
                    return false;
                }
                if (kept.IsSuccess) Logger.LogToConsole($"Upload failed, trying again in 1 second ({failures}/{MostUploadFailures - 1})");
                await Clock.Delay(Pause);
            }
        });

        // Whoever logs out meanwhile takes the tour along. Nobody has asked to send what is here then.
        bool HasLeft() => hasAuthorLeft() || database.Unsent.Id != tour;
    }

    /// <summary>Fetches the database of a login; none stands for whoever is logged in.</summary>
    public async Task<Outcome> Download(string? login, bool compareWithExisting)
    {
        if (!MayDownload) return Outcome.Failure(UploadDownloadHandlerStatus.PermissionDenied, "Not logged in but login is required");
        var hasLeft = Leaving();
        return await downloads.Run(async () =>
        {
            string owner = OwnerOf(login);
            var (fetched, outcome) = await Fetch(owner);
            if (hasLeft()) return FirebaseHandler.Overtaken;
            if (fetched == null) return database.HoldsUnsentWorkOf(owner) || await UseCache(owner, outcome) ? Outcome.Success : outcome;

            Logger.LogToUI(Logger.LogType.Logic, "Downloaded tour database");
            bool isCompared = compareWithExisting && File.Exists(DatabaseManager.persistentFilePath);
            if (isCompared && !database.HoldsUnsentWorkOf(owner)) await Offer(fetched);
            else await Take(fetched);
            return Outcome.Success;
        });
    }

    /// <summary>
    /// Fetches the database of a login and uses it, unless it would have to wait by then. "Not found" when there is none that could be used;
    /// any other failure may pass.
    /// </summary>
    public async Task<Results> DownloadFromLogin(string? login, Func<bool>? hasToWait)
    {
        var hasLeft = Leaving();
        // Newer requests made this one needless.
        if (!await loginRequests.Enter()) return Results.Failure;
        if (login == "" && !IsLoggedIn && Settings.KeepsToursForLogins)
        {
            loginRequests.Leave();
            return Results.NotFound;
        }
        // The tour's names come with it, not after it, unless the server has no time for them until then.
        var names = RecordTerms.Download();
        var result = Results.Failure;
        try { result = await downloads.Run(() => FetchAndUse(OwnerOf(login), () => hasLeft() || hasToWait?.Invoke() == true)); }
        finally { Timers.After(Pause, loginRequests.Leave); }
        bool isThere = result == Results.Success;
        TakeTexts(names, asksOnceMore: isThere && Backend.HasServer).Forget();
        // An author's own maps may be newer than those on the server.
        if (isThere && !database.dataChanged) Global.Instance.arWorldMapController.DownloadWorldmaps().Forget();
        return result;
    }

    /// <summary>
    /// Fetches the present tour anew, in the place of what its author hasn't sent. False when nobody answers; then all stays,
    /// as it does where there is no server, or none that has such a tour: this one is the newest then.
    /// </summary>
    public async Task<bool> Renew()
    {
        if (!Backend.HasServer) return true;
        // A visitor may be on a tour that somebody has shared.
        string owner = UserManager.CurrentLogin ?? database.Unsent.Login;
        if (owner == "" && Settings.KeepsToursForLogins) return false;
        var hasLeft = Leaving();
        bool isNewest = await downloads.Run(async () =>
        {
            var (fetched, outcome) = await Fetch(owner);
            if (hasLeft()) return false;
            if (fetched == null) return outcome.Status == UploadDownloadHandlerStatus.NotFound;
            if (database.Unsent.IsAny) await database.GiveUpEdits();
            await Replace(fetched);
            return true;
        });
        TakeTexts(RecordTerms.Download()).Forget();
        if (isNewest) Global.Instance.arWorldMapController.DownloadWorldmaps().Forget();
        return isNewest;
    }

    /// <summary>Tells later whether whoever is here now has gone, or somebody has come. What was asked for before isn't for them.</summary>
    private static Func<bool> Leaving()
    {
        string? login = UserManager.CurrentLogin;
        return () => UserManager.CurrentLogin != login;
    }

    private async Task TakeTexts(Task<bool> sheet, bool asksOnceMore = false)
    {
        if (await sheet || (asksOnceMore && await RecordTerms.Download())) await database.KeepTexts();
    }

    private static string RemotePathOf(string owner) => DatabaseManager.GetDatabaseRemotePath(owner) + FileName;

    private static string OwnerOf(string? login) => (login ?? UserManager.CurrentLogin ?? "").Trim();

    private async Task<Results> FetchAndUse(string owner, Func<bool> hasToWait)
    {
        bool isOwn = owner != "" && owner == UserManager.CurrentLogin;
        if (isOwn) await database.BringBackWork(owner);
        var (fetched, outcome) = await Fetch(owner);
        if (hasToWait()) return fetched != null && database.IsOn(fetched) ? Results.Success : Results.Failure;
        if (fetched != null)
        {
            Logger.LogToUI(Logger.LogType.Logic, $"Downloaded tour database from {fetched.Root.login}");
            return await Take(fetched) ? Results.Success : Results.Failure;
        }
        // What an author's device holds is never older than the last copy that it fetched.
        if ((isOwn && database.CameFrom(owner)) || await UseCache(owner, outcome)) return Results.Success;
        if (!isOwn || outcome.Status != UploadDownloadHandlerStatus.NotFound || IsVisitorInCamera) return MayPass(outcome) ? Results.Failure : Results.NotFound;
        await database.BeginFor(owner);
        return Results.Success;
    }

    /// <summary>Otherwise the same would arrive once more, or find no room again.</summary>
    private static bool MayPass(Outcome failure) => failure.Status is not (UploadDownloadHandlerStatus.NotFound
        or UploadDownloadHandlerStatus.DataProcessingError or UploadDownloadHandlerStatus.OutOfDiskSpace or UploadDownloadHandlerStatus.ParameterError);

    /// <summary>None when nothing arrived that is a database.</summary>
    private async Task<(ReadDatabase? Database, Outcome Outcome)> Fetch(string owner)
    {
        const string arriving = FileName + ".new";
        if (owner != "" && !Files.IsPlainName(owner))
            return (null, Outcome.Failure(UploadDownloadHandlerStatus.ParameterError, $"\"{owner}\" is no login"));

        var outcome = await Bring(owner, arriving);
        if (outcome.Status == UploadDownloadHandlerStatus.OutOfDiskSpace) ContentPopups.ShowDiskIsFull();
        if (outcome.Status == UploadDownloadHandlerStatus.NotFound) await KeepLostTexts(owner);
        if (!outcome.IsSuccess) return (null, outcome);
        var (text, print) = await Work.Run(() => TakeText(Path.Combine(Files.DataFolder, arriving)));
        return await database.ParseFile(text, new("Popup.Error.TourDamaged", RemotePathOf(owner))) is { } root
            ? (new(text, root, owner, print), Outcome.Success)
            : (null, Outcome.Failure(UploadDownloadHandlerStatus.DataProcessingError, "The downloaded database can't be read"));
    }

    /// <summary>
    /// "Not found" may be a proxy's word for a moment, and what the server had earlier may come from a proxy's store, or have been on its way
    /// while this device sent. Where the author's tour was before, it is asked for twice.
    /// </summary>
    private async Task<Outcome> Bring(string owner, string toFile)
    {
        var outcome = await Backend.DownloadToFile(RemotePathOf(owner), toFile);
        if (!database.WasOnServerOf(owner) || !(outcome.Status == UploadDownloadHandlerStatus.NotFound || (outcome.IsSuccess && await IsEarlier()))) return outcome;
        await Clock.Delay(Pause);
        return await Backend.DownloadToFile(RemotePathOf(owner), toFile);

        async Task<bool> IsEarlier() => database.Unsent.KnownCopies.Count > 1 && database.KnowsLaterThan((await Work.Run(() => ReadText(Path.Combine(Files.DataFolder, toFile)))).Print);
    }

    /// <summary>A server that has lost its store has lost the author's texts as well. False when it can't tell which it has.</summary>
    private async Task<bool> KeepLostTexts(string owner)
    {
        if (!Backend.HasServer || !RecordTerms.CanBeSent || !database.WasOnServerOf(owner)) return true;
        if (await RecordTerms.ListSheet() is not { } sheet) return false;
        await database.KeepLost(sheet);
        return true;
    }

    private async Task<bool> UseCache(string owner, Outcome reason)
    {
        string path = DatabaseCache.PathOf(owner);
        if (await DatabaseCache.Read(owner) is { } text && await database.ParseJSON(text) is { } root)
        {
            Log.Info($"Loading database from cache: {path}");
            bool isLost = reason.Status == UploadDownloadHandlerStatus.NotFound && owner == UserManager.CurrentLogin;
            var texts = isLost ? await DatabaseCache.ReadTexts(owner) : null;
            var cached = new ReadDatabase(text, root, owner, await Work.Run(() => UnsentWork.PrintOf(text))) { Texts = texts };
            if (WouldEndScene(cached)) return database.IsOn(cached);
            await database.TakeOver(cached);
            if (isLost) await KeepLostTexts(owner);
            await database.HandOver();
            return true;
        }
        Logger.LogToUI(Logger.LogType.Logic, $"Failed to load database from cache: {path}");
        return false;
    }

    /// <summary>
    /// Uses a database, unless its owner has work here that it doesn't hold: then only the owner can decide. What a server had before it
    /// had this tour takes the place of nothing. False when it would have to come later.
    /// </summary>
    private async Task<bool> Take(ReadDatabase fetched)
    {
        await DatabaseCache.Keep(fetched.Owner, fetched.Text);
        if (WouldEndScene(fetched)) return database.IsOn(fetched);
        if (database.WasOnServerOf(fetched.Owner) && database.KnowsLaterThan(fetched.Print)) await database.KeepDespite(fetched.Print);
        else if (!database.HoldsUnsentWorkOf(fetched.Owner)) await Replace(fetched);
        else if (!database.Knows(fetched.Print)) AskToReplace(fetched).Forget();
        return true;
    }

    /// <summary>Any tour takes the scene away from whoever stands before it: authors have asked for theirs, but not for the same once more.</summary>
    private bool WouldEndScene(ReadDatabase tour) => IsVisitorInCamera || (AppStatus.IsInCamera && database.IsOn(tour));

    /// <summary>Visitors haven't asked for any since they opened the camera.</summary>
    private static bool IsVisitorInCamera => AppStatus.IsInCamera && UserManager.CurrentPersona is not (Guide or Creator);

    /// <summary>Takes a newer database only if the user wants it, and without being asked the one of another login.</summary>
    private async Task Offer(ReadDatabase fetched)
    {
        bool isOthers = fetched.Root.login != database.dataRoot.login, isNewer = database.GetDatabaseVersionComparedToCurrent(fetched.Root) == DatabaseVersion.Newer;
        if (isOthers || (isNewer && Settings.TakesNewerToursUnasked)) await Replace(fetched);
        else if (isNewer) AskToReplace(fetched).Forget();
    }

    /// <summary>One question at a time. Until the answer comes, and if none does, the present tour stays. Answers whether it has gone.</summary>
    private Task<bool> AskToReplace(ReadDatabase fetched)
    {
        if (replacing is not { IsCompleted: false }) replacing = Ask();
        return replacing;

        async Task<bool> Ask()
        {
            bool isWanted = await ContentPopups.AskToGiveUpWork("Popup.DatabaseUpdateAvailable.Title", "Popup.DatabaseUpdateAvailable.Message");
            if (isWanted)
            {
                await database.GiveUpEdits();
                await downloads.Run(() => Replace(fetched));
                TakeTexts(RecordTerms.Download()).Forget();
                return true;
            }
            Logger.LogToUI(Logger.LogType.Logic, "Did not replace existing database with downloaded one");
            await database.KeepDespite(fetched.Print);
            return false;
        }
    }

    private async Task Replace(ReadDatabase fetched)
    {
        await DatabaseCache.Keep(fetched.Owner, fetched.Text);
        await database.TakeOver(fetched);
        Logger.LogToUI(Logger.LogType.Logic, "Replaced database with downloaded one.");
        await database.HandOver();
    }

    /// <summary>Texts go before the tour, so that nobody meets a place without a name.</summary>
    private async Task<Outcome> SendTexts()
    {
        if (!database.termDataChanged) return Outcome.Success;
        if (!RecordTerms.CanBeSent)
            return Outcome.Failure(UploadDownloadHandlerStatus.NotFound, "The texts of this edition are kept elsewhere");

        // Replacing takes away what isn't in the sheet: so it must hold what this author made on other devices, too, but for a tour that was refused.
        string tour = database.Unsent.Id;
        bool replaces = database.Unsent.TakesTextsAway && (database.Unsent.Refused != null || await RecordTerms.Download());
        // The next author hasn't asked to send anything.
        if (database.Unsent.Id != tour) return FirebaseHandler.Overtaken;
        var sent = database.Unsent;
        var outcome = await Backend.UploadTerms(RecordTerms.Export(sent.Terms.Keys, withOwn: replaces && sent.Refused == null), replaces);
        if (!outcome.IsSuccess) return outcome;
        // From here on the texts come with the sheet. Were it not to be had, they would be missing at the next start.
        if (!await RecordTerms.Download() || !Backend.HasServer) return Outcome.Success;
        await database.NoteTermsSent(sent);
        await database.KeepTexts();
        return Outcome.Success;
    }

    /// <summary>
    /// In the place of the copy, which stays on the server under a name of its own. A server that refuses that doesn't hinder the
    /// author: this device has it, too.
    /// </summary>
    private async Task<Outcome> SendTour(string? copy)
    {
        string owner = OwnerOf(null);
        var (saved, state) = await database.StoreToSend();
        if (saved.Error != null) return new(UploadDownloadHandlerStatus.OutOfDiskSpace, saved.Error);
        if (copy != null) await Backend.UploadFromFile(copy, DatabaseManager.GetDatabaseRemotePath(null) + copy);
        var sent = await UploadText(saved.Text, copy);
        // What only lies in another folder of this device is still to be sent, once there is a server.
        if (sent.IsSuccess && Backend.HasServer) await Task.WhenAll(database.NoteDataSent(state), DatabaseCache.Keep(owner, saved.Text));
        return sent;
    }

    /// <summary>Brings the present remote database into a file of this device, and answers with its name; there is none before the first upload.</summary>
    private async Task<(string? Copy, Outcome Outcome)> KeepRemoteCopy()
    {
        string owner = OwnerOf(null);
        string copy = $"{FileName}.backup-{DatabaseManager.NowUTCFormatted()}";
        var fetched = await Bring(owner, copy);
        if (fetched.Status != UploadDownloadHandlerStatus.NotFound) return fetched.IsSuccess ? (copy, fetched) : (null, fetched);
        return (null, await KeepLostTexts(owner) ? Outcome.Success : Outcome.Failure(UploadDownloadHandlerStatus.ConnectionError, "The server's texts can't be had"));
    }

    /// <summary>Asks only about what isn't in this tour already, and can be opened.</summary>
    private async Task<bool> IsWantedInstead(string copy)
    {
        var (text, print) = await Work.Run(() => ReadText(Path.Combine(Files.DataFolder, copy)));
        if (database.KnowsLaterThan(print)) await database.KeepDespite(print);
        while (!database.Knows(print) && await database.ParseJSON(text) is { } root)
            if (await AskToReplace(new(text, root, OwnerOf(null), print))) return true;
        return false;
    }

    /// <summary>From a copy: the author goes on working, and each edit changes the stored file.</summary>
    private static async Task<Outcome> UploadText(string text, string? replaced)
    {
        const string leaving = FileName + ".sending";
        string path = Path.Combine(Files.DataFolder, leaving);
        if (await Work.Run(() => DiskWrite.Try(() => Files.Write(path, text))) is { } error) return Outcome.Of(error);
        var sent = await Backend.ReplaceFromFile(leaving, DatabaseManager.GetDatabaseRemotePath(null) + FileName, replaced);
        await Work.Run(() => File.Delete(path));
        return sent;
    }

    private static void GiveUp(Outcome outcome, bool hadBackup)
    {
        ContentPopups.ShowError(hadBackup ? "Popup.Error.FailedToUploadDatabase" : "Popup.Error.CantDownloadOldDatabase", outcome.Message);
        Logger.LogToUI(Logger.LogType.Logic, $"Failed to {(hadBackup ? "upload database" : "download old database")}: {outcome.Message}");
    }

    private static (string Text, string Print) TakeText(string path)
    {
        var read = ReadText(path);
        File.Delete(path);
        return read;
    }

    private static (string Text, string Print) ReadText(string path)
    {
        string text = File.ReadAllText(path);
        return (text, UnsentWork.PrintOf(text));
    }
}

/// <summary>A database as it came and as it was read, whose folder it lay in, and by what its text is known again.</summary>
internal sealed record ReadDatabase(string Text, DataRoot Root, string Owner, string Print)
{
    /// <summary>Its author's texts, where they aren't left to the sheet.</summary>
    public TermTexts? Texts { get; init; }
}
