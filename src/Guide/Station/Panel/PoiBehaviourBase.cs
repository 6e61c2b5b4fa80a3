namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>A sheet at the bottom of the screen: a head that stays in view, and a list below it. Says what is in them.</summary>
public abstract partial class PoiBehaviourBase : Component
{
    public enum Location { NavigationBar = 0, ScrollList = 1, All = 2 }

    public enum NavigationState { Searching = 0, Inspecting = 1 }

    private const float CalmAfterInit = 1;

    /// <summary>While set, the panel doesn't show itself.</summary>
    public bool dontAllowShowing;

    public NavigationState navigationState = NavigationState.Searching;
    public bool navigationStateLocked;

    public required PoiPanelLayoutController PanelLayoutController { get; set; }

    private protected static Global Global => Global.Instance!;

    private protected static AppStatus Status => AppStatus.Instance!;

    private protected static bool IsAREnabled => Global.arCalibrationManager is { IsAREnabled: true };

    /// <summary>A station that other parts fill; the panel stays away from it.</summary>
    private protected static bool IsAtForeignStation => Global.contentManager?.currentStation?.stationID == "031";

    protected override void OnCreated()
    {
        Status.OnARStateUpdated += FollowARState;
        Localisation.Localised += PopulateAll;
    }

    protected override void OnStarted() => Global.arCalibrationManager!.OnARChanged += AllowShowing;

    protected override void OnDestroyed() => Localisation.Localised -= PopulateAll;

    /// <summary>The completion doesn't run when nothing is shown.</summary>
    public virtual void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        if (dontAllowShowing) return;
        if (!IsAREnabled || Global.arCalibrationManager!.IsCalibrated() || Status.appUIState == AppStatus.AppUIState.map)
        {
            PanelLayoutController.Show(navBarContentOnly, navBarUpperPartOnly, offset, onComplete);
            EnterPOISearchingState(false);
        }
        else if (IsVisible()) Hide(fully: true);
    }

    public virtual void Hide(bool fully, Action? onComplete = null)
    {
        if (PanelLayoutController.Exists()) PanelLayoutController.Hide(fully, onComplete);
        else onComplete?.Invoke();
    }

    public bool IsVisible() => !PanelLayoutController.isClosed;

    public abstract void EnterPOISearchingState(bool force);

    public abstract void EnterPOIInspectingState(bool force);

    private void PopulateAll() => Populate(Location.All);

    private void AllowShowing() => dontAllowShowing = false;

    private void FollowARState(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.sceneVisible && !IsAtForeignStation)
        {
            dontAllowShowing = false;
            Show(true, false, 0);
        }
        if (now != AppStatus.ARState.init || !IsAREnabled) return;
        bool before = dontAllowShowing;
        dontAllowShowing = true;
        Hide(fully: true, () => Timers.After(CalmAfterInit, () => dontAllowShowing = before));
    }
}
