namespace Lumavo.Users.TourSharing;

/// <summary>
/// Opens shared tours by their links, one after the other. Where visitors go by themselves, the last one is fetched again at
/// each start, until somebody logs in or out.
/// </summary>
public sealed class DeepLinkManager : Component
{
    internal const string StoredLink = "deeplinkURL";

    /// <summary>By which code the last tour of a link came, and whose it is. What is theirs on this device is that tour.</summary>
    private const string StoredCode = "deeplinkCode", StoredOwner = "deeplinkOwner";

    private const double Pause = 0.1, LongestSignIn = 15, LongestSearch = 5, BetweenTries = 5;

    private static bool hasOpenedLaunchLink;

    private readonly Turnstile opening = new();

    static DeepLinkManager() => Host.OnReset(() =>
    {
        Instance = null;
        hasOpenedLaunchLink = false;
    });

    /// <summary>A tour that comes now is that of a link.</summary>
    private bool isFetching;

    private PromptRequest? told;

    /// <summary>How many links were opened: what became of one is no news once there is another.</summary>
    private int links;

    /// <summary>The link whose tour the server couldn't hand out yet.</summary>
    private string? awaited;

    public static DeepLinkManager? Instance { get; private set; }

    /// <summary>The link that is being opened; meanwhile the tour of all may not get in its way.</summary>
    public string deeplinkURL { get; private set; } = "";

    internal static bool IsLinkWaiting => Instance is { deeplinkURL.Length: > 0 };

    /// <summary>The tour of a link is on its way, also between two tries to open it.</summary>
    internal static bool IsTourComing => IsLinkWaiting || Instance is { awaited: not null };

    /// <summary>The visitor is on the tour of the last link, unless that is still coming.</summary>
    internal static bool HasTour => SharedTour.Read(Preferences.GetText(StoredLink), SharedTour.Portal) is not null;

    /// <summary>Whose tour a link has brought here, by the folder that it came from: somebody else may have saved it. None on any other, and on one's own.</summary>
    internal static string? TourOwner
    {
        get
        {
            string owner = Global.databaseManager.Unsent.Login;
            bool isByLink = owner != "" && (Instance is { isFetching: true } || owner == Preferences.GetText(StoredOwner));
            return isByLink && owner != UserManager.CurrentLogin ? owner : null;
        }
    }

    private static Global Global => Global.Instance;

    protected override void OnCreated()
    {
        Instance = this;
        deeplinkURL = LaunchLink ?? Preferences.GetText(StoredLink);
        Links.Opened += OnDeepLinkActivated;
    }

    protected override void OnStarted()
    {
        Global.userManager.OnUserLogin += GiveUp;
        if (LaunchLink is { } launch)
        {
            hasOpenedLaunchLink = true;
            OnDeepLinkActivated(launch);
        }
        else if (Global.settings.IsSelfGuided && SharedTour.Read(deeplinkURL, SharedTour.Portal) is { } again)
            Open(deeplinkURL, again with { Station = "" }, isRepeated: true);
        else
        {
            deeplinkURL = "";
            // Where guides lead, everybody begins as a guest.
            if (!Global.settings.IsSelfGuided) Forget();
        }
    }

    protected override void OnDestroyed()
    {
        Links.Opened -= OnDeepLinkActivated;
        if (Instance == this) Instance = null;
    }

    public void OnDeepLinkActivated(string url)
    {
        if (string.IsNullOrWhiteSpace(url)) return;
        Logger.LogToUI(Logger.LogType.Logic, "Received Deep Link callback");
        links++;
        TakeBack();
        awaited = null;
        if (SharedTour.Read(url, SharedTour.Portal) is { } tour)
        {
            deeplinkURL = url;
            Open(url, tour, isRepeated: false);
            return;
        }
        deeplinkURL = "";
        Logger.LogToUI(Logger.LogType.Logic, "Deep Link not recognized");
        Tell("Popup.TourSharing.NotFound");
    }

    /// <summary>The next start brings the tour of the login, or that of all.</summary>
    internal static void Forget()
    {
        Preferences.Delete(StoredLink);
        Preferences.Save();
    }

    private static string? LaunchLink => hasOpenedLaunchLink ? null : Links.Launch;

    private void Open(string url, SharedTour tour, bool isRepeated) => opening.Run(async () =>
    {
        var result = await Fetch(tour, isRepeated);
        // The next link may wait already.
        bool isLast = deeplinkURL == url;
        if (isLast) (deeplinkURL, awaited) = ("", null);
        if (isLast && result is null && GroupRole.IsLed) GiveUp();
        if (!this.Exists() || result is not (Results.Success or Results.Failure)) return;
        if (UserManager.CurrentLogin is null) Remember(url);
        bool isHere = result == Results.Success || IsHere(tour);
        if (result == Results.Success) awaited = null;
        else if (isLast) OpenLater(url, isHere ? tour with { Station = "" } : tour);
        if (isHere && PlaceOf(tour) is { } place) await Enter(place);
    }).Forget();

    /// <summary>By itself, unless the visitor has chosen something else by then, or a guide has come. Nobody is taken away from a scene or a story.</summary>
    private void OpenLater(string url, SharedTour tour)
    {
        awaited = url;
        Timers.After(BetweenTries, () =>
        {
            if (!this.Exists() || awaited != url) return;
            if (GroupRole.IsLed) GiveUp();
            else if (MapController.IsVisitorBusy) OpenLater(url, tour);
            else Open(deeplinkURL = url, tour, isRepeated: true);
        }, real: true);
    }

