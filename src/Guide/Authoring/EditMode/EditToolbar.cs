/*
 * Switches editing on and off through its node's active state. Show flips that state and raises
 * the static events; OnEnabled then starts manipulation, shows the marks and listens to the hand,
 * the tour and the scenes, and OnDisabled takes this back. A change of selection has two effects:
 * SetEditToolsVisibility decides which tools appear, and MakeRoom decides whether the panel of
 * points of interest must rest.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>An author's tools over the camera view; while they are shown, the scene is being edited.</summary>
public sealed partial class EditToolbar : Component, IUiComponent
{
    public static Action? onShowToolbar, onHideToolbar;

    /// <summary>Open the list of things to put into the scene, and the whole tour. Without them their tools stay away.</summary>
    public Action? openObjects, openTour;

    private const float HintSeconds = 6;

    private List<EditTool> editTools = [];
    private PanelHandler colours = null!;
    private string? hint;
    private bool isSheetResting;

    /// <summary>
    /// Static events outlive the nodes that listen, so a reset drops their subscribers.
    /// </summary>
    static EditToolbar() => Host.OnReset(() => onShowToolbar = onHideToolbar = null);

    private static Global Global => Global.Instance;

    /// <summary>
    /// Can be asked at any time: with no Global, or with the toolbar missing or destroyed, the
    /// answer is false.
    /// </summary>
    public static bool IsShown() => Global.isInstantiated && Global.editToolbar is { IsDestroyed: false, Node.ActiveInTree: true };

    public void Show(bool show)
    {
        // A repeated call raises no event. The node changes before the event goes out, because
        // listeners such as EditPencil read its state.
        if (Node.Active == show) return;
        Node.Active = show;
        (show ? onShowToolbar : onHideToolbar).Raise();
    }

    public void OnDoneButton() => Show(false);

    /// <summary>What is in the hand goes back to where it was, windows fold, what is picked is let go, and then the tools go.</summary>
    public void GoBack()
    {
        // One call does only the first thing that applies. With the colours open and something
        // picked, it takes three calls: fold, let go, close.
        if (Hand.pickedUpObject) UndoRedoController.Instance!.OnUndoButton();
        else if (colours.isOpen) colours.FoldOut(false);
        else if (Hand.selectedObject != null) Hand.Deselect();
        else OnDoneButton();
    }

    protected override void OnEnabled()
    {
        Global.guideModeController.OnTourStateChanged += SetEditToolsVisibility;
        Hand.OnObjectSelected += SetEditToolsVisibility;
        Hand.OnObjectDeselected += SetEditToolsVisibility;
        Scenes.OnUpdateCurrentARSceneGO += ShowMarks;
        Scenes.OnARScenesInitialized += ShowMarks;
        SetEditToolsVisibility();
        ShowMarks();
        Hand.EnableManipulation();
        Hand.OnObjectSelected += MakeRoom;
        Hand.OnObjectDeselected += MakeRoom;
        MakeRoom();
        // The id arrives through the callback; until then hint still holds the last one, or null.
        Global.infoOverlay.ShowTerm("Edit.PickFirst", onShowComplete: id => hint = id, timeout: HintSeconds);
        Hand.OnObjectSelected += EndHint;
    }

    protected override void OnDisabled()
    {
        // Everything below is reached through Global, so without it there is nothing to take back.
        if (!Global.isInstantiated) return;
        Hand.DisableManipulation();
        Hand.OnObjectSelected -= SetEditToolsVisibility;
        Hand.OnObjectSelected -= EndHint;
        EndHint();
        Hand.OnObjectDeselected -= SetEditToolsVisibility;
        Global.guideModeController.OnTourStateChanged -= SetEditToolsVisibility;
        Scenes.OnUpdateCurrentARSceneGO -= ShowMarks;
        Scenes.OnARScenesInitialized -= ShowMarks;
        Hand.OnObjectSelected -= MakeRoom;
        Hand.OnObjectDeselected -= MakeRoom;
        HideMarks();
        // Comes after MakeRoom is unhooked, so that no selection event can send the sheet to rest
        // again.
        RestSheet(false);
    }

    /// <summary>On a phone the tools need the sheet's place, and elsewhere what is picked does.</summary>
    private void MakeRoom() => RestSheet(IsPhone || Hand.selectedObject != null);

    private void RestSheet(bool rests)
    {
        // Only a real change goes on, so picking one thing after another doesn't hide the panel
        // each time.
        if (isSheetResting == rests) return;
        isSheetResting = rests;
        // Set before either call, since the ban must be lifted by the time Show runs.
        Global.poiPanel.dontAllowShowing = rests;
        if (rests) Global.poiPanel.Hide(fully: true);
        else if (Global.arCalibrationManager.IsAREnabled) Global.poiPanel.Show(true, false, 0);
    }

    private void EndHint() => Global.infoOverlay.RemoveToast(hint);

    private static ObjectManipulation Hand => Global.objectManipulation;

    private static ARSceneManager Scenes => Global.arSceneManager;

    private void SetEditToolsVisibility()
    {
        // Inactive tools are included because this method itself switches them off. The list is
        // kept once filled, so a tool added later would not be found.
        if (editTools.Count == 0) editTools = Node.FindAll<EditTool>(includeInactive: true);
        foreach (var tool in editTools) tool.Node.Active = IsOfUse(tool);
    }

    private static bool IsOfUse(EditTool tool)
    {
        // Without group sync the tour counts as begun. With it, the object tools need both a
        // started tour and a selection.
        bool hasBegun = !Global.settings.useMultipeerGuideSync || Global.guideModeController.isTourStarted;
        return tool.IsReady && (hasBegun || !tool.onlyAvailableOnStationStarted) && (Hand.selectedObject != null || !tool.onlyAvailableIfObjectSelected);
    }

    /// <summary>What only authors see: the end of the way, and the scene's origin.</summary>
    private static void ShowMarks()
    {
        // Does nothing until both the scene's node and its data are there; the two scene events
        // call it again.
        if (Scenes.currentARSceneGO.OrNull() is not { } sceneGO || Global.contentManager.currentScene is not { } scene) return;
        Scenes.AddNavigationTargetObjectToScene(sceneGO, new(scene.navigationTargetX, scene.navigationTargetY, scene.navigationTargetZ), visible: true);
        if (Hand.shouldSelectScene) Scenes.AddSceneOriginBoxToScene(sceneGO);
    }

    private static void HideMarks()
    {
        // Goes through every scene and not just the current one, as marks were added to whichever
        // was current at the time.
        foreach (var sceneGO in Global.objectsOrigin.Children)
        {
            Scenes.HideNavigationTargetObjectInScene(sceneGO);
            Scenes.HideSceneOriginBoxInScene(sceneGO);
            SceneBuilder.RemoveAdminColliders(sceneGO);
        }
    }
}
