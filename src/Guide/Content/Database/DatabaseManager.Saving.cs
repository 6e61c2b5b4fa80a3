namespace Lumavo.General.Database;

/// <summary>Storing the database, deleting it, and handing it to the guests of a group.</summary>
public sealed partial class DatabaseManager
{
    /// <summary>
    /// Stores the database as it is now. Whoever sends it afterwards asks for a new timestamp: by it others see that
    /// there is something new.
    /// </summary>
    public async Task<SavedText> SaveFile(bool updateTimestamp)
    {
        var saved = await Store(updateTimestamp);
        if (saved.Error is { } error) ContentPopups.ShowError("Popup.Error.CantSaveDatabase", error.Message);
        return saved;
    }

    /// <summary>Leaves it to the caller to tell the user of an error.</summary>
    internal async Task<SavedText> Store(bool updateTimestamp)
    {
        if (updateTimestamp) _dataRoot.timestamp = NowUTCFormatted();
        _dataRoot.login = UserManager.CurrentLogin ?? _dataRoot.login;
        App.Quitting += StoreLastWord;
        SavedText saved;
        try { saved = await stored.Write(_dataRoot, work); }
        finally { App.Quitting -= StoreLastWord; }
        Logger.LogToUI(Logger.LogType.Scenes, saved.Error == null
            ? "Saved JSON database"
            : $"Can't save to persistent JSON database path: {saved.Error}");
        return saved;
    }

    public async Task<string> GetCurrentDatabaseAsJsonAsync()
    {
        var snapshot = await DatabaseSnapshot.Of(_dataRoot);
        return await Work.Run(() => DatabaseText.Write(snapshot));
    }

    /// <summary>Reads the stored file again and hands what is then the database to the guests.</summary>
    public async Task LoadDatabaseAndSyncWithPeers()
    {
        await LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
        await HandOver();
    }

    /// <summary>
    /// Deletes the stored file and, once the terms are fresh, those that this login made; none stands for whoever is
    /// logged in. Unsent work goes aside, and comes back with its login. Nobody waits for the terms: who logs out leaves at once.
    /// </summary>
    public async Task DeleteCurrentDatabase(bool reload, string? login = null)
    {
        SettleEdits();
        string[] wordedHere = [.. work.Terms.Keys];
        if (!await stored.Delete())
            Logger.LogToUI(Logger.LogType.Scenes, "Persistent storage JSON Database not found, not deleting.");
        work = new();
        RemoveTerms(login ?? LoginTermPrefix).Forget();
        if (reload) await LoadDefault();
        await HandOver();

        async Task RemoveTerms(string owner)
        {
            await DownloadTerms();
            // Who has their tour back by then needs them.
            bool isBack = owner != "" && owner.TrimEnd('-') == work.Login;
            if (!isBack) RecordTerms.Forget(owner, wordedHere);
        }
    }

    private async Task LoadDefault()
    {
        var global = Global.Instance;
        if (global?.databaseAsset == null && global?.settings?.requireLogin == true) ResetToEmptyDatabase();
        else await LoadJsonFile(global?.databaseAsset, ignorePersistentFile: false);
    }

    /// <summary>The devices that follow this one go on with its database.</summary>
    internal async Task HandOver()
    {
        if (GroupRole.IsInGuidedGroup) await MultipeerManager.Instance!.SendTour();
    }
}