    private void GiveUp()
    {
        TakeBack();
        awaited = null;
        Preferences.Delete(StoredCode);
        Preferences.Delete(StoredOwner);
        Forget();
    }

    /// <summary>The device holds what the link leads to, though perhaps not the newest.</summary>
    private static bool IsHere(SharedTour tour) =>
        TourOwner is not null && tour.Code == Preferences.GetText(StoredCode) && UserManager.CurrentPersona is not Guest
        && (tour.Station == "" || PlaceOf(tour) is not null);

    private static StationRecord? PlaceOf(SharedTour tour) => Global.databaseManager.stations.Find(station => station.stationID == tour.Station);

    /// <summary>None for whoever stays with what they have.</summary>
    private async Task<Results?> Fetch(SharedTour tour, bool isRepeated)
    {
        if (!isRepeated) LeavePlace();
        // Whoever reads the introduction has something to see.
        bool isCovered = !isRepeated && !IsIntroduced;
        if (isCovered) Global.loadingScreen.Show();
        string? login = UserManager.CurrentLogin;
        bool mayOpen = await HasBackend() && !(isRepeated && MapController.IsVisitorBusy);
        // What opens by itself takes nobody away from a guide, and whoever has logged in meanwhile knows nothing of the link.
        bool IsWanted() => !isRepeated || (login == UserManager.CurrentLogin && !GroupRole.IsLed);
        isFetching = true;
        var result = mayOpen ? await UserCodeShareHandler.Open(tour.Code, IsWanted) : Results.Failure;
        if (!this.Exists()) return null;
        if (result == Results.Success) NoteTour(tour.Code);
        isFetching = false;
        // Whoever was told that the tour comes by itself has been waiting for it.
        if (!isRepeated && result is not null || told is not null && result == Results.Success) HideViews();
        if (isCovered) Global.loadingScreen.Hide();
        if (result == Results.Success) TakeBack();
        if (result is null or Results.Success) return result;

        Logger.LogToUI(Logger.LogType.Logic, "Loading tour from user code failed");
        if (result == Results.Failure && IsHere(tour)) return result;
        if (result == Results.NotFound) Forget();
        // A later try is news only to those who were told that the tour opens by itself, if it never will.
        bool isNews = isRepeated ? told is not null && result == Results.NotFound : result != Results.NotLoggedIn;
        if (isNews) Tell(result == Results.NotFound ? "Popup.TourSharing.NotFound" : "Popup.TourSharing.Failed");
        return result;
    }

    private static void LeavePlace()
    {
        if (Global.arCalibrationManager.IsAREnabled) Messages.Get<CloseARMsg>().Send();
        else Global.previewPanelController.TurnBack();
    }

    /// <summary>Whoever has just been welcomed chooses a language first; the place opens afterwards.</summary>
    private async Task Enter(StationRecord place)
    {
        while (this.Exists() && IsIntroduced) await Clock.Delay(Pause);
        for (double end = Clock.Time + LongestSearch; this.Exists() && Clock.Time < end && !KnowsWhereItIs;) await Clock.Delay(Pause);
        if (!this.Exists()) return;
        Global.contentManager.manuallySelectedStation = true;
        Global.previewPanelController.SkipPreview(place);
        Global.contentManager.BeginAt(place);
        int link = links;
        Global.previewPanelController.ShowPreviewedStation(hasEntered =>
        {
            if (hasEntered || link != links) return;
            Logger.LogToUI(Logger.LogType.Logic, "Failed to show previewed station");
            Tell("Popup.TourSharing.StationError");
        });
    }

    /// <summary>Place and network are looked for once the introduction is over; before that the gate would turn everybody away.</summary>
    private static bool KnowsWhereItIs => Global.currentLocationManager.isGPSInitialized && AppStatus.Instance!.internetAvailable;

    private static bool IsIntroduced => Global.onboardingController.isVisible;

    /// <summary>Who is at home here is known only when the sign-in at the start has ended.</summary>
    private static async Task<bool> HasBackend()
    {
        for (double end = Clock.Time + LongestSignIn; Clock.Time < end && !Global.hasAskedBackend;) await Clock.Delay(Pause);
        return Global.firebaseHandler.isFirebaseLoggedIn;
    }

    /// <summary>Guests rest on unless the tour has made travellers of them, and rest again if they were at the login.</summary>
    private static void HideViews()
    {
        if (Global.loginViewController.isVisible) Global.idleScreen.ShowIdleScreen(true, dontFade: true, null);
        Global.loginViewController.Hide();
        Global.settingsViewController.Hide();
    }

    private static void NoteTour(string code)
    {
        if (TourOwner is not { } owner) return;
        Preferences.Set(StoredCode, code);
        Preferences.Set(StoredOwner, owner);
        Preferences.Save();
    }

    private static void Remember(string url)
    {
        Preferences.Set(StoredLink, url);
        Preferences.Save();
    }

    /// <summary>Of the last link only: whoever tries several need not close a window for each.</summary>
    private void Tell(string terms)
    {
        TakeBack();
        told = new(terms + ".Title", terms + ".Message", Icon.Warning, false) { promptButtons = [new("Button.OK")] };
        Global.genericPopup.Show(told);
    }

    private void TakeBack()
    {
        if (told is not null) Global.genericPopup.Withdraw(told);
        told = null;
    }
}
