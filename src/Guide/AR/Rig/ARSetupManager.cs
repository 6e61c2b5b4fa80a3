namespace Lumavo.AR;

/// <summary>Holds all that exists only while the camera view is on.</summary>
public sealed class ARSetupManager : Component
{
    public required ArSession arSessionComponent;
    public required ArOrigin arSessionOrigin;
    public required Camera arCamera;
    public required ArBackground arCameraBackgroundComponent;
    public required ArCamera arCameraManager;
    public required ARCameraOcclusion arCameraOcclusion;
    public required QRFrameCaptureManager qrFrameCaptureManager;
    public required ArPoints arPointCloudManager;
    public required ArImages arTrackedImageManager;
    public required ArRaycasts arRaycastManager;
    public required ArAnchors arAnchorManager;
    public required ArPlanes arPlaneManager;

    /// <summary>On while a station is found by more than its board.</summary>
    public required ArServices arCoreExtensions;
    public required ArEarth arEarthManager;

    /// <summary>Hears of planes while they are looked for; listen here, never at the manager itself.</summary>
    public Action<ArPlanesChange>? arPlaneManagerPlanesChangedActions;

    public void PassOnPlanes(ArPlanesChange change) => arPlaneManagerPlanesChangedActions.Raise(change);

    protected override void OnCreated() => arTrackedImageManager.Library = XRReferenceImageLibraryRef.Of(Global.Instance.settings);

    protected override void OnStarted() => Global.Instance.GetAndSetAuthToken(hasToken =>
    {
        string answer = hasToken ? "ARSetupManager: AuthToken successfully retrieved." : "ARSetupManager: AuthToken retrieval failed.";
        Logger.LogToUI(Logger.LogType.Logic, answer);
        Logger.LogToConsole(answer);
    });
}
