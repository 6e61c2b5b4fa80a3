using System.Collections;

namespace Lumavo.AR;

// The placing of the current scene is one piece of work: whoever deletes the scenes ends it, however far it has come.
public sealed partial class ARSceneManager
{
    private const float NoTriggerDistance = 0.75f;
    private const double LoadingPatience = 1.5;

    /// <summary>Lives as long as the placed scene.</summary>
    private CancellationTokenSource? placing;

    private Timer? loadingNotice;

    /// <summary>Places the current scene unless that is under way or done; position and memory don't matter.</summary>
    public void InitializeARContentForCurrentStation(double atLatitude, double atLongitude, bool ignoreMemoryChecks)
    {
        if (!areARscenesInitialized && !areARscenesInitializing) InitializeContentForCurrentScene();
    }

    /// <summary>The same as a step of longer work. It ends once the placing has begun.</summary>
    public IEnumerator InitializeARContentForCurrentStationRoutine(double atLatitude, double atLongitude, bool ignoreMemoryChecks)
    {
        InitializeARContentForCurrentStation(atLatitude, atLongitude, ignoreMemoryChecks);
        yield break;
    }

    /// <summary>Replaces what is placed by the current scene, hidden until it is asked for.</summary>
    public void InitializeContentForCurrentScene()
    {
        DeleteScenes(IsSpared);
        placing = new();
        areARscenesInitializing = true;
        if (StationIntro() is { } video) ShowIntro(video, placing.Token).Forget();
        else AwaitContent();
        Place(placing.Token).Forget();
    }

    /// <summary>Gives up a placing that is under way, and removes all scenes at once.</summary>
    public void DeleteAllScenes() => DeleteAllScenesAsync().Forget();

    /// <summary>The same; ends when what only they used is freed as well.</summary>
    public Task DeleteAllScenesAsync() => DeleteScenes(spare: null) ? Resources.FreeUnused() : Task.CompletedTask;

    private async Task Place(CancellationToken cancelled)
    {
        // Whoever switches AR on after this call must find the placing under way, not over.
        await Task.Yield();
        if (cancelled.IsCancellationRequested) return;
        if (CurrentScene is not { } scene)
        {
            InitSceneFailed(cancelled);
            return;
        }
        DeleteNode(Global.objectsOrigin.Children.FirstOrDefault(child => child.Tag == SceneTag && child.Name == scene.sceneID));
        var loading = Builder.PlaceScene(scene, new(scene.originRelX, scene.originRelY, scene.originRelZ),
            Angles.ToRotation(scene.orientationX, scene.orientationY, scene.orientationZ), cancelled, out var sceneGO,
            progress => Global.loadingScreen.SetProgress(progress));
        currentARSceneGO = sceneGO;

        var status = await loading;
        // Loading leaves much behind, and clearing it away would hold up the frames in which the scene appears.
        await Resources.FreeUnused();
        if (cancelled.IsCancellationRequested) return;
        if (status == DownloadStatus.Failure) InitSceneFailed(cancelled);
        else FinishPlacing();
        if (status == DownloadStatus.Success) TellStationIsComplete();
    }

    private void FinishPlacing()
    {
        areARscenesInitialized = true;
        OnARScenesInitialized.Raise();
        areARscenesInitializing = false;
        EndLoadingNotice();
        Global.loadingScreen.Hide();
    }

    /// <summary>Whoever still looks for the place has something to do. Whoever steps to the next scene would stand before nothing.</summary>
    private void AwaitContent()
    {
        EndLoadingNotice();
        if (IsReadyToShow) loadingNotice = Timers.After(LoadingPatience, () => Global.loadingScreen.ShowAfterTimeout(0), real: true);
    }

    private void EndLoadingNotice()
    {
        loadingNotice?.Abort();
        Global.loadingScreen.HideOrAbortTimeout();
    }

    /// <summary>A station may begin with a film, while its first scene is placed.</summary>
    private static string? StationIntro()
    {
        if (Global.contentManager.currentStation is not { scenes: [var first, ..] } station || !first.Equals(CurrentScene)) return null;
        string? video = station.introVideoLocalized.GetAssetPath(Localisation.CurrentCode);
        return string.IsNullOrEmpty(video) ? null : video;
    }

