namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The editor of the whole tour, over the full screen: a page each for places, scenes and media.</summary>
public sealed partial class TimebaseManager : AbstractViewController
{
    private const double UnloadDelay = 2;

    /// <summary>The author has closed the editor, with all that was changed in it.</summary>
    public static event Action? OnClosed;

    private static TimebaseManager? latest;

    /// <summary>Whether to go on in a camera view that doesn't know its place yet; none while nobody is asked.</summary>
    private PromptRequest? calibrationQuestion;

    static TimebaseManager() => Host.OnReset(() => (OnClosed, latest) = (null, null));

    public List<TimebaseScreen> screens { get; private set; } = [];

    /// <summary>The page that is shown; none until the editor opens for the first time.</summary>
    public TimebaseScreen? currentlyActiveScreen { get; private set; }

    public bool isOpen { get; private set; }

    public bool isAskingForManualCalibration => calibrationQuestion is not null;

    /// <summary>The page has made its list.</summary>
    public event Action? OnLoadPageComplete;

    private static Global Global => Global.Instance;

    private AbstractOrganizer? Page => currentlyActiveScreen?.organizer;

    protected override void Setup()
    {
        base.Setup();
        latest = this;
        ClosesOnBack = true;
        Messages.Get<ShowTimebaseMsg>().AddListener(Open);
        OnViewDidBecomeInvisible += RestPages;
        Global.arCalibrationManager.OnARChanged += FollowCamera;
        UserManager.OnPersonaChanged += FollowPersona;
    }

    protected override void OnDestroyed()
    {
        Messages.Get<ShowTimebaseMsg>().RemoveListener(Open);
        UserManager.OnPersonaChanged -= FollowPersona;
    }

    public static bool IsShown() => latest.OrNull() is { isOpen: true };

    public override void GoBack()
    {
        if (Page?.GoBack() != true) Show(false);
    }

    /// <summary>False when none was held up.</summary>
    public bool PutCardDown() => Node.FindAll<CardTray>().Exists(static tray => tray.PutCardDown());

    /// <summary>Opening asks for a login or an aligned camera view where one is missing. Closing always works.</summary>
    public void Show(bool show)
    {
        if (show == isOpen || show && screens.Count == 0) return;
        if (!show) Close();
        else if (Global.settings.requireLogin && !Global.userManager.isLoggedIn) Global.loginViewController.LoginAndShowView(Node);
        else if (!UserManager.CurrentPersona.Can(Access.Timebase) || isAskingForManualCalibration) return;
        else if (Global.arCalibrationManager.IsAREnabled && !Global.arCalibrationManager.IsCalibrated()) AskForManualCalibration();
        else OpenPages();
    }

    public void GoToStationsScreen() => GoToScreen(TimebaseScreenType.Stations);

    public void GoToSceneScreen() => GoToScreen(TimebaseScreenType.Scenes);

    public void GoToObjectsScreen() => GoToScreen(TimebaseScreenType.Objects);

    public void GoToScreen(TimebaseScreenType type)
    {
        int place = screens.FindIndex(screen => screen.type == type);
        if (place < 0) return;
        Turn(place);
        Show(true);
    }

    /// <summary>Every list is made anew when it is seen next, and at once where it is seen now.</summary>
    public void SetAllOrganizersDirty()
    {
        foreach (var screen in screens) screen.organizer.isDirty = true;
        if (isOpen) Page?.RefreshItemList().Forget();
    }

    private void Open() => Show(true);

    private void OpenPages()
    {
        pages.Active = isOpen = true;
        // They speak of the map or the camera view.
        Global.infoOverlay.RemoveAllToasts();
        if (currentlyActiveScreen is null) Turn(0);
        Show(true, null);
        // The tools behind it would change what it has just read.
        _viewCanvasGroup!.BlocksInput = true;
        ShowPage().Forget();
    }

    /// <summary>Closes for somebody who goes on elsewhere with the tour, and so isn't asked yet whether to send it.</summary>
    public void MakeWay()
    {
        if (isOpen) Close(isDone: false);
    }

    private void Close(bool isDone = true)
    {
        isOpen = false;
        Page?.Leave();
        Global.uiManager.CurrentStackedView = null;
        Hide(isDone ? OnClosed.Raise : null);
        Timers.After(UnloadDelay, static () =>
        {
            if (!Global.arCalibrationManager.IsAREnabled) Resources.FreeUnused().Forget();
        });
    }

    /// <summary>What was open is found as it was; only the lists are made anew.</summary>
    private void RestPages()
    {
        foreach (var screen in screens) screen.organizer.isDirty = true;
    }

    private void Turn(int place)
    {
        pageSelectorScrollMenu.SelectPageItem(place);
    }

    private void OnPageTurned(int place)
    {
        if (currentlyActiveScreen != screens[place]) Page?.Leave();
        currentlyActiveScreen = screens[place];
        foreach (var screen in screens)
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(screen.root.Get<CanvasGroup>()!, screen == currentlyActiveScreen, fade: false);
        ShowHead();
        if (isOpen) ShowPage().Forget();
    }

    private async Task ShowPage()
    {
        var page = Page!;
        Global.uiManager.CurrentStackedView = page.FrontView;
        await page.Open();
        if (this.Exists() && page == Page) OnLoadPageComplete.Raise();
    }

    /// <summary>Without it things keep their places to each other, but not to the town.</summary>
    private void AskForManualCalibration()
    {
        PromptButton[] buttons =
        [
            new("Button.Yes", () =>
            {
                calibrationQuestion = null;
                Global.arCoachingOverlay.ShowARCoachingOverlay(showOverlay: false, triggerEvents: false);
                Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
                Timers.NextFrame(Open);
            }),
            new("Button.No", () => calibrationQuestion = null),
        ];
        calibrationQuestion = new("Popup.CalibrateManually.Title", "Popup.CalibrateManually.Message", Icon.Camera, closeOnLostFocus: false)
        {
            promptButtons = buttons, isAwaited = true,
        };
        Global.genericPopup.Show(calibrationQuestion);
    }

    /// <summary>Without a camera view there is nothing to calibrate.</summary>
    private void TakeQuestionBack()
    {
        if (calibrationQuestion is { } open) Global.genericPopup.Withdraw(open);
        calibrationQuestion = null;
    }

    /// <summary>Whoever stands in a place finds it first.</summary>
    private void FollowCamera()
    {
        if (!Global.arCalibrationManager.IsAREnabled)
        {
            TakeQuestionBack();
            return;
        }
        foreach (var screen in screens)
        {
            screen.organizer.scrollToCurrentlyActive = true;
            if (screen.type == TimebaseScreenType.Stations) screen.organizer.filterListInput.Text = "";
        }
    }

    private void FollowPersona(Persona persona)
    {
        if (isOpen && !persona.Can(Access.Timebase)) Close();
    }
}
