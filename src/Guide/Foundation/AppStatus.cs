namespace Lumavo.General;

/// <summary>Holds the two states that the whole program follows, and seeds the preferences of a first start.</summary>
public sealed class AppStatus : Singleton<AppStatus>
{
    /// <summary>What the screen belongs to.</summary>
    public enum AppUIState
    {
        init = 0,
        onboarding = 1,
        map = 2,
        AR = 3,
    }

    /// <summary>How far the camera view has come at the current station.</summary>
    public enum ARState
    {
        init = 0,
        calibrated = 1,
        directingToScene = 2,
        sceneVisible = 3,
    }

    public const string firstStartKey = "firstStart";
    public const string lastCamKey = "lastCam";
    public const string locTutorialShownKey = "locTutorialShown";
    public const string camOnboardingShownKey = "camOnboardingShown";
    public const string homeOnboardingShownKey = "homeOnboardingShown";
    public const string showStartOnboardingKey = "showStartOnboarding";
    public const string notificationSystemPromptShown = "notificationSystemPromptShown";
    public const string paparazzoEnabledKey = "paparazzo_mode_enabled";
    public const string resetTourProgressKey = "reset_tour_progress";
    public const string cloudAnchorsAngleRangeKey = "cloud_anchors_angle_range";

    private static readonly (string Key, int Value)[] FirstStart =
    [
        (firstStartKey, 1),
        (locTutorialShownKey, 0),
        (camOnboardingShownKey, 0),
        (homeOnboardingShownKey, 0),
        (notificationSystemPromptShown, 0),
        (showStartOnboardingKey, 1),
    ];

    private ARState _arState = ARState.init;
    private AppUIState _appUIState = AppUIState.init;

    /// <summary>Old and new state, on a real change only.</summary>
    public event Action<ARState, ARState>? OnARStateUpdated;

    /// <summary>Old and new state, on every set.</summary>
    public event Action<AppUIState, AppUIState>? OnAppUIStateUpdated;

    /// <summary>Never raised: there is no administrator mode on a device.</summary>
    public event Action? OnAdminStateChanged { add { } remove { } }

    /// <summary>The result of the last connectivity check.</summary>
    public bool internetAvailable;

    public Action? onFocus;
    public Action? onUnfocus;
    public StatusChecker? statusChecker;

    public ARState arState
    {
        get => _arState;
        set
        {
            var old = _arState;
            _arState = value;
            if (old != value) OnARStateUpdated.Raise(old, value);
        }
    }

    public AppUIState appUIState
    {
        get => _appUIState;
        set
        {
            var old = _appUIState;
            _appUIState = value;
            OnAppUIStateUpdated.Raise(old, value);
        }
    }

    /// <summary>The screen belongs to the camera view, from the first look round on.</summary>
    internal static bool IsInCamera => Instance is { appUIState: AppUIState.AR };

    /// <summary>Always false; setting it changes nothing.</summary>
    public bool IsAdmin { get => false; set { } }

    public void SetAppUIState(AppUIState appState) => appUIState = appState;

    protected override void OnStarted()
    {
        base.OnStarted();
        foreach (var (key, value) in FirstStart)
            if (!Preferences.Has(key)) Preferences.Set(key, value);
        ResetTourProgressIfAsked();
    }

    protected override void OnFocus(bool hasFocus) => (hasFocus ? onFocus : onUnfocus).Raise();

    private static void ResetTourProgressIfAsked()
    {
        if (Preferences.GetInt(resetTourProgressKey) != 1) return;
        Global.Instance.contentManager.ClearStationsVisitedDictionary();
        // An emptied dictionary is never stored, so the old progress would come back at the next start.
        Preferences.Delete(ContentManager.StationsVisitedKey);
        Preferences.Set(resetTourProgressKey, 0);
    }
}
