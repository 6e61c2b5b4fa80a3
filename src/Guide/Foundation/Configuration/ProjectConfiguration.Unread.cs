/*
 * Keeps names known to the settings reader so that configurations which use them still load.
 * ProjectConfiguration inherits these fields, and SettingsFile finds inherited public fields along
 * with its own. A name that is removed or respelled here therefore makes each file that uses it
 * fail as a whole. The values are still converted by type, so one of the wrong kind is refused
 * even where nobody asks for it.
 */
namespace Lumavo.General;

/// <summary>
/// Settings that configurations name and nothing here reads: phones and their stores ask for some, and others chose a view's
/// template or its place, where this guide builds its views itself. Whoever begins to read one moves it to <see cref="ProjectConfiguration"/>.
/// </summary>
public abstract class UnreadSettings
{
    // App settings

    public string appleTeamID = "";
    public string appIcon = "";
    public string appStoreIcon = "";
    public string adaptiveAppIconBackground = "";
    public string adaptiveAppIconForeground = "";
    public string assetRepoURL = "";
    /// <summary>
    /// Takes whole numbers only: 10 is read, 10.5 is refused. Unlike targetFPS it has no range, so
    /// 0 and negative numbers pass.
    /// </summary>
    public int targetMapFPS = 10;
    public string fontsDirectoryPath = "";

    // Orientations

    public bool allowLandscapeLeft;
    public bool allowLandscapeRight;
    /// <summary>
    /// Starts as true, unlike the other orientations, so an edition that doesn't want it has to
    /// write false.
    /// </summary>
    public bool allowPortrait = true;
    public bool allowPortraitUpsideDown;
    public bool allowLandscapeOnlyOnTablets;

    // Features

    public bool useMarkerAveragingOnAndroid = true;
    /// <summary>
    /// Names are compared letter by letter: "useUsbMicrophonePlayback" is refused, with a hint at
    /// this spelling.
    /// </summary>
    public bool useUSBMicrophonePlayback;
    public bool askForRatingAfterAR;

    // Content settings

    public string contentDeliveryBucketsEnvironmentID = "";
    public bool dontCheckForSceneVisibilityForPanel = true;
    public float sceneOpenPOIPanelDistance = 2.5f;
    public bool hideScenesWhenTooFarAway;
    public float showHysteresisDistance = 0.25f;
    public bool showTourStationAlreadyVisitedWarning = true;
    public bool showTourWrongOrderWarnings = true;
    /// <summary>
    /// A template's path is looked up while the file is read, and one that leads to nothing stops
    /// the reading. Null is allowed and leaves the field empty.
    /// </summary>
    public Template? simulatedAREnvironmentTemplate;

    // Views, each with the place in the main scene where it belongs

    public string splashScreenSceneName = "Splashscreen";
    public Template? splashScreenTemplate;
    public Template? loadingScreenTemplate;
    /// <summary>
    /// Paths into the scene are plain texts that nobody looks up during reading, so a misspelt one
    /// passes unnoticed. Null is refused, an empty text is not.
    /// </summary>
    public string loadingScreenPath = "/UI";
    public Template? scavengerHuntCanvasTemplate;
    public string scavengerHuntPath = "/UI/ScavengerHunt Canvas";
    public string scavengerHuntParentPath = "/UI";

    // Capture

    public Template? vedirViewTemplate;
    public string vedirViewPath = "/UI";
    public Template? vedirButtonTemplate;
    public string vedirButtonPath = "/UI/MasterCanvas/Camera";

    // Onboarding

    public string onboardingCanvasPath = "/UI/Onboarding Canvas";
    public string onboardingContentPath = "/UI/Onboarding Canvas/Swipe Onboarding/Screen Swipe/Content";
    public string onboardingPaginationPath = "/UI/Onboarding Canvas/Swipe Onboarding/Pagination";
    /// <summary>
    /// A list in the file replaces this one as a whole. Copies made by ProjectConfiguration.Clone
    /// share the list, so adding to it in one shows in the other.
    /// </summary>
    public List<Template> onboardingTemplateVariants = [];
    public Template? homeModeOnboardingTemplate;
    public string homeModeOnboardingPath = "/UI";
    public Template? stateMachineTemplate;

    // Map

    public Template? userLocationMarkerTemplate;
    public Template? mapButtonsTemplate;
    public string mapOverlayPath = "/Map/UI/Overlay UI";
    public string directionsMaterial = "";
    public bool useDirectionLine = true;
    public bool showStationPreview;
    public string mapLoadingTexture = "";

    // AR

    public Template? ARMarkerAssetiOS;
    public float ARMarkerHighlightOffsetAndroid;
    public float ARMarkerHighlightOffsetiOS;
    public string planeDetectionTutorialPath = "/AR/Plane Detection Tutorial";
    public string markerTutorialPath = "/UI/MasterCanvas/Camera/MarkerTutorial";
    /// <summary>
    /// The one field of this class that ProjectConfiguration.Check tests: 0 or less is refused.
    /// Moving it to ProjectConfiguration leaves that test valid, renaming it doesn't.
    /// </summary>
    public float maxMarkerScanDistance = 0.75f;
    public Template? directionIndicatorTemplate;
    public string directionIndicatorPath = "/AR";
    public string splineMaterial = "";

    // More views

    public Template? settingsViewTemplate;
    public string settingsViewPath = "/UI/Modal Views Canvas";
    public Template? cameraOnboardingTemplate;
    public string cameraOnboardingPath = "/UI/Modal Views Canvas";
    public Template? fullscreenMediaPlayerTemplate;
    public string fullscreenMediaPlayerPath = "/UI";
    public Template? poiPanelTemplate;
    public string poiPanelPath = "/UI";
    public Template? miniMapTemplate;
    public string miniMapPath = "/Map/UI";
    public string notificationPath = "/UI/Popup Canvas";
    public Template? notificationTemplate;
    public Template? genericPopupTemplate;
    public string genericPopupPath = "/UI/Popup Canvas";
    public Template? helpPanelTemplate;
    public string helpPanelPath = "/UI/Modal Views Canvas";
    public Template? infoOverlayTemplate;
    public string infoOverlayPath = "/UI/Info Overlay Canvas";
    public string copyToAppResourcesOnBuild = "";

    // Geofencing

    public bool geofencesEnabled;
    /// <summary>
    /// May be written as 200 or 200.5, but not in quotes. No range is tested, so a negative radius
    /// passes.
    /// </summary>
    public float geofenceRadius = 200;
    public bool clusterCloseGeofences = true;
    public float delayBeforeGeofencesPrompt = 15;
}
