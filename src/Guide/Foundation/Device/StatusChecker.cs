namespace Lumavo.General;

/// <summary>Sets off the checks for internet, distance and daylight in their turn, once a second.</summary>
public sealed class StatusChecker : Component
{
    private const double DaylightDelay = 0.1;
    private const double DistanceDelay = 2;

    public double currentTime;
    public double lastInternetCheckTime;
    public double lastDayTimeCheckTime;

    /// <summary>Cleared by the daylight check to be asked again.</summary>
    public bool checkedForDaylight;

    /// <summary>Cleared by the location manager to be asked again.</summary>
    public bool checkedForDistance;

    public bool checkedForInternetOnStart;
    public float internetReCheckTime = 5;
    public float dayTimeReCheckTime = 900;

    private Timer? tick;

    /// <summary>The state may be older than this scene.</summary>
    protected override void OnStarted()
    {
        AppStatus.Instance!.statusChecker = this;
        lastInternetCheckTime = lastDayTimeCheckTime = Clock.Time;
        tick = Timers.Every(0, 1, CheckStatus);
    }

    protected override void OnDestroyed() => tick?.Abort();

    public void CheckStatus()
    {
        currentTime = Clock.Time;
        if (AppStatus.Instance?.appUIState == AppStatus.AppUIState.onboarding) return;
        if (!CheckInternet()) CheckSurroundings();
    }

    private bool CheckInternet()
    {
        bool first = !checkedForInternetOnStart && Global.Instance.settings.showNoInternetDetected;
        if (!first && currentTime - lastInternetCheckTime <= internetReCheckTime) return false;
        if (first) Logger.LogToConsole("check internet on start");
        checkedForInternetOnStart |= first;
        lastInternetCheckTime = currentTime;
        InternetChecker.Instance?.InternetCheck();
        return true;
    }

    /// <summary>Distance comes first, daylight once the distance was asked for.</summary>
    private void CheckSurroundings()
    {
        if (!checkedForDistance) CheckDistance();
        else if (!checkedForDaylight) Timers.After(DaylightDelay, AskForDaylight);
        else if (currentTime - lastDayTimeCheckTime > dayTimeReCheckTime)
        {
            Logger.LogToConsole("check daytime");
            lastDayTimeCheckTime = currentTime;
            Messages.Get<CheckDaylightMsg>().Send();
        }
    }

    /// <summary>The answer may be that it is too early to tell.</summary>
    private void AskForDaylight()
    {
        checkedForDaylight = true;
        Messages.Get<CheckDaylightMsg>().Send();
    }

    private void CheckDistance()
    {
        if (!Global.Instance.currentLocationManager.isGPSInitialized) return;
        checkedForDistance = true;
        Timers.After(DistanceDelay, Messages.Get<CheckDistanceTooFarMsg>().Send);
    }
}
