using Lumavo.Network;

namespace Lumavo.General.Database;

/// <summary>Brings databases from the server and sends the author's own there, keeping a copy of all that it replaces.</summary>
internal sealed class DatabaseExchange(DatabaseManager database)
{
    private const string FileName = DatabaseManager.databaseFileName;
    private const int MostBackupFailures = 5, MostUploadFailures = 6;
    private const double Pause = 1;

    private readonly Turnstile downloads = new(), uploads = new();
    private readonly ShortQueue loginRequests = new(size: 3);
    private bool isAskingToReplace;

    private static FirebaseHandler? Backend => Global.Instance?.firebaseHandler;

    private static ProjectConfiguration? Settings => Global.Instance?.settings;

    private static bool IsLoggedIn => UserManager.CurrentLogin != null;

    private static bool MayDownload =>
        Settings is not { requireLogin: true } || Settings.allowCopyingDBIfNotLoggedIn || IsLoggedIn;

    /// <summary>Saves the database and sends it to the folder of the login; what was there before stays beside it.</summary>
    public async Task Upload(bool allowNotLoggedIn)
    {
        if (Settings is { requireLogin: true } && !allowNotLoggedIn && !IsLoggedIn) return;
        await uploads.Run(async () =>
        {
            for (int failures = 1; ; failures++)
            {
                var saved = await database.Store(updateTimestamp: true);
                string backup = $"{FileName}.backup-{DatabaseManager.NowUTCFormatted()}";
                var kept = await KeepRemoteCopy(backup);
                var sent = !kept.IsSuccess ? kept
                    : saved.Error != null ? new Outcome(UploadDownloadHandlerStatus.OutOfDiskSpace, saved.Error)
                    : await UploadFile(FileName);
                if (sent.IsSuccess) return;

                if (failures >= (kept.IsSuccess ? MostUploadFailures : MostBackupFailures))
                {
                    GiveUp(sent, kept.IsSuccess);
                    return;
                }
                if (kept.IsSuccess) Logger.LogToConsole($"Upload failed, trying again in 1 second ({failures}/{MostUploadFailures - 1})");
                await Clock.Delay(Pause);
            }
        });
    }

    /// <summary>Fetches the database of a login; none stands for whoever is logged in.</summary>
    public Task<Outcome> Download(string? login, bool compareWithExisting) => !MayDownload
        ? Task.FromResult(Outcome.Failure(UploadDownloadHandlerStatus.PermissionDenied, "Not logged in but login is required"))
        : downloads.Run(async () =>
        {
            string owner = OwnerOf(login);
            var (fetched, outcome) = await Fetch(owner);
            if (fetched == null) return await UseCache(owner) ? Outcome.Success : outcome;

            Logger.LogToUI(Logger.LogType.Logic, "Downloaded tour database");
            if (compareWithExisting && File.Exists(DatabaseManager.persistentFilePath)) await Offer(fetched, owner);
            else if (isAskingToReplace)
            {
                Logger.LogToConsole("Downloading database while popup about overwriting is already open!");
                await DatabaseCache.Keep(owner, fetched.Text);
            }
            else await Replace(fetched, owner);
            return Outcome.Success;
        });

    /// <summary>Fetches the database of a login and uses it at once. False also when newer requests made this one needless.</summary>
    public async Task<bool> DownloadFromLogin(string? login)
    {
        if (!await loginRequests.Enter()) return false;
        if (login == "" && !IsLoggedIn && Settings?.projectName is "Kestrova" or "Lindqvar")
        {
            loginRequests.Leave();
            return false;
        }
        bool isNew = await downloads.Run(() => FetchAndUse(OwnerOf(login)));
        Timers.After(Pause, loginRequests.Leave);
        if (!isNew) return false;

        _ = DatabaseManager.DownloadTerms();
        if (UserManager.CurrentPersona is Creator or Guide) database.TellAuthorsDatabaseDownloaded();
        return true;
    }

    private static string OwnerOf(string? login) => (login ?? UserManager.CurrentLogin ?? "").Trim();

    private async Task<bool> FetchAndUse(string owner)
    {
        var (fetched, _) = await Fetch(owner);
        if (fetched == null) return await UseCache(owner);
        Logger.LogToUI(Logger.LogType.Logic, $"Downloaded tour database from {fetched.Root.login}");
        await Replace(fetched, owner);
        return true;
    }

