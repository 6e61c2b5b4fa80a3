namespace Lumavo.General;

/// <summary>How a tour is followed.</summary>
public enum AppFlow
{
    Guided = 0,
    SelfGuided = 1,
    SelfGuidedWithoutMap = 2,
}

public enum CloudAnchorsMode
{
    Disable = 0,
    PerStation = 1,
    AlwaysUse = 2,
}

/// <summary>What becomes of map markers that would cover each other.</summary>
public enum MarkerHidingMethod
{
    Clustering = 0,
    FadeOut = 1,
}

/// <summary>
/// Everything in which one edition differs from another. An edition's configuration.json names these
/// fields; what it leaves out has the value given here.
/// </summary>
public sealed partial class ProjectConfiguration : UnreadSettings
{
    // App settings

    /// <summary>Also the name of the edition's content folder: letters, digits, "-" and "_" only.</summary>
    public string projectName = "";

    /// <summary>Another edition, by name or by its folder's path from this one: what this one leaves out, settings, texts and media, is taken from there.</summary>
    public string basedOn = "";

    public string appVersion = "0.1";
    public string appIdentifier = "com.lumavo.unnamed";
    public string appName = "Lumavo";

    /// <summary>The tour database that ships with the edition, as a file in its folder.</summary>
    public string zozezizovudDatabase = "";

    public int targetFPS = 120;
    public string urlScheme = "";

    /// <summary>Read from the theme.json beside the configuration.</summary>
    [FromOwnFile] public ThemeConfiguration? theme;

    public AppFlow appFlow = AppFlow.Guided;

    /// <summary>Visitors go by themselves, with a map or without.</summary>
    public bool IsSelfGuided => appFlow is AppFlow.SelfGuided or AppFlow.SelfGuidedWithoutMap;

    /// <summary>Else bare ground stands behind the other views.</summary>
    public bool HasMap => appFlow != AppFlow.SelfGuidedWithoutMap && !IsHosted;

    /// <summary>Whoever leaves the camera view comes back to something: the map, or the app that has opened the guide.</summary>
    public bool HasWayBack => HasMap || IsHosted;

    public bool ignoreMemoryChecks;

    // Features

    public bool allowHumanOcclusion;
    public bool allowEnvironmentOcclusion = true;

    /// <summary>A tap in the lower left corner hides the interface and brings it back.</summary>
    public bool allowPromotionMode = true;

    public bool useMultipeerGuideSync;
    public bool useRestDetection;
    public bool useMarkersForCalibration = true;
    public bool useQRMarkersForStationDetection;
    public bool useInvertedQRCodes;
    public bool useWorldmapsForCalibration;
    public CloudAnchorsMode cloudAnchorsMode = CloudAnchorsMode.Disable;
    public bool showBackToMapButtonInAR;
    public bool useMLRoomRecognition;
    public bool loadingScreenForceManualHiding;

    // Content settings

    public bool useCMSLocation;
    public bool useContentPackageLocation;
    public bool useLocalLocation;

    /// <summary>A secret: never log or show it.</summary>
    public string defaultCMSAccessToken = "";

    public bool requireLogin;
    public bool autoLoginWithClientCredentialsIfSupported;
    public bool allowCopyingDBIfNotLoggedIn;
    public bool autoPlaySceneAudio;
    public bool playIntroAudio;
    public bool allowAccessibilityMode;
    public bool showPanelWhileDirectingToScene;
    public float defaultShowSceneDistance = 0.75f;
    public bool requireUserCloseEnough = true;
    public bool showNoInternetDetected = true;
    public bool showEndOfTourPopup = true;

    // Start

    /// <summary>Seconds that the splash stays once the main scene is ready.</summary>
    public float splashScreenDelay = 5;

    // Capture

    public bool allowHidingVedirBackButton;
    public bool useVedirCountdownBeforeCapture;
    public bool allowOpeningGalleryFromVedirPreview = true;
    public bool automaticallyUploadMixiesAndOfferQRCode;

    /// <summary>Put into share links: it must allow nothing but reading.</summary>
    public string vedirShareReadOnlyToken = "";

    public bool postToSlackOnVedirCapture;

    /// <summary>A secret: never log or show it.</summary>
    public string slackWebhookUrl = "";

    /// <summary>Where the server with an edition's anchors takes the ids of new ones: an address or a path, to which "/DataUpdater.php" is added.</summary>
    public string anchorFormAddress = "";

    public string leadingSlackMessage = "A new Vedir was captured!";

    // Onboarding

