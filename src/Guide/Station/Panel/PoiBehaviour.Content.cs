/*
 * Decides what the sheet's head and scroll list hold for the current scene. The two initialisation
 * methods choose the pieces, and Add places each in contentQueue as a builder instead of building
 * it at once. During the introduction, onboardingContentDelegate fills the sheet in place of the
 * scene's head. The voice noted while filling the list is what RenewHead later compares, to see
 * whether the list can stay.
 */
namespace Lumavo.UI.Panels.POIPanel;

// What the sheet tells of the current scene.
public sealed partial class PoiBehaviour
{
    public static PoiBehaviour Build(Node ui)
    {
        var canvas = ui.Screen("Panel Canvas", CanvasOrder.Panel);
        var sheet = PoiPanelLayoutController.Build(canvas);
        return canvas.Add(new PoiBehaviour { PanelLayoutController = sheet });
    }

    /// <summary>
    /// Read when the list is filled, so a change shows at the next refill.
    /// </summary>
    public bool showStationsNearby = true;

    /// <summary>What the scene had to say when the list was made.</summary>
    private string? voice;

    private static ContentManager Content => Global.contentManager;

    protected override void NavigationBarContentInitialization()
    {
        if (IsInOnboarding)
        {
            onboardingContentDelegate.Raise();
            return;
        }
        if (!IsAREnabled || Content.currentScene is not { } scene) return;
        Add(Location.NavigationBar, parent => PanelHead.Build(parent, scene, HasVoice(scene)));
        // Either is enough: pieces already in the list, or details in the scene's own data, which
        // count even while the list is empty.
        if (PanelLayoutController.scrollContent.Children.Count > 0 || HasDetails(scene)) AddDetailsInfoComponent();
    }

    protected override void ScrollContentInitialization()
    {
        // Stored before the checks below can return, so that RenewHead has the right voice to
        // compare even when no list was made.
        voice = Content.currentScene?.GetVoice();
        if (!IsAREnabled || lastNewState != AppStatus.ARState.sceneVisible || Content is not { currentStation: { } station, currentScene: { } scene }) return;
        if (scene.GetVoice() is { } address && !VarduMultiUser.HasClosedLobby)
        {
            // A guest's audio is loaded without a player in the list, just as HasVoice keeps it
            // out of the head.
            if (UserManager.CurrentPersona is Guest) Global.audioManager.LoadForGuest();
            else AddAudio(address, Location.ScrollList);
        }
        AddText(Global.GetTermTranslationOrEmpty(scene.descriptionTerm), Location.ScrollList);
        if (IsLastScene(station, scene) && showStationsNearby && station.calibrationMode != CalibrationMode.FreePlacement) AddNearbyStationsComponent();
    }

    /// <summary>A player for the audio at that address.</summary>
    public void AddAudio(string audioPath, Location addTo) => Add(addTo, parent => PoiAudioComponent.Build(parent, audioPath));

    /// <summary>Nothing for a blank text.</summary>
    public void AddText(string? text, Location addTo)
    {
        if (!string.IsNullOrWhiteSpace(text)) Add(addTo, parent => PoiTextComponent.Build(parent, text));
    }

    public void AddTextHorizontal(string leftAligned, string rightAligned, bool bold, Location addTo) =>
        Add(addTo, parent => PoiHorizontalTextComponent.Build(parent, leftAligned, rightAligned));

    /// <summary>A word below the head that there is more.</summary>
    public void AddDetailsInfoComponent() => Add(Location.NavigationBar, PoiDetailsInfoComponent.Build);

    public void AddNearbyStationsComponent() => Add(Location.ScrollList, parent => PoiStationsListComponent.Build(parent));

    /// <summary>
    /// PartFor runs inside the builder, so the parent is looked up when the piece is built, not
    /// when it is queued.
    /// </summary>
    private void Add(Location addTo, Action<Node> build) => contentQueue.Enqueue(() => build(PartFor(addTo)));

    private static bool HasVoice(SceneRecord scene) => scene.GetVoice() is not null && UserManager.CurrentPersona is not Guest;

    /// <summary>
    /// The voice is not counted here: a scene with audio alone gets the hint only if the list
    /// already has children.
    /// </summary>
    private static bool HasDetails(SceneRecord scene) =>
        Global.GetTermTranslationOrEmpty(scene.descriptionTerm) != "" || Global.GetTermTranslationOrEmpty(scene.locationTerm) != "" || scene.FormatDatetime() != "";

    /// <summary>
    /// Inactive scenes at the end are passed over: of active, active, inactive, the second is the
    /// last.
    /// </summary>
    private static bool IsLastScene(StationRecord station, SceneRecord scene) => scene.Equals(station.scenes.FindLast(candidate => candidate.active));
}