    /// <summary>None when nothing arrived that is a database.</summary>
    private async Task<(ReadDatabase? Database, Outcome Outcome)> Fetch(string owner)
    {
        const string arriving = FileName + ".new";
        if (owner != "" && !Files.IsPlainName(owner))
            return (null, Outcome.Failure(UploadDownloadHandlerStatus.ParameterError, $"\"{owner}\" is no login"));
        if (Backend is not { } backend) return (null, NoBackend);

        string remotePath = DatabaseManager.GetDatabaseRemotePath(owner) + FileName;
        var outcome = await backend.DownloadToFile(remotePath, arriving);
        if (outcome.Status == UploadDownloadHandlerStatus.OutOfDiskSpace) ContentPopups.ShowDiskIsFull();
        if (!outcome.IsSuccess) return (null, outcome);
        string text = await Work.Run(() => TakeText(Path.Combine(Files.DataFolder, arriving)));
        return await database.ParseFile(text, new("Popup.Error.TourDamaged", remotePath)) is { } root
            ? (new(text, root), Outcome.Success)
            : (null, Outcome.Failure(UploadDownloadHandlerStatus.DataProcessingError, "The downloaded database can't be read"));
    }

    private async Task<bool> UseCache(string owner)
    {
        string path = DatabaseCache.PathOf(owner);
        if (await DatabaseCache.Read(owner) is { } text && await database.ParseJSON(text) is { } root)
        {
            Log.Info($"Loading database from cache: {path}");
            await database.TakeOver(new(text, root));
            await database.HandOver();
            return true;
        }
        Logger.LogToUI(Logger.LogType.Logic, $"Failed to load database from cache: {path}");
        return false;
    }

    /// <summary>Takes a newer database only if the user wants it, and without being asked the one of another login.</summary>
    private async Task Offer(ReadDatabase fetched, string owner)
    {
        bool isOthers = fetched.Root.login != database.dataRoot.login;
        if (isOthers || Settings?.projectName == "Mavren")
        {
            if (isOthers || IsNewer(fetched)) await Replace(fetched, owner);
            return;
        }
        if (!IsNewer(fetched) || isAskingToReplace) return;
        isAskingToReplace = true;
        _ = Ask();

        async Task Ask()
        {
            bool isWanted = await ContentPopups.Ask("Popup.DatabaseUpdateAvailable.Title", "Popup.DatabaseUpdateAvailable.Message");
            isAskingToReplace = false;
            if (isWanted) await downloads.Run(() => Replace(fetched, owner));
            else Logger.LogToUI(Logger.LogType.Logic, "Did not replace existing database with downloaded one");
        }
    }

    private bool IsNewer(ReadDatabase fetched) =>
        database.GetDatabaseVersionComparedToCurrent(fetched.Root) == DatabaseVersion.Newer;

    private async Task Replace(ReadDatabase fetched, string owner)
    {
        await DatabaseCache.Keep(owner, fetched.Text);
        await database.TakeOver(fetched);
        Logger.LogToUI(Logger.LogType.Logic, "Replaced database with downloaded one.");
        await database.HandOver();
    }

    /// <summary>
    /// Leaves the present remote database under another name; there is none before the first upload. This device keeps it
    /// as well, so a server that refuses the copy doesn't hinder the author.
    /// </summary>
    private static async Task<Outcome> KeepRemoteCopy(string name)
    {
        if (Backend is not { } backend) return NoBackend;
        string folder = DatabaseManager.GetDatabaseRemotePath(null);
        var fetched = await backend.DownloadToFile(folder + FileName, name);
        if (fetched.Status == UploadDownloadHandlerStatus.NotFound) return Outcome.Success;
        if (fetched.IsSuccess) await backend.UploadFromFile(name, folder + name);
        return fetched;
    }

    private static async Task<Outcome> UploadFile(string name) => Backend is { } backend
        ? await backend.UploadFromFile(name, DatabaseManager.GetDatabaseRemotePath(null) + name)
        : NoBackend;

    private static void GiveUp(Outcome outcome, bool hadBackup)
    {
        ContentPopups.ShowError(hadBackup ? "Popup.Error.FailedToUploadDatabase" : "Popup.Error.CantDownloadOldDatabase", outcome.Message);
        Logger.LogToUI(Logger.LogType.Logic, $"Failed to {(hadBackup ? "upload database" : "download old database")}: {outcome.Message}");
    }

    private static Outcome NoBackend => Outcome.Failure(UploadDownloadHandlerStatus.ConnectionError, "There is no server to talk to");

    private static string TakeText(string path)
    {
        string text = File.ReadAllText(path);
        File.Delete(path);
        return text;
    }
}

/// <summary>A database as it came and as it was read.</summary>
internal sealed record ReadDatabase(string Text, DataRoot Root);
