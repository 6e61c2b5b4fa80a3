/*
 * Controls when the station's sheet is refilled, shown and hidden. OnStarted ties it to events of
 * object handling, AR, tour, scene and database, whose handlers refill it through Populate and
 * often pass Show as the step to follow. Show then decides whether the sheet may appear at that
 * moment. Changes of the AR state are stored first and reach Follow after a short wait, if no
 * other has replaced them; the stored state also decides whether the scroll list gets any content.
 */
namespace Lumavo.UI.Panels.POIPanel;

/// <summary>The station's sheet in the camera view: when it comes and what it waits for.</summary>
public sealed partial class PoiBehaviour : PoiBehaviourBase
{
    private const float Settling = 0.5f, AfterOnboarding = 1, BetweenObjects = 0.1f;

    /// <summary>The latest change of the AR state; older ones are not acted upon.</summary>
    public AppStatus.ARState lastPrevState, lastNewState;

    /// <summary>What the introduction puts into the sheet; queued by it and run while the introduction is open.</summary>
    public Action? onboardingContentDelegate;

    private static GuideModeController Tour => Global.guideModeController;

    private static bool IsCalibrating => Global.arCalibrationManager.IsCalibrating();

    private static bool IsInOnboarding => Status.appUIState == AppStatus.AppUIState.onboarding;

    protected override void OnStarted()
    {
        base.OnStarted();
        Global.objectManipulation.OnObjectSelected += FollowSelection;
        Global.objectManipulation.OnObjectDeselected += FollowDeselection;
        Messages.Get<LocationOnboardingFinishedMsg>().AddListener(CloseOnboarding);
        // Two handlers follow this event: ShowTheWay acts at once, OnARStateChanged waits until
        // the state has settled.
        Status.OnARStateUpdated += ShowTheWay;
        Global.arCalibrationManager.OnARChanged += FollowAR;
        Status.OnARStateUpdated += OnARStateChanged;
        Tour.OnTourStateChanged += FollowTour;
        Global.contentManager.OnCurrentSceneChanged += ForgetScene;
        Global.databaseManager.OnDatabaseChanged += FollowDatabase;
        Global.databaseManager.OnTourEdited += RenewHead;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Messages.Get<LocationOnboardingFinishedMsg>().RemoveListener(CloseOnboarding);
    }

