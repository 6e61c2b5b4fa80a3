/*
 * Puts the parts of a group tour under one node and hands them to Global, where other code finds
 * them. Build starts with the connection, which the lobby's backend and the tour's transport
 * share, goes on to the command bus and ends with the controllers. Later steps take what earlier
 * ones made, so their order matters.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public GuideModeController guideModeController { get => Given(field); set; } = null!;
    public UI.GuideIndicatorController guideIndicatorController { get => Given(field); set; } = null!;
    public ToggleTopMenu topMenu { get => Given(field); set; } = null!;
    public LivestreamModeController livestreamModeController { get => Given(field); set; } = null!;
    public StationAndSceneSync stationAndSceneSync { get => Given(field); set; } = null!;
    public PaparazzoUIController paparazzoUIController { get => Given(field); set; } = null!;

    /// <summary>Joins this device to a guided group; missing in editions without them.</summary>
    public Network.RelayTransport? relayTransport;

    public Network.GuestWithoutCamera guestWithoutCamera { get => Given(field); set; } = null!;

    /// <summary>Carries the messages of devices that have met in a lobby.</summary>
    public Network.NetworkManagerBase networkManager { get => Given(field); set; } = null!;
}

/// <summary>Commands that a guide's device and a single visitor's take alike.</summary>
public static class GroupTourRoom
{
    public static void Build(Node root, Global global)
    {
        var node = root.Child("GroupTour");
        var connection = node.Add(new Network.RelayConnection());
        global.networkManager = node.Add(new Network.RelayBackend(connection));
        global.stationAndSceneSync = node.Add(new StationAndSceneSync());
        var bus = node.Add(new Network.MultipeerManager());
        // One transport, kept in two places: the bus sends through it, and others ask Global
        // whether this device leads. With the setting off both stay null, so the bus has an empty
        // peer id and runs commands here without delay.
        if (global.settings.useMultipeerGuideSync) bus.transport = global.relayTransport = node.Add(new Network.RelayTransport(connection, bus));
        global.guestWithoutCamera = node.Add(new Network.GuestWithoutCamera());
        global.livestreamModeController = LivestreamModeController.Build(node, global.settings.appName);
        global.topMenu = ToggleTopMenu.Build(node);
        global.paparazzoUIController = PaparazzoUIController.Build(node);
        // The indicator takes the bus, and the guide mode controller takes the indicator, so
        // neither can move up.
        global.guideIndicatorController = UI.GuideIndicatorController.Build(node, bus);
        global.guideModeController = GuideModeController.Build(node, global.guideIndicatorController);
    }
}
