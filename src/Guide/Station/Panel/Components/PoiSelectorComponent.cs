namespace Lumavo.General;

/// <summary>The current scene's name, and the steps to the scenes before and after it.</summary>
public sealed class PoiSelectorComponent : NetworkedComponent, IPoiComponent, IUiComponent, IHostChangedEvents, IUserStatusEvents
{
    private const float Patience = 2;

    private readonly List<SceneName> names = [];
    private bool isBusy;

    public readonly List<Node> BackButtons = [], NextButtons = [];

    /// <summary>Whether the current scene is the station's last one.</summary>
    public event Action<bool>? OnForwardButtonUpdated;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    private static List<SceneRecord> Scenes => Content.ActiveScenes;

    private static int Index => Content.currentScene is { } scene ? Scenes.IndexOf(scene) : -1;

    private static bool IsLast => Index == Scenes.Count - 1;

    internal void Shows(SceneName name) => names.Add(name);

    public void GoToNextScene() => Step(forward: true, () =>
    {
        Global.guideModeController.SyncedNextScene();
        Global.firebaseHandler.NextSceneAnalytics();
    });

    /// <summary>The sheet draws back to its head first, for there is a way to walk again.</summary>
    public void GoToPreviousScene() => Step(forward: false, () =>
    {
        if (Global.poiPanel is { dontAllowShowing: false } panel && panel.PanelLayoutController.Openness > 0) panel.Show(true, false, 0, Switch);
        else Switch();

        static void Switch()
        {
            Global.guideModeController.SyncedPrevScene();
            Global.firebaseHandler.PrevSceneAnalytics();
        }
    });

    /// <summary>Lets the others of a group take the same step.</summary>
    public void SyncHostScene(bool next)
    {
        if (!GroupRole.IsHost) return;
        Serializer.Reset();
        Serializer.Add(NetTypes.SceneSync);
        Serializer.Add(next);
        Send(Serializer.GetBuffer());
    }

    public void OnHostChanged(string userId) => RefreshData();

    public void OnUserConnected(string userId) => RefreshData();

    public void OnUserDisconnected(string userId) => RefreshData();

    public void RefreshData()
    {
        foreach (var name in names) name.Tell(Content.currentScene);
        foreach (var button in NextButtons) button.Active = !IsLast && GroupRole.MaySteer;
        foreach (var button in BackButtons) button.Active = Index > 0 && GroupRole.MaySteer;
        OnForwardButtonUpdated.Raise(IsLast);
    }

    protected override void OnCreated()
    {
        RefreshData();
        Content.OnCurrentSceneChanged += OnSceneChanged;
    }

    protected override void OnDestroyed()
    {
        Global.Instance.contentManager.OnCurrentSceneChanged -= OnSceneChanged;
    }

    /// <summary>The step that the host has taken happens on this device alone.</summary>
    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (!GroupRole.Follows(networkEvent) || Serializer.GetByte() != (byte)NetTypes.SceneSync) return;
        // Where the guide's commands arrive too, they bring this step.
        if (GroupRole.IsInGuidedGroup) return;
        bool next = Serializer.GetBool();
        var command = next ? TourCommandType.nextScene : TourCommandType.prevScene;
        Step(next, () => MultipeerManager.Instance!.RunCommand(new() { command = command, param = new(Content.currentScene?.sceneID) }));
    }

    private void Step(bool forward, Action change)
    {
        if (isBusy || (forward ? IsLast : Index <= 0)) return;
        SyncHostScene(forward);
        isBusy = true;
        Timers.After(Patience, () => isBusy = false);
        foreach (var name in names) name.SlideOut(forward);
        var scene = Content.currentScene;
        Timers.After(SceneName.SlideSeconds, () =>
        {
            // Somebody else was quicker.
            if (scene?.Equals(Content.currentScene) == true) change();
        });
    }

    private void OnSceneChanged()
    {
        isBusy = false;
        RefreshData();
        foreach (var name in names) name.SlideIn();
    }
}

/// <summary>Tells the screen reader whether a scene follows or the station ends.</summary>
internal sealed class SelectorForwardReader(ReaderElement label, PoiSelectorComponent poiSelectorComponent) : Component
{
    protected override void OnCreated() => poiSelectorComponent.OnForwardButtonUpdated += Tell;

    protected override void OnDestroyed() => poiSelectorComponent.OnForwardButtonUpdated -= Tell;

    private void Tell(bool isLast) =>
        label.Text = Global.Instance.GetTermTranslationOrEmpty(isLast ? "POI.Selector.ForwardButton.End" : "POI.Selector.ForwardButton.Forward");
}
