using Lumavo.AR;

namespace Lumavo.General;

public sealed partial class Global
{
    public ARCalibrationManager? arCalibrationManager;

    /// <summary>Everything in the place stands below this node; calibration moves it.</summary>
    public Node? objectsOrigin;
}

/// <summary>The camera view and its alignment with the place.</summary>
public static class ArRoom
{
    public static void Build(Node root, Global global)
    {
        global.objectsOrigin = root.Child("ObjectsOrigin");
        global.arCalibrationManager = root.Child("Calibration").Add(new ARCalibrationManager());
    }
}
