namespace Lumavo.UI;

/// <summary>Knows which views are open and whether any is moving, and leads back: by a swipe from the edge where a line begins, and by Escape.</summary>
public sealed class UIManager : Component
{
    private const float EdgeWidth = 100, SwipeLength = 300;

    public readonly List<AbstractViewController> openViewControllers = [];

    /// <summary>Escape was pressed, and hasn't led back yet; or it has, and what it closed is still on its way out.</summary>
    private bool isBackWanted, isGoingBack;

    /// <summary>Only a view that is seen can be in front.</summary>
    public StackedView? CurrentStackedView
    {
        get;
        set
        {
            if (value is null or { isVisible: true }) field = value;
        }
    }

    /// <summary>Views and cards on their way in or out.</summary>
    public int ViewControllersAnimating { get; set => field = Math.Max(0, value); }

    /// <summary>The canvas order of the open view that lies before all others.</summary>
    public int Front
    {
        get
        {
            int front = 0;
            foreach (var view in openViewControllers) front = Math.Max(front, view.Node.Above<Canvas>()?.SortOrder ?? 0);
            return front;
        }
    }

    protected override void OnEnabled() => Fingers.Swiped += OnSwipe;

    protected override void OnDisabled() => Fingers.Swiped -= OnSwipe;

    /// <summary>What still comes in is closed as soon as it is there. Who presses again while it goes means the same step.</summary>
    protected override void OnUpdate()
    {
        bool isMoving = ViewControllersAnimating > 0;
        isGoingBack &= isMoving;
        isBackWanted |= Keys.Use(Key.Escape) && !isGoingBack;
        if (isMoving || !isBackWanted) return;
        (isBackWanted, isGoingBack) = (false, true);
        GoBack();
    }

    private void OnSwipe(Swipe swipe)
    {
        float way = swipe.Current.X - swipe.Start.X, fromEdge = swipe.Start.X;
        if (Localisation.IsRightToLeft) (way, fromEdge) = (-way, Screen.Width - fromEdge);
        if (swipe.IsSwipe && fromEdge < EdgeWidth && way > SwipeLength) PopDetail();
    }

    /// <summary>Each press closes what lies in front, and nothing else: popups, then views with what is open in them, then what floats on map and camera.</summary>
    private void GoBack()
    {
        var global = Global.Instance;
        if (global.genericPopup is { currentlyActive: true } popup) popup.GoBack();
        else if (global.helpScreenViewController is { currentlyActive: true } help) help.CloseWindow();
        else if (global.contextMenu is { IsOpen: true } menu) menu.HideContextMenu();
        else if (global.timebaseManager is { isOpen: true } editor && editor.PutCardDown() || PopDetail()) return;
        else if (openViewControllers.FindLast(view => view is { ClosesOnBack: true, isVisible: true }) is { } view) view.GoBack();
        else if (GuideMode.EditToolbar.IsShown()) global.editToolbar.GoBack();
        else if (global.guideIndicatorController is { IsOpen: true } guests) guests.Open(false);
        else if (global.previewPanelController is { HasStoryToClose: true } card) card.CloseStory();
        else if (global.poiPanel.PanelLayoutController is { IsRaised: true } sheet) sheet.Lower();
        else if (ARPOIManager.Instance?.selectedARPOI is { } point) point.OnClick();
        else if (global.closeARButton is { ActiveInTree: true } leaving) Pointer.Click(leaving);
        else if (global.arCalibrationManager.IsAREnabled && GuideMode.ToggleTopMenu.IsForThisPersona) global.topMenu.AskGoBackToMap();
    }

    private bool PopDetail()
    {
        if (CurrentStackedView.OrNull() is not { previousView: not null } front) return false;
        front.PopView();
        return true;
    }
}