    /// <summary>The film ends with the visit to its station, and a visitor who closes the view before it is there has seen enough.</summary>
    private static async Task ShowIntro(string address, CancellationToken cancelled)
    {
        var viewer = Global.fullscreenMediaViewController;
        var end = cancelled.Register(viewer.Hide);
        viewer.OnViewWillBecomeInvisible += Forget;
        viewer.SetTitle("Progress.Downloading");
        var shown = new TaskCompletionSource();
        viewer.Show(true, () => shown.TrySetResult());
        await shown.Task;

        string title = Global.contentManager.currentStation is { titleTerm: not "" } station ? station.GetTitleOrTerm() : "";
        var video = (await Network.UploadDownloadManager.LoadAsset<VideoClip>(address)).Result;
        if (video != null) cancelled.Register(video.GiveBack);
        if (!viewer.isVisible || cancelled.IsCancellationRequested) return;
        if (video?.videoClip is { } clip) viewer.PlayVideoClip(clip);
        else if (!string.IsNullOrEmpty(video?.videoPath)) viewer.PlayVideoClip(video.videoPath);
        else viewer.GiveUp();
        viewer.SetTitle(title);
        if (video == null) Network.UploadDownloadManager.TellIfMissing(address).Forget();

        void Forget()
        {
            end.Dispose();
            viewer.OnViewWillBecomeInvisible -= Forget;
        }
    }

    /// <summary>
    /// Authors stay with what could be placed, and guests with their guide: they couldn't come back by themselves. For others
    /// there is nothing to see, but they may go on to the story and to the scenes that follow.
    /// </summary>
    private void InitSceneFailed(CancellationToken cancelled)
    {
        EndLoadingNotice();
        bool stays = UserManager.CurrentPersona is Creator or Guide || GroupRole.IsLed;
        var okay = Answer("Button.Okay", stays ? FinishPlacing : Leave);
        Global.CreatePopup(
            "Popup.Error.Title", "Popup.Error.FailedToLoadScenes",
            stays ? [okay] : [okay, Answer("Button.GoOnAnyway", FinishPlacing)], Icon.Warning);

        PromptButton Answer(string term, Action action) => new(term, () =>
        {
            if (!cancelled.IsCancellationRequested) action();
        });
    }

    private void Leave()
    {
        areARscenesInitializing = false;
        Messages.Get<CloseARMsg>().Send();
    }

    /// <summary>After every switch of AR. A placing begun for this very switch goes on.</summary>
    private void Reset()
    {
        StopAllRoutines();
        currentlyPickedupGO = null;
        isOnFreePlacementMode = false;
        if (!Calibration.IsAREnabled) downloadedContentPerStation.Clear();
    }

    /// <summary>Answers whether there was anything to delete.</summary>
    private bool DeleteScenes(Func<Node, bool>? spare)
    {
        placing?.Cancel();
        placing = null;
        if (areARscenesInitializing) EndLoadingNotice();
        Global.guidingSplineManager.SetTarget(null, NoTriggerDistance, null);
        DirectionIndicator.HideDirectionIndicator();
        var old = Global.objectsOrigin.Children.Where(child => child.Tag == SceneTag && spare?.Invoke(child) != true).ToArray();
        foreach (var child in old) DeleteNode(child);
        currentARSceneGO = null;
        areARscenesInitialized = areARscenesInitializing = isCurrentSceneVisible = false;
        ForgetVisibility();
        return old.Length > 0;
    }

    /// <summary>A scene that stays when the next one begins would outlive its record.</summary>
    private void DeleteOrphans()
    {
        foreach (var sceneGO in Global.objectsOrigin.Children.Where(IsOrphan).ToArray())
        {
            if (Hand.selectedObject?.IsInside(sceneGO) == true) Hand.Deselect();
            DeleteNode(sceneGO);
        }
    }

    private static bool IsOrphan(Node child) => child.Tag == SceneTag && !Global.databaseManager.scenes.Exists(scene => scene.sceneID == child.Name);

    private void DeleteNode(Node? sceneGO)
    {
        if (sceneGO == null) return;
        EndFade(sceneGO);
        sceneGO.DestroyNow();
    }

    /// <summary>Within a station a scene goes when it has faded out, or stays when its record says so.</summary>
    private bool IsSpared(Node sceneGO) => sceneGO.Active && (IsFadingOut(sceneGO) || IsKept(sceneGO));

    private static bool IsKept(Node sceneGO) =>
        Global.contentManager.currentStation?.scenes.Find(scene => scene.sceneID == sceneGO.Name) is { keepVisible: true };

    internal void TellStationIsComplete()
    {
        if (Global.contentManager.currentStation is not { } station || !downloadedContentPerStation.Add(station.stationID)) return;
        Network.MultipeerManager.Instance?.SendSyncedCommand(Network.TourCommandType.stationContentDownloaded, new(station.stationID), dontRunOnSelf: true);
    }
}
