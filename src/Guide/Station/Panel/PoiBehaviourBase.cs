/*
 * Connects the sheet to the app: it decides when the sheet may be seen and when its content is
 * rebuilt or read again. OnCreated and OnStarted subscribe to changes of language, AR and map, and
 * the handlers then call Populate, Refresh, Show or Hide. Show and Hide check the state here and
 * leave the movement to PanelLayoutController. Two flags steer this: dontAllowShowing makes Show
 * return at once, and isPanelNavBarOnly keeps a map pan from shrinking the sheet twice. Subclasses
 * supply the content and the two navigation states.
 */
namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>A sheet at the bottom of the screen: a head that stays in view, and a list below it. Says what is in them.</summary>
public abstract partial class PoiBehaviourBase : Component
{
    public enum Location { NavigationBar = 0, ScrollList = 1, All = 2 }

    public enum NavigationState { Searching = 0, Inspecting = 1 }

    public const string LayerName = "POI";

    private const float CalmAfterInit = 1;

    /// <summary>While set, the panel doesn't show itself.</summary>
    public bool dontAllowShowing;

    public NavigationState navigationState = NavigationState.Searching;
    public bool navigationStateLocked;

    /// <summary>The map was moved, so the sheet has drawn back to the first piece of its head.</summary>
    private bool isPanelNavBarOnly;

    private Canvas _canvas = null!;

    public required PoiPanelLayoutController PanelLayoutController { get; set; }

    private protected static Global Global => Global.Instance;

    private protected static AppStatus Status => AppStatus.Instance!;

    private protected static bool IsAREnabled => Global.arCalibrationManager.IsAREnabled;

    private protected static bool IsAtStationWithoutPanel => Global.contentManager.currentStation is { IsAllAround: true };

    protected override void OnCreated()
    {
        // Must come before the first Populate: whatever stands in the head and the list now is
        // spared by Clear, so content built earlier would stay.
        RememberPersistentObjects();
        Localisation.Localised += PopulateAll;
        Status.OnARStateUpdated += FollowARState;
        PanelLayoutController.OnPanelMoved += ForgetMapPan;

        _canvas = PanelLayoutController.canvas.Node.Get<Canvas>()!;
        _canvas.Node.Layer = Layers.ByName(LayerName);
        if (!Global.allSceneCanvases.Contains(_canvas)) Global.allSceneCanvases.Add(_canvas);
    }

    protected override void OnStarted()
    {
        Global.arCalibrationManager.OnARChanged += AllowShowing;
        Global.arSceneManager.OnARScenesInitialized += Refresh;
        Global.arSceneManager.OnSceneContentPlaced += Refresh;
        if (Scenes.Find<Lumavo.Map.MapCameraMovementController>() is { } map) map.OnMapPanChanged += OnMapPanChanged;
    }

    protected override void OnDestroyed()
    {
        Localisation.Localised -= PopulateAll;
        if (PanelLayoutController.Exists()) PanelLayoutController.OnPanelMoved -= ForgetMapPan;
        Global.Instance.allSceneCanvases.Remove(_canvas);
    }

    /// <summary>The completion doesn't run when nothing is shown.</summary>
    public virtual void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        if (dontAllowShowing) return;
        // With AR on, the sheet needs a finished calibration or the open map; otherwise the call
        // puts away a sheet that is still visible.
        if (!IsAREnabled || Global.arCalibrationManager.IsCalibrated() || Status.appUIState == AppStatus.AppUIState.map)
        {
            PanelLayoutController.Show(navBarContentOnly, navBarUpperPartOnly, offset, onComplete);
            EnterPOISearchingState(false);
        }
        else if (IsVisible()) Hide(fully: true);
    }

    public virtual void Hide(bool fully, Action? onComplete = null)
    {
        // Without a controller there is nothing to move, but the completion still runs, because
        // callers such as FollowARState put their state back in it.
        if (PanelLayoutController.Exists()) PanelLayoutController.Hide(fully, onComplete);
        else onComplete?.Invoke();
    }

    public bool IsVisible() => !PanelLayoutController.isClosed;

    /// <summary>For pieces of the panel that take the finger themselves.</summary>
    public void PassScrollEventData(PointerEvent drag) => PanelLayoutController.OnPanelDragFromScrollRect(drag);

    public abstract void EnterPOISearchingState(bool force);

    public abstract void EnterPOIInspectingState(bool force);

    /// <summary>A finger on the map wants to see the map: the sheet keeps only the first piece of its head.</summary>
    protected virtual void OnMapPanChanged()
    {
        if (isPanelNavBarOnly || IsAREnabled || !IsVisible() || PanelLayoutController.IsAnimating) return;
        if (PanelLayoutController.navBarContent.Children.FirstOrDefault() is not { } first) return;
        // The completion sets the flag, so a Show that was refused leaves it unset and the next
        // pan tries again. With a lower bound of 60 and a first piece of 100, only a sheet above
        // 160 shrinks.
        if (PanelLayoutController.Position > PanelLayoutController.GetLowerBound() + first.Rect.Height) Show(false, true, 0, () => isPanelNavBarOnly = true);
    }

    private void ForgetMapPan() => isPanelNavBarOnly = false;

    private void PopulateAll() => Populate(Location.All);

    private void AllowShowing() => dontAllowShowing = false;

    private protected virtual void FollowARState(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.sceneVisible && !IsAtStationWithoutPanel)
        {
            // Show returns at once under the ban, so the ban has to go first.
            dontAllowShowing = false;
            Show(true, false, 0);
        }
        if (now != AppStatus.ARState.init || !IsAREnabled) return;
        // The old value is kept, so that a ban which stood before AR began anew is set again,
        // CalmAfterInit after the hiding has ended.
        bool before = dontAllowShowing;
        dontAllowShowing = true;
        Hide(fully: true, () => Timers.After(CalmAfterInit, () => dontAllowShowing = before));
    }
}
