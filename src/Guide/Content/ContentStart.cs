namespace Lumavo.General;

/// <summary>Registers the edition's sources of assets and, once all others listen, loads the tour.</summary>
internal sealed class ContentStart(Global global, ProjectConfiguration settings) : Component
{
    private const float ToastSeconds = 15, BetweenLooks = 20;

    private DamagedTour? damagedTour;
    private bool isDamageTold;
    private Timer? calendar;

    private DatabaseManager Database => global.databaseManager;

    private static bool IsAuthor => UserManager.CurrentPersona is Guide or Creator;

    protected override void OnCreated()
    {
        UploadDownloadManager.handlers.Add(new NullHandler());
        if (settings.useLocalLocation) Register(new LocalDownloadHandler(), handler => handler.InitHandler());
        if (settings.useCMSLocation && ContentServer.Origin != null) Register(new WebUploadDownloadHandler(), handler =>
        {
            handler.OnAssetGone += Database.LeaveOut;
            return handler.InitHandler();
        });
        if (ContentServer.Origin is { } origin) ContentPackages.CatalogueAddress ??= $"{origin}/packages/catalogue.json";
        FollowTexts();
        if (settings.useContentPackageLocation) Register(new ContentPackageDownloadHandler(), handler => handler.InitHandler());
        if (settings.requireLogin) global.userManager.OnUserLogin += () => LoadForLogin().Forget();
    }

    protected override void OnEnabled()
    {
        Database.OnDamagedTourFound += Remember;
        if (AppStatus.Instance is { } status) status.OnAppUIStateUpdated += FollowUIState;
        calendar = Timers.Every(BetweenLooks, BetweenLooks, Database.FollowCalendar, real: true);
    }

    protected override void OnDisabled()
    {
        Database.OnDamagedTourFound -= Remember;
        if (AppStatus.Instance is { } status) status.OnAppUIStateUpdated -= FollowUIState;
        calendar?.Abort();
    }

    /// <summary>What the device holds is there at once; what the backend has follows. Where another app hosts the guide, its bridge brings the tour.</summary>
    protected override async void OnStarted()
    {
        if (settings.IsHosted) return;
        await Load();
        await global.firebaseHandler.SignIn(tryWithSavedCredentials: true);
        global.hasAskedBackend = true;
    }

    /// <summary>Where an edition names no sheet, its texts come from where authors send theirs.</summary>
    private void FollowTexts()
    {
        if (Localisation.Sources.FirstOrDefault() is not { RemoteAddress: null } texts) return;
        texts.RemoteAddress = global.firebaseHandler.TermSheetAddress;
        texts.ReadKept();
    }

    private void Remember(DamagedTour found)
    {
        (damagedTour, isDamageTold) = (found, false);
        TellWhatIsWrongWithTour();
    }

    private void FollowUIState(AppStatus.AppUIState before, AppStatus.AppUIState now) => TellWhatIsWrongWithTour();

    /// <summary>An author's work may lie in a damaged tour; a visitor who has another one misses nothing.</summary>
    private void TellWhatIsWrongWithTour()
    {
        if (AppStatus.Instance?.appUIState != AppStatus.AppUIState.map || settings.IsHosted) return;
        if (damagedTour is { } damaged)
        {
            if (isDamageTold || !(Database.isBlank || IsAuthor)) return;
            isDamageTold = true;
            ContentPopups.ShowError(damaged.Term, damaged.File);
        }
        // An author begins with an empty tour; anybody else has come before the tour has. Where all must log in, they are asked to.
        else if (Database.isBlank && !IsAuthor && !settings.requireLogin) global.infoOverlay.ShowTerm("Toast.NoStationsAvailable", Icon.Lumavo, timeout: ToastSeconds);
    }

    private static void Register<T>(T handler, Func<T, Task> start) where T : IUploadDownloadHandler
    {
        UploadDownloadManager.handlers.Add(handler);
        start(handler).Forget();
    }

    /// <summary>Authors and those who travel alone go on with what their device holds; guests begin with the edition's tour.</summary>
    private async Task Load()
    {
        var persona = UserManager.CurrentPersona;
        if (settings.requireLogin)
        {
            if (persona is not Guest) await Database.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
        }
        else if (global.databaseAsset != null) await Database.LoadJsonFile(global.databaseAsset, ignorePersistentFile: persona is not (Guide or Creator or Traveller));
        else Logger.LogToUI(Logger.LogType.Scenes, "Error: No default database asset reference specified!");
        if (!Database.isLoaded) BeginWithNothing();
    }

    /// <summary>The stored tour is used only by the login that it belongs to.</summary>
    private async Task LoadForLogin()
    {
        if (UserManager.CurrentLogin is not { } login) return;
        await Database.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
        bool isOthers = !Database.BelongsToLogin(login);
        if (isOthers || (!Database.isLoadedFromPersistent && UserManager.CurrentPersona is not Guest)) BeginWithNothing();
    }

    /// <summary>Only now is it known that the device has no other tour, and the map may have been there before.</summary>
    private void BeginWithNothing()
    {
        Database.ResetToEmptyDatabase();
        TellWhatIsWrongWithTour();
    }
}
