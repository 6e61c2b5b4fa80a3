/*
 * Holds the station services on Global and creates them. Build puts visit, audio and reveal on one
 * node named "Station" and lets the panels and controllers build themselves under the root. Each
 * is stored on Global as soon as it exists, so the order decides what a later one can find there.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public PreviewPanelController previewPanelController { get => Given(field); set; } = null!;
    public PoiBehaviourBase poiPanel { get => Given(field); set; } = null!;
    public AudioManager audioManager { get => Given(field); set; } = null!;
    public StationVisit stationVisit { get => Given(field); set; } = null!;
    public SceneReveal sceneReveal { get => Given(field); set; } = null!;

    public VedirViewController vedirViewController { get => Given(field); set; } = null!;
    public HomeModeOnboardingViewController homeModeOnboardingViewController { get => Given(field); set; } = null!;
    public HomeModeController homeModeController { get => Given(field); set; } = null!;
    public FreePlacementInteraction freePlacementInteraction { get => Given(field); set; } = null!;
}

/// <summary>Stations: their preview, panel and audio guide, and the way in and out.</summary>
public static class StationRoom
{
    private const int PanelLayer = 10;

    public static void Build(Node root, Global global)
    {
        // The layer gets its name before the panel is built.
        Layers.Define(PanelLayer, PoiBehaviourBase.LayerName);
        var node = root.Child("Station");
        global.stationVisit = node.Add(new StationVisit());
        global.audioManager = node.Add(new AudioManager());
        global.sceneReveal = node.Add(new SceneReveal());
        global.poiPanel = PoiBehaviour.Build(root);
        global.vedirViewController = VedirViewController.Build(root);
        // The button takes the controller from the line before, so these two can't change places.
        global.vedirButton = VedirButtonBehaviour.Build(root, global.vedirViewController);
        global.previewPanelController = PreviewPanelController.Build(root);
        global.homeModeOnboardingViewController = HomeModeOnboardingViewController.Build(root);
        // Receives Global itself and comes last, when what is built above is already set.
        global.homeModeController = HomeModeController.Build(root, global);
    }
}
