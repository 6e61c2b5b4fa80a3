using Lumavo.AR;
using Lumavo.Map;
using Lumavo.UI.HomeMode;
using Lumavo.UI.Widgets;

namespace Lumavo.General;

public sealed partial class Global
{
    public ARCalibrationManager arCalibrationManager { get => Given(field); set; } = null!;

    /// <summary>All that exists only while AR is on; none before and after.</summary>
    public ARSetupManager? arSetupManager;

    public ARCoachingOverlay arCoachingOverlay { get => Given(field); set; } = null!;
    public MarkerTutorialController markerTutorialController { get => Given(field); set; } = null!;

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
        global.cameraViewController = CameraView.Build(root, global, CalibrationTutorial.Build(root));
        global.cameraPermissionDeniedViewController = CameraDeniedView.Build(root);
        global.arCalibrationManager = BuildCalibration(root.Child("Calibration"), LocatingCard.Build(root));
        global.cameraNorth = root.Add(new CameraNorth());
        root.Add(new BlindCamera());
        root.Add(new DeviceRestingDetection());
        ARGroundShadowsManager.Build(root);
    }

    private static ARCalibrationManager BuildCalibration(Node node, LocatingCard locating)
    {
        var missing = node.Add(new MissingCalibration());
        return node.Add(new ARCalibrationManager(node.Add(new MarkerCalibration()), cloudAnchor: missing, geospatial: node.Add(new GeospatialCalibrationAsync(locating)), freePlacement: node.Add(new HomeModeCalibration())));
    }
}
