using Lumavo.UI.Panels.POIPanel.Components;

namespace Lumavo.General;

/// <summary>The current scene's name, and the steps to the scenes before and after it.</summary>
public sealed class PoiSelectorComponent : Component, IPoiComponent, IUiComponent
{
    private const float Patience = 2, FadeSeconds = 0.2f;

    private readonly List<TextGraphic> names = [];
    private bool isBusy;

    public readonly List<Node> NextButtons = [];

    public Node? BackButton;

    /// <summary>Whether the current scene is the station's last one.</summary>
    public event Action<bool>? OnForwardButtonUpdated;

    private static Global Global => Global.Instance!;

    private static ContentManager Content => Global.contentManager!;

    private static List<SceneRecord> Scenes => Content.currentStation?.scenes.FindAll(scene => scene.active) ?? [];

    private static int Index => Content.currentScene is { } scene ? Scenes.IndexOf(scene) : -1;

    private static bool IsLast => Index == Scenes.Count - 1;

    public void Shows(TextGraphic name) => names.Add(name);

    public void GoToNextScene() => Step(next: true);

    public void GoToPreviousScene() => Step(next: false);

    public void RefreshData()
    {
        foreach (var name in names) name.SetTerm(Content.currentScene?.titleTerm);
        foreach (var button in NextButtons) button.Active = !IsLast;
        if (BackButton is { } back) back.Active = Index > 0;
        OnForwardButtonUpdated.Raise(IsLast);
    }

    protected override void OnCreated()
    {
        RefreshData();
        Content.OnCurrentSceneChanged += OnSceneChanged;
    }

    protected override void OnDestroyed()
    {
        if (Global.Instance?.contentManager is { } content) content.OnCurrentSceneChanged -= OnSceneChanged;
    }

    private void Step(bool next)
    {
        if (isBusy || (next ? IsLast : Index <= 0)) return;
        isBusy = true;
        Timers.After(Patience, () => isBusy = false);
        foreach (var name in names) name.FadeTo(0, FadeSeconds);
        Timers.After(FadeSeconds, () =>
        {
            Global.currentLocationManager?.calibratedUsers.Clear();
            if (next) Global.guideModeController?.SyncedNextScene();
            else Global.guideModeController?.SyncedPrevScene();
            if (next) Global.firebaseHandler?.NextSceneAnalytics();
            else Global.firebaseHandler?.PrevSceneAnalytics();
        });
    }

    private void OnSceneChanged()
    {
        isBusy = false;
        RefreshData();
        foreach (var name in names) name.FadeTo(1, FadeSeconds);
    }
}
