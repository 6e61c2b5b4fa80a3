namespace Lumavo.UI;

/// <summary>Knows which views are open and whether any is moving, and leads back: by a swipe from the edge where a line begins, and by Escape.</summary>
public sealed class UIManager : Component
{
    private const float EdgeWidth = 100, SwipeLength = 300;

    public readonly List<AbstractViewController> openViewControllers = [];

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

    protected override void OnUpdate()
    {
        if (ViewControllersAnimating == 0 && Keys.Use(Key.Escape)) GoBack();
    }

    private void OnSwipe(Swipe swipe)
    {
        float way = swipe.Current.X - swipe.Start.X, fromEdge = swipe.Start.X;
        if (Localisation.IsRightToLeft) (way, fromEdge) = (-way, Screen.Width - fromEdge);
        if (swipe.IsSwipe && fromEdge < EdgeWidth && way > SwipeLength) PopDetail();
    }

    private void GoBack()
    {
        if (Global.Instance.genericPopup is { currentlyActive: true } popup)
        {
            popup.GoBack();
            return;
        }
        if (Global.Instance.helpScreenViewController is { currentlyActive: true } help)
        {
            help.CloseWindow();
            return;
        }
        if (Global.Instance.contextMenu is { IsOpen: true } menu)
        {
            menu.HideContextMenu();
            return;
        }
        if (PopDetail()) return;
        if (openViewControllers.FindLast(view => view is { ClosesOnBack: true, isVisible: true }) is { } view) view.GoBack();
        else if (Global.Instance.closeARButton is { ActiveInTree: true } leaving) Pointer.Click(leaving);
        else if (GuideMode.EditToolbar.IsShown()) Global.Instance.editToolbar.OnDoneButton();
        else if (Global.Instance.arCalibrationManager.IsAREnabled && GuideMode.ToggleTopMenu.IsForThisPersona) Global.Instance.topMenu.AskGoBackToMap();
    }

    private bool PopDetail()
    {
        if (CurrentStackedView.OrNull() is not { previousView: not null } front) return false;
        front.PopView();
        return true;
    }
}
