using Newtonsoft.Json;

namespace Lumavo.UI.Settings;

// The tour and all that the device keeps of it. What was begun here goes on when the settings are closed.
public sealed partial class SettingsViewController
{
    private const float LongestWait = 5, ToldFor = 5;

    private static readonly Colour Kept = Colour.Hex("#A5FFB3").WithAlpha(0.6f), NotKept = Colour.Hex("#FFA5B3").WithAlpha(0.4f), Loading = Colour.White.WithAlpha(0.4f);

    internal readonly ButtonFill downloadDbFill = new() { Colour = Colour.Black.WithAlpha(0.2f) };
    internal readonly ButtonFill downloadContentFill = new() { Colour = Loading };
    internal readonly ButtonFill deleteDbFill = new() { Colour = NotKept };

    private bool isDownloadingDB, isDownloadingContent, _isDeletingDB;

    /// <summary>Raised when something of the tour has come onto the device or has gone.</summary>
    internal event Action? OnKeptContentChanged;

    /// <summary>The logins whose tours may be copied.</summary>
    public sealed class LoginList
    {
        public List<string> logins = [];
    }

    public static string PersistentLoginListPath => Path.Combine(DatabaseManager.persistentDataPathCorrected, BackendRights.Logins);

    private static DatabaseManager Database => Global.databaseManager;

    /// <summary>Fetches the present tour anew. Who has changed it since the last sending is asked first.</summary>
    public async void OnDownloadDatabaseButton()
    {
        if (isDownloadingDB) return;
        isDownloadingDB = true;
        if (Global.firebaseHandler.HasServer && Database.Unsent.IsAny && !await AskToGiveUpWork())
        {
            isDownloadingDB = false;
            return;
        }
        downloadDbFill.Share = 0;
        downloadDbFill.GoTo(0.2f, 2).Eased(Ease.OutQuad);
        // Whoever doesn't want to wait any longer may try again.
        var patience = Timers.After(LongestWait, () => isDownloadingDB = false);
        string? login = UserManager.CurrentLogin;
        bool isNewest = await Database.RenewDatabase();
        patience.Abort();
        isDownloadingDB = false;
        if (!isNewest)
        {
            downloadDbFill.GoTo(0, 0);
            if (login == UserManager.CurrentLogin) ContentPopups.ShowError("Popup.Error.CantDownloadDatabase");
            return;
        }
        BeginAnew();
        Tell("Toast.NewestTour");
        downloadDbFill.GoTo(1, 1).WhenDone(() => Timers.After(1, () => downloadDbFill.Share = 0));
    }

    /// <summary>Brings the media of all places onto the device. Once they are there, the page offers it no more.</summary>
    public async void OnDownloadContentButton()
    {
        if (isDownloadingContent) return;
        isDownloadingContent = true;
        (downloadContentFill.Share, downloadContentFill.Colour) = (0, Loading);
        bool isWhole = await Database.PredownloadAllContent(share =>
        {
            downloadContentFill.Share = share;
            OnKeptContentChanged.Raise();
        });
        downloadContentFill.Share = 1;
        downloadContentFill.Colour = isWhole ? Kept : NotKept;
        if (!isWhole) Tell("Toast.NotAllKept", Icon.NoInternet);
        await Clock.Delay(ToldFor);
        (downloadContentFill.Share, downloadContentFill.Colour) = (0, Loading);
        isDownloadingContent = false;
        OnKeptContentChanged.Raise();
    }

    /// <summary>Takes an author's tour off the device. What wasn't sent comes back with the login.</summary>
    public async void OnDeleteDatabaseButton()
    {
        if (_isDeletingDB) return;
        _isDeletingDB = true;
        deleteDbFill.GoTo(0.2f, 1).Eased(Ease.OutQuad).WhenDone(() => deleteDbFill.GoTo(1, 1).Eased(Ease.InOutQuad).WhenDone(() => Timers.After(1, () =>
        {
            deleteDbFill.Share = 0;
            _isDeletingDB = false;
        })));
        await Database.DeleteCurrentDatabase(reload: true);
        BeginAnew();
        Tell("Toast.TourDeleted");
    }

    /// <summary>Offers the tours of other logins, and puts the chosen one in the place of the present one.</summary>
    public async void OnCopyDBButton()
    {
        if (!MayCopy) return;
        if (UserManager.CurrentLogin is { } login && login.Contains('-'))
        {
            Global.CreatePopup("Popup.Error.Title", "Popup.Error.UnsupportedUsernameDash", new PromptButton("OK"));
            return;
        }
        string? author = UserManager.CurrentLogin;
        var logins = await FetchLogins();
        if (logins is not null) await DatabaseManager.DownloadTerms();
        // Whoever has come meanwhile hasn't asked, and may have no right to copy.
        if (author != UserManager.CurrentLogin) return;
        if (logins is null)
        {
            ContentPopups.ShowError("Popup.Error.CantListLogins");
            return;
        }
        logins.RemoveAll(login => login == (author ?? ""));
        PromptButton[] choices = [new("OK", chosen => Copy(logins.ElementAtOrDefault(chosen)), logins), new("Cancel")];
        Global.CreatePopup("Popup.CopyDatabaseFromLogin.Title", logins.Count > 0 ? "" : "Popup.CopyDatabaseFromLogin.Nobody", choices);
    }

    internal static bool MayCopy => Settings.allowCopyingDBIfNotLoggedIn
        || UserManager.CurrentLogin is not null && Global.userManager.currentUserPrefs is { isMasterLogin: true } or { canCopyDBFromOtherLogins: true };

    private static async Task<List<string>?> FetchLogins()
    {
        var outcome = await Global.firebaseHandler.DownloadToFile(BackendRights.Logins, PersistentLoginListPath);
        Logger.LogToUI(Logger.LogType.Logic, outcome.IsSuccess ? "Downloaded Login list" : "Failed to download Login list");
        if (!outcome.IsSuccess) return null;
        try
        {
            return Json.Read<LoginList>(await Work.Run(() => File.ReadAllText(PersistentLoginListPath)))?.logins;
        }
        catch (JsonException damage)
        {
            Log.Warning($"The list of logins can't be read: {damage.Message}");
            return null;
        }
    }

    private async void Copy(string? login)
    {
        if (login is null) return;
        string? author = UserManager.CurrentLogin;
        if (Database.Unsent.IsAny && !await AskToGiveUpWork()) return;
        // Whoever has come meanwhile hasn't asked for it.
        if (author != UserManager.CurrentLogin) return;
        bool isHere = await Database.DownloadDatabaseFromLogin(login);
        if (author != UserManager.CurrentLogin) return;
        if (!isHere)
        {
            ContentPopups.ShowError("Popup.Error.CantCopyDatabase", login);
            return;
        }
        if (author is not null) Database.KeepCopy(login).Forget();
        BeginAnew();
        Tell("Toast.TourCopied");
    }

    private static Task<bool> AskToGiveUpWork() => ContentPopups.AskToGiveUpWork("Popup.GetNewestTour.Title", "Popup.GetNewestTour.Message");

    /// <summary>What an author did to the tour before means nothing in this one.</summary>
    private static void BeginAnew()
    {
        UndoRedoController.Instance?.undoRedoStack.Reset();
        Global.timebaseManager.SetAllOrganizersDirty();
    }

    private static void Tell(string term, Icon icon = Icon.Checkmark) => Global.infoOverlay.ShowTerm(term, icon, timeout: ToldFor);
}
