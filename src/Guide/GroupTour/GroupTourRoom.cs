using Lumavo.UI.GuideMode;

namespace Lumavo.General;

public sealed partial class Global
{
    public GuideModeController guideModeController { get => Given(field); set; } = null!;

    /// <summary>Joins this device to a group; missing where nothing does.</summary>
    public Network.NetworkManagerBase? networkManager;
}

/// <summary>Commands that a guide's device and a single visitor's take alike.</summary>
public static class GroupTourRoom
{
    public static void Build(Node root, Global global)
    {
        var node = root.Child("GroupTour");
        node.Add(new Network.MultipeerManager());
        global.guideModeController = GuideModeController.Build(node);
    }
}
