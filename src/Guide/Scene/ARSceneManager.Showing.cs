using System.Collections;

namespace Lumavo.AR;

// Scenes fade in and out; one that goes is gone before the next one comes.
public sealed partial class ARSceneManager
{
    private const float FadeSeconds = 1.5f, ToastSeconds = 8;

    private readonly Dictionary<Node, SceneFade> fades = [];

    private sealed record SceneFade(bool IsOut)
    {
        public Tween? Tween { get; set; }
    }

    private static bool IsReadyToShow => Calibration.IsAREnabled && Calibration.IsCalibrated();

    /// <summary>Once its node, its placement and the calibration are ready.</summary>
    public void ShowCurrentScene(bool show)
    {
        if (Calibration.IsAREnabled) StartRoutine(FindAndShowCurrentSceneRoutine(show));
    }

    /// <summary>Its objects hear of it first; then the scene fades.</summary>
    public void ShowARScene(Node? sceneGO, bool show)
    {
        if (!sceneGO.Exists() || sceneGO.Active == show) return;
        isCurrentSceneVisible = show;
        if (show)
        {
            sceneGO.Active = true;
            Wake(sceneGO);
        }
        else TellObjects(sceneGO, isSeen: false);
        if (show || !IsFadingOut(sceneGO)) StartFade(sceneGO, show);
    }

    /// <summary>Shows the scene whole and at once, while the visitor still looks for its place. Its objects rest.</summary>
    public void Float(Node sceneGO)
    {
        EndFade(sceneGO);
        sceneGO.Active = true;
        sceneGO.ShowWhole();
    }

    /// <summary>The scene has found its place: its objects hear that they are seen.</summary>
    public void Wake(Node sceneGO)
    {
        AskHowThingsStand();
        ToggleHumanOcclusionForScene();
        Global.cameraAdjustmentController.Activate();
        LookForGaps(sceneGO);
        TellObjects(sceneGO, isSeen: true);
    }

    /// <summary>People hide what stands behind them, where the scene wants it, the edition allows it and the visitor hasn't switched it off.</summary>
    public void ToggleHumanOcclusionForScene()
    {
        if (Global.arSetupManager.OrNull()?.arCameraOcclusion is not { } occlusion) return;
        bool isWanted = CurrentScene is { useHumanSegmentation: true } && Global.settings.allowHumanOcclusion;
        if (isWanted == occlusion.isHumanSegmentationEnabled) return;
        if (!isWanted) occlusion.DisableHumanOcclusion();
        else if (Global.settingsViewController.GetOcclusionSettings(force: false) is not { humanSegmentationEnabled: false }) occlusion.EnableHumanOcclusion(force: false);
    }

    /// <summary>All but those that stay while the visitor goes on to the station's next scene.</summary>
    public void HideAllScenes()
    {
        bool isNextScene = IsReadyToShow;
        foreach (var child in Global.objectsOrigin.Children.ToArray())
            if (child.Active && !(isNextScene && child != currentARSceneGO && IsKept(child))) ShowARScene(child, false);
    }

    /// <summary>While a scene is being put down, its objects rest, though it can be seen.</summary>
    public static void OnScenePausedForFreePlacement(Node sceneGO, bool deactivate) => TellObjects(sceneGO, isSeen: !deactivate);

    /// <summary>The visitor lifts the scene to another place.</summary>
    public void StartFreePlacement()
    {
        if (!Global.contentManager.isCurrentStationUsingFreePlacement || !Calibration.IsAREnabled || FindCurrentSceneGO() is not { } sceneGO) return;
        var placement = Global.freePlacementInteraction;
        placement.OnSceneObjectPlaced -= OnSceneObjectPlaced;
        placement.OnSceneObjectPlaced += OnSceneObjectPlaced;
        placement.PlaceCurrentSceneObject(sceneGO);
    }

    /// <summary>The visitor has put the scene down by hand.</summary>
    public void OnSceneObjectPlaced()
    {
        OnSceneContentPlaced.Raise();
        isOnFreePlacementMode = false;
        Global.poiPanel.Show(navBarContentOnly: true, navBarUpperPartOnly: false, offset: 0);
    }

    private static void TellObjects(Node sceneGO, bool isSeen)
    {
        foreach (var part in sceneGO.FindAll<AbstractSceneObjectBehaviour>())
            ((Action)(isSeen ? part.OnSceneActivated : part.OnSceneDeactivated)).Raise();
    }

    private IEnumerator FindAndShowCurrentSceneRoutine(bool show)
    {
        var scene = CurrentScene;
        while (IsReadyToShow && Equals(scene, CurrentScene))
        {
            if (fades.Values.Any(fade => fade.IsOut) || !areARscenesInitialized || FindCurrentSceneGO() is not { } sceneGO)
            {
                yield return null;
                continue;
            }
            ShowARScene(sceneGO, show);
            yield break;
        }
    }

    private void StartFade(Node sceneGO, bool show)
    {
        EndFade(sceneGO);
        var fade = fades[sceneGO] = new(IsOut: !show);
        fade.Tween = sceneGO.FadeAlpha(!show, FadeSeconds, deactivateAsFallback: true, () =>
        {
            if (!fades.TryGetValue(sceneGO, out var running) || running != fade) return;
            fades.Remove(sceneGO);
            if (show || !sceneGO.Exists()) return;
            sceneGO.Active = false;
            if (sceneGO != currentARSceneGO) sceneGO.Destroy();
        });
    }

    private void EndFade(Node sceneGO)
    {
        if (fades.Remove(sceneGO, out var fade)) fade.Tween?.Kill();
    }

    private bool IsFadingOut(Node sceneGO) => fades.TryGetValue(sceneGO, out var fade) && fade.IsOut;

    /// <summary>The visit goes on with the rest, and with a word about what is missing.</summary>
    private static void LookForGaps(Node sceneGO)
    {
        if (CurrentScene is not { } scene || scene.sceneID != sceneGO.Name) return;
        int there = sceneGO.Children.Count(child => child.Name != SceneOriginName && (child.Tag == ObjectTag || child.Get<AbstractSceneObjectBehaviour>() is not null));
        bool isWhole = there >= scene.objects.Count(record => ObjectKind.InScene(record) != null)
            && sceneGO.FindAll<AbstractSceneObjectBehaviour>(includeInactive: true).TrueForAll(part => part.HasContent);
        if (!isWhole) Global.infoOverlay.ShowTerm("Toast.SceneIncomplete", Icon.Warning, timeout: ToastSeconds);
    }

    /// <summary>Who comes late sees what the others of the group see, and a guest joins in where the guide's media are.</summary>
    private static void AskHowThingsStand()
    {
        Global.networkManager.RequestStateSync();
        Global.relayTransport?.AskForThings();
        if (UserManager.CurrentPersona is Guest)
            MultipeerManager.Instance?.SendSyncedCommand(TourCommandType.askForGuideMediaState, new(""), delay: 0.75f, dontRunOnSelf: true);
    }
}
