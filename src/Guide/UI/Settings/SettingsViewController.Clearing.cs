namespace Lumavo.UI.Settings;

// Makes the device as new: only what a person would miss stays, and the tour is fetched again.
public sealed partial class SettingsViewController
{
    private bool isClearing;

    public async void ClearCache()
    {
        if (isClearing) return;
        if (!Global.TestNetworkConnectivity())
        {
            Global.CreatePopup("Popup.Error.Title", "Popup.Error.NoInternet", new PromptButton("Button.Okay"), Icon.Warning);
            return;
        }
        isClearing = true;
        if (await ContentPopups.Ask("Popup.ClearCache.Title", "Popup.ClearCache.Message") && await Leave())
        {
            bool isClear = await Clear();
            var fetching = FetchTourOfAll();
            bool isLast = await Global.firebaseHandler.KeepsTurn(fetching);
            Global.poiPanel.Populate(PoiBehaviourBase.Location.All);
            // Whoever has come since, or is just logging in, hasn't asked.
            if (isLast) TellHowItWent(isClear, await fetching);
        }
        isClearing = false;
        OnKeptContentChanged.Raise();
    }

    private static void TellHowItWent(bool isClear, bool hasTour)
    {
        if (!isClear) ContentPopups.ShowError("Popup.ClearCache.NotAll");
        else if (!hasTour) ContentPopups.ShowError("Popup.ClearCache.NoTour");
        else Global.CreatePopup("Storage.ClearAll", "Popup.ClearCache.Success", new PromptButton("Button.Okay"));
    }

    /// <summary>False when somebody has come meanwhile: what is here then belongs to them.</summary>
    private static async Task<bool> Leave()
    {
        // An author who is just logging in anew is nobody for a moment, and yet no visitor.
        bool wasAuthor = Global.userManager.isLoggedIn || UserManager.CurrentPersona is Creator or Guide;
        UserManager.ForgetLogin();
        // What an author hasn't sent goes aside with it, and comes back with the login.
        if (!await Global.firebaseHandler.KeepsTurn(Database.DeleteCurrentDatabase(reload: true))) return false;
        // The server may have accepted somebody who isn't let in here any more.
        bool isSignedIn = Global.firebaseHandler.loggedinUser is { login: not "" };
        // Nobody waits for its answer: what is cleared after that may be somebody else's.
        if (wasAuthor || isSignedIn) Global.userManager.Logout(signInAgainAnonymously: false).Forget();
        if (wasAuthor) UserManager.CurrentPersona = new Traveller();
        return true;
    }

    /// <summary>False when something couldn't be deleted.</summary>
    private static async Task<bool> Clear()
    {
        Global.contentManager.manuallySelectedStation = false;
        Global.contentManager.ClearStationsVisitedDictionary();
        Global.contentManager.visitedStationsList = [];
        foreach (var station in Database.stations) station.FreeCachedThumbnails();
        Preferences.DeleteAll();
        string[] spared = Directory.Exists(StoredDatabase.AsideFolder) ? [StoredDatabase.AsideFolder, ARWorldMapController.Folder] : [];
        bool isClear = await Work.Run(() => DataFolder.Clear(spared));
        Preferences.Save();
        Global.contentManager.UpdateStationMarkersStates(false);
        return isClear;
    }

    /// <summary>Where all must log in, it comes with the next login; where the server has none, the edition's own is there already.</summary>
    private static async Task<bool> FetchTourOfAll()
    {
        var backend = Global.firebaseHandler;
        // Whoever has come meanwhile has a tour already, or is getting theirs.
        if (!backend.isFirebaseLoggedIn && !await backend.KeepsTurn(backend.LetVisitorIn())) return true;
        if (Settings.requireLogin && UserManager.CurrentLogin is null) return true;
        return await Database.DownloadDatabase(null) is { IsSuccess: true } or { Status: UploadDownloadHandlerStatus.NotFound };
    }
}