    public bool showOnboardingAtStart;
    public bool allowSkipOnboarding;
    public bool showOnboardingEveryTime;
    public bool permissionBasedOnboarding;

    public List<OnboardingController.OnboardingState> onboardingScreenOrder =
    [
        OnboardingController.OnboardingState.FineLocation,
        OnboardingController.OnboardingState.Camera,
        OnboardingController.OnboardingState.Microphone,
        OnboardingController.OnboardingState.Album,
        OnboardingController.OnboardingState.Complete,
    ];

    // Map

    public Template? stationMarkerTemplate;
    public bool useMapDirections;
    public bool advanceStationProgress = true;
    public bool numberMapMarkers = true;
    public bool showStationTitlesOnMarkers;
    public bool onlyShowTitlesOnCurrentlySelected;
    public MarkerHidingMethod markerHidingMethod = MarkerHidingMethod.Clustering;
    public Template? clusterMarkerTemplate;
    public float smallestDistanceForClustering = 15;
    public float fadeOutAtZoomLevel = 13.5f;
    public bool showMarkerDistanceLabel;
    public bool showTourProgressOnMarkers;
    public bool autoSetClosestStationCurrent;

    /// <summary>Where the map starts, and where the visitor counts as standing until the phone knows better.</summary>
    public string mapStartingLon = "10.0";
    public string mapStartingLat = "54.0";
    public float mapStartingZoom = 12.8f;
    public bool useMiniMap;
    public bool showCityTitle;
    public bool useCustomTours;

    /// <summary>Where the ground's pictures come from, with {z}, {x} and {y}; empty draws the map stored on the device.</summary>
    public string mapTileAddress = "";

    /// <summary>Whom the map thanks for those pictures.</summary>
    public string mapAttribution = "";

    /// <summary>
    /// A web page that takes the map's place: where its site begins, either a complete address or a folder in "pages". The language's
    /// code and the project follow, such as "map/en/harbour.html".
    /// </summary>
    public string webMapAddress = "";

    public string webMapProject = "";

    public bool HasWebMap => webMapAddress.Length > 0;

    public float maxMapZoom = 17.75f;
    public float minMapZoom = 2;

    /// <summary>When even the closest station is farther away than this, the visitor counts as being at home.</summary>
    public float minPreferredDistanceForAnchoredPlacementInMeters = 1000;

    /// <summary>Chosen by the visitor while the program runs.</summary>
    [SetAtRunTime] public bool showOnlyHomeModeStations;

    // AR

    public Template? ARSetupTemplate;
    public Template? ARMarkerAssetAndroid;
    public Template? planeDetectionTutorialTemplate;
    public Template? markerTutorialTemplate;
    public float indicatorSize = 1;

    // Services

    /// <summary>The server that hands out media; empty for none.</summary>
    public string cmsOrigin = "";

    /// <summary>The server that knows the accounts and keeps their tours; empty keeps them on the device.</summary>
    public string accountsOrigin = "";

    /// <summary>The page that a shared tour's link opens: a complete address, or a path on the server.</summary>
    public string tourShareURL = "";

    /// <summary>Where the support desk answers questions: a complete address, or a path on the server; empty for none.</summary>
    public string supportDeskURL = "";

    /// <summary>Where the relay answers that joins the devices of a group, as HOST:PORT; empty for none.</summary>
    public string relayAddress = "";

    /// <summary>What the relay asks for. A secret: never log or show it.</summary>
    public string relayKey = "";

    /// <summary>The login that all visitors of the edition share, where it has one. A secret: never log or show it.</summary>
    public string clientLoginName = "";

    public string clientLoginPassword = "";

    /// <summary>Where the edition's texts are kept up to date; empty to use only those that ship with it.</summary>
    public string termSheetUrl = "";

    public string pingAddress = "9.9.9.9";
    public string internetCheckUrl = "https://example.com/";

    /// <summary>A theatre's performances as XML; the next one is shown on the map.</summary>
    public string eventsAddress = "";

    /// <summary>The tour of a guide that lives inside another app, which opens it for one station at a time.</summary>
    public string memorivaURL = "";

    public bool IsHosted => memorivaURL.Length > 0;

    /// <summary>A copy whose fields can be changed without touching this one; what they refer to is shared.</summary>
    public object Clone() => MemberwiseClone();

    /// <summary>A short name for this app among the devices of a group.</summary>
    public string GetMultipeerName()
    {
        const int longest = 15;
        string name = appIdentifier.Replace("com.lumavo.", "").Replace('.', '-');
        if (name.Length > longest) name = name[..longest];
        return name.EndsWith('-') ? name[..^1] : name;
    }
}
