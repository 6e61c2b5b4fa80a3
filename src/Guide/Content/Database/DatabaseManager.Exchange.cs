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

    public bool isDownloadingContent => predownload.IsRunning;

    /// <summary>
    /// Saves the database and sends it, with its texts, to the login's folder. Tries several times, then tells the user.
    /// Answers whether the server has it all.
    /// </summary>
    public Task<bool> UploadDatabase(bool allowNotLoggedIn) => exchange.Upload(allowNotLoggedIn);

    /// <summary>
    /// Fetches a login's database (none: of whoever is logged in), or takes its last copy on this device. Comparing, it
    /// asks the user before a newer one replaces the present one.
    /// </summary>
    public Task<Outcome> DownloadDatabase(string? userEmail, bool compareWithExisting = false) => exchange.Download(userEmail, compareWithExisting);

    /// <summary>Fetches a login's database and uses it at once; blank stands for the database of all.</summary>
    public async Task<bool> DownloadDatabaseFromLogin(string? login) => await exchange.DownloadFromLogin(login, hasToWait: null) == Results.Success;

    /// <summary>The same for what nobody has asked for. "Not found" stays so; any other failure may pass, also that it has to wait once it is here.</summary>
    internal Task<Results> BringDatabase(string? login, Func<bool> hasToWait) => exchange.DownloadFromLogin(login, hasToWait);

    /// <summary>Fetches the present tour anew, in the place of all that its author has not sent. False when nobody answers; then it stays.</summary>
    public Task<bool> RenewDatabase() => exchange.Renew();

    /// <summary>Loads every asset of the tour once, so that it is on the device. Answers whether that went well.</summary>
    public Task<bool> PredownloadAllContent(Action<float>? onProgress = null) => predownload.Run(onProgress);

    /// <summary>Stores a database that came from elsewhere and makes it the content of the tour.</summary>
    internal Task TakeOver(ReadDatabase database) => loading.Run(async () =>
    {
        // Whoever copies a colleague's tour still knows what the server has of their own, and whoever begins again with the same tour what it had before.
        bool isSame = IsOn(database), isCopied = work.Login == UserManager.CurrentLogin && work.Login != database.Owner;
        // Its texts come with the sheet, unless it is the tour that was here already.
        var storedWork = new UnsentWork
        {
            Login = database.Owner,
            KnownCopies = isSame || isCopied ? work.KnownCopies : [],
            ServedCopy = isCopied ? work.ServedCopy : database.Print,
            SentTerms = isSame ? work.SentTerms : database.Texts,
        }.Knowing(database.Print);
        isLoaded = isLoadedFromPersistent = true;
        Use(database.Root, storedWork);
        if (await stored.Replace(database.Text, storedWork) is { } error) ContentPopups.ShowError("Popup.Error.CantKeepTour", error.Message);
    });
}
