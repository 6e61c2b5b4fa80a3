using Lumavo.Network;

namespace Lumavo.General.Database;

/// <summary>Databases that come from the server and go there.</summary>
public sealed partial class DatabaseManager
{
    private readonly DatabaseExchange exchange;
    private readonly ContentPredownload predownload;

    public DatabaseManager()
    {
        exchange = new(this);
        predownload = new(this);
    }

    /// <summary>
    /// An author's device has another database: the editor is to save it together with all its terms, without sending it.
    /// </summary>
    public event Action? OnAuthorsDatabaseDownloaded;

    public bool isDownloadingContent => predownload.IsRunning;

    /// <summary>Saves the database and sends it to the login's folder. Tries several times, then tells the user.</summary>
    public Task UploadDatabase(bool allowNotLoggedIn) => exchange.Upload(allowNotLoggedIn);

    /// <summary>
    /// Fetches a login's database (none: of whoever is logged in), or takes its last copy on this device. Comparing, it
    /// asks the user before a newer one replaces the present one.
    /// </summary>
    public Task<Outcome> DownloadDatabase(string? userEmail, bool compareWithExisting = false) => exchange.Download(userEmail, compareWithExisting);

    /// <summary>Fetches a login's database and uses it at once; blank stands for the database of all.</summary>
    public Task<bool> DownloadDatabaseFromLogin(string? login) => exchange.DownloadFromLogin(login);

    /// <summary>Loads every asset of the tour once, so that it is on the device. Answers whether that went well.</summary>
    public Task<bool> PredownloadAllContent(Action<float>? onProgress = null) => predownload.Run(onProgress);

    /// <summary>Stores a database that came from elsewhere and makes it the content of the tour.</summary>
    internal Task TakeOver(ReadDatabase database) => loading.Run(async () =>
    {
        if (await stored.Replace(database.Text) is { } error) ContentPopups.ShowError("Popup.Error.CantKeepTour", error.Message);
        isLoaded = isLoadedFromPersistent = true;
        LoadFromParsedJSON(database.Root);
    });

    internal void TellAuthorsDatabaseDownloaded() => OnAuthorsDatabaseDownloaded.Raise();
}
