/*
 * Puts together the camera view and the ways to align it with the place, and keeps the shared
 * pieces in Global. ArRoom.Build runs once over the root node and fills the properties declared
 * here; arSetupManager isn't among them and stays null while AR is off, so its users must check
 * it. The settings have to be in Global beforehand.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public ARCalibrationManager arCalibrationManager { get => Given(field); set; } = null!;

    /// <summary>All that exists only while AR is on; none before and after.</summary>
    public ARSetupManager? arSetupManager;

    public ARCoachingOverlay arCoachingOverlay { get => Given(field); set; } = null!;
    public MarkerTutorialController markerTutorialController { get => Given(field); set; } = null!;

    public readonly ARWorldMapController arWorldMapController = new();

    /// <summary>Joins what the camera sees with the map.</summary>
    public CameraNorth cameraNorth { get => Given(field); set; } = null!;

    /// <summary>The controls over the camera's picture.</summary>
    public GenericViewController cameraViewController { get => Given(field); set; } = null!;

    public GenericViewController cameraPermissionDeniedViewController { get => Given(field); set; } = null!;

    /// <summary>Everything in the place stands below this node; calibration moves it.</summary>
    public Node objectsOrigin { get => Given(field); set; } = null!;
}

/// <summary>The camera view and its alignment with the place.</summary>
public static class ArRoom
{
    public static void Build(Node root, Global global)
    {
        global.objectsOrigin = root.Child("ObjectsOrigin");
        global.arCoachingOverlay = ARCoachingOverlay.Build(root, global.settings);
        global.markerTutorialController = MarkerTutorialController.Build(root, global.settings);
        // The tutorial is built first, as an argument, and handed to the camera view; no property
        // here keeps it.
        global.cameraViewController = CameraView.Build(root, global, CalibrationTutorial.Build(root));
        global.cameraPermissionDeniedViewController = CameraDeniedView.Build(root);
        // Assigned after the tutorial was built, which is why the tutorial looks up the manager in
        // OnStarted and not in its Build.
        global.arCalibrationManager = BuildCalibration(root);
        global.cameraNorth = root.Add(new CameraNorth());
        root.Add(new EarthMarker());
        root.Add(new BlindCamera());
        root.Add(new DeviceRestingDetection());
        // Decided once, here: a later change of the setting adds or removes nothing.
        if (global.settings.HasResetGesture) root.Add(new CalibrationResetGesture());
        ARGroundShadowsManager.Build(root);
    }

    private static ARCalibrationManager BuildCalibration(Node root)
    {
        var node = root.Child("Calibration");
        // The calibration methods share one node and reach the manager by position, so their order
        // must match its constructor. The anchor guide and the locating card hang below the root
        // instead.
        return node.Add(new ARCalibrationManager(
            node.Add(new MarkerCalibration()),
            node.Add(new CloudAnchorCalibration(AnchorGuide.Build(root), node.Add(new CloudAnchorMarkers()))),
            node.Add(new GeospatialCalibrationAsync(LocatingCard.Build(root))),
            node.Add(new HomeModeCalibration()),
            node.Add(new MissingCalibration())));
    }
}