    /// <summary>
    /// The conditions are asked at each call, so handlers may request the sheet freely. onComplete
    /// is passed on only where base.Show is called; a refused request drops it.
    /// </summary>
    public override void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        if (IsInOnboarding)
        {
            // The introduction needs nothing but its delegate here; MayShow is not asked.
            if (onboardingContentDelegate is not null) base.Show(navBarContentOnly, navBarUpperPartOnly, offset, onComplete);
            return;
        }
        if (UserManager.CurrentPersona is Guest && IsAREnabled && Status.arState != AppStatus.ARState.sceneVisible) return;
        if (CalibrationTutorial.IsCalibrationTutorialActive || IsAtStationWithoutPanel)
        {
            // An open sheet has to go here, whereas the other refusals leave it as it is.
            if (IsVisible()) Hide(fully: true);
            return;
        }
        if (MayShow()) base.Show(navBarContentOnly, navBarUpperPartOnly, offset, onComplete);
    }

    public override void EnterPOISearchingState(bool force)
    {
        if (force || !navigationStateLocked) navigationState = NavigationState.Searching;
    }

    public override void EnterPOIInspectingState(bool force)
    {
        // Unforced, this does nothing when locked or already inspecting, so autoplay is not
        // started twice. A forced call starts it in either case.
        if (!force && (navigationStateLocked || navigationState == NavigationState.Inspecting)) return;
        navigationState = NavigationState.Inspecting;
        Global.audioManager.StartAudioAutoplay();
    }

    /// <summary>
    /// With the mini map in use, only sceneVisible will do; without it, the AR state plays no part
    /// here. The tour must have started and calibration must be finished in both cases.
    /// </summary>
    private static bool MayShow() =>
        IsAREnabled
        && Status.appUIState != AppStatus.AppUIState.map
        && (!Global.settings.useMiniMap || Status.arState == AppStatus.ARState.sceneVisible)
        && Global.arCalibrationManager.IsCalibrated() && Tour.isTourStarted && !IsCalibrating;

    private void CloseOnboarding()
    {
        // Show needs this delegate while the UI state is onboarding, so clearing it keeps the
        // introduction's sheet from being shown again.
        onboardingContentDelegate = null;
        Hide(fully: true);
        Timers.After(AfterOnboarding, () =>
        {
            if (this.Exists()) Populate(Location.All, () => Show(false, false, 0));
        });
    }

    private void FollowSelection() => Populate(Location.All, () => Show(true, false, 0));

    /// <summary>Taking another object in hand leaves nothing in between.</summary>
    private void FollowDeselection() => Timers.After(BetweenObjects, () =>
    {
        // If another object was taken up during the wait, its own selection event has refilled the
        // sheet, and a second refill is spared.
        if (this.Exists() && Global.objectManipulation.selectedObject is null) FollowSelection();
    });

    private void FollowAR()
    {
        // Refilled but left hidden; a later event has to show it.
        Hide(fully: true);
        Populate(Location.All);
    }

    private void FollowTour()
    {
        if (Tour.isTourStarted && !IsCalibrating) Populate(Location.All, () => Show(true, false, 0));
    }

    private void FollowDatabase() => Populate(Location.All);

    /// <summary>The voice below it goes on speaking, unless the scene has another one now.</summary>
    private void RenewHead() => Populate(Content.currentScene?.GetVoice() == voice ? Location.NavigationBar : Location.All);

    /// <summary>What the old scene had to say goes at once; the new one speaks when it is seen.</summary>
    private void ForgetScene()
    {
        if (IsAREnabled)
        {
            // Only the list is emptied; the head keeps its content until the next refill.
            Clear(Location.ScrollList);
            PanelLayoutController.EnsureWithinBounds();
        }
        if (UserManager.CurrentPersona is Guide or Guest) Global.audioManager.isAudioForCurrentSceneLoaded = false;
    }

    private void ShowTheWay(AppStatus.ARState old, AppStatus.ARState now)
    {
        // Shows what the sheet holds at this moment, without a refill; Follow may bring one after
        // the wait.
        if (now == AppStatus.ARState.directingToScene && IsAREnabled && Global.settings.showPanelWhileDirectingToScene) Show(false, false, 0);
    }

    private void OnARStateChanged(AppStatus.ARState old, AppStatus.ARState now)
    {
        (lastPrevState, lastNewState) = (old, now);
        Timers.After(Settling, () =>
        {
            // When calibrated to directingToScene is followed within half a second by
            // directingToScene to sceneVisible, the first pair no longer matches and only the
            // second is acted on.
            if (this.Exists() && (lastPrevState, lastNewState) == (old, now)) Follow(old, now);
        });
    }

    private void Follow(AppStatus.ARState old, AppStatus.ARState now)
    {
        bool isHandBusy = Global.arSceneManager is { currentlyPickedupGO: not null };
        // A state whose guard fails does nothing at all. If the sheet is already visible at
        // calibrated, for example, it is not refilled and VedirButtonBehaviour.Offer is not
        // called.
        switch (now)
        {
            case AppStatus.ARState.calibrated when !IsVisible() && !IsCalibrating:
                if (Global.settings.useMiniMap) Hide(fully: true);
                else Populate(Location.All, () => Show(true, false, 0));
                VedirButtonBehaviour.Offer();
                break;
            case AppStatus.ARState.directingToScene when old is AppStatus.ARState.calibrated or AppStatus.ARState.sceneVisible:
                // Any one of these leaves the head untouched. ScrollContentInitialization queues
                // nothing in this state, so no scene content joins the list.
                bool onlyList = isHandBusy || IsVisible() || Global.settings.useMiniMap || IsCalibrating;
                Populate(onlyList ? Location.ScrollList : Location.All, ShowWhenHidden);
                break;
            case AppStatus.ARState.init when IsAREnabled:
                Hide(fully: true);
                Global.vedirButton.Active = false;
                break;
            case AppStatus.ARState.sceneVisible when !isHandBusy:
                Populate(Location.All, ShowWhenFilled);
                break;
        }
    }

    private void ShowWhenHidden()
    {
        // A sheet that is already visible keeps the position it has.
        if (!IsVisible()) Show(true, false, 0);
    }

    private void ShowWhenFilled()
    {
        // A scene that brings no player, text or nearby stations gives no reason to open the
        // sheet.
        if (PanelLayoutController.scrollContent.Children.Count > 0) Show(true, false, 0);
    }
}
