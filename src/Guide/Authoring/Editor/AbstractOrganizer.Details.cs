namespace Lumavo.UI.GuideMode;

// Where the editors of entries open: beside the list, or over everything where there is no room beside it.
public abstract partial class AbstractOrganizer
{
    private Node details = null!;
    private LayoutElement detailsSize = null!;
    private object? chosen;
    private DataRoot? tourOfDetails;

    /// <summary>The editor that was opened from this page.</summary>
    public TimebaseItem? openedListItemDetailView { get; private set; }

    /// <summary>The bottom of the stack of editors: a word on what to do, seen while none is open.</summary>
    public StackedView startingStackedView { get; private set; } = null!;

    /// <summary>What stands on top of that stack.</summary>
    internal StackedView FrontView => details.Children.Select(view => view.Get<StackedView>()).LastOrDefault(view => view is { isVisible: true }) ?? startingStackedView;

    /// <summary>The list stays in view while the editor of an entry is open.</summary>
    internal bool HasRoomBeside { get; private set; }

    /// <summary>Its editor is open.</summary>
    internal bool IsChosen(object item) => openedListItemDetailView.Exists() && Equals(chosen, item);

    /// <summary>
    /// Opens the editor of an entry; one that is open makes room. The template's root has a component of that kind, which is
    /// filled before it is seen.
    /// </summary>
    public void OpenDetailView<TView>(Template template, object item, Action<TView> fill) where TView : TimebaseItem
    {
        if (Global.uiManager.ViewControllersAnimating > 0 || IsChosen(item)) return;
        bool takesPlace = openedListItemDetailView.Exists();
        CloseDetailView();
        if (startingStackedView.PushView(template, deferAnimation: true) is not { } node) return;
        var view = node.Find<TView>(includeInactive: true) ?? throw new InvalidOperationException($"\"{template.Name}\" has no {typeof(TView).Name}.");
        (openedListItemDetailView, chosen, tourOfDetails) = (view, item, Global.databaseManager.dataRoot);
        view.parentOrganizer = this;
        node.Get<StackedView>()!.onPopView += () =>
        {
            isPoppedOut = false;
            if (openedListItemDetailView != view) return;
            openedListItemDetailView = null;
            scrollList.RefreshVisible();
        };
        fill(view);
        if (takesPlace) startingStackedView.CoverWith(node);
        else startingStackedView.StartPushViewAnimation(node);
        scrollList.RefreshVisible();
    }

    /// <summary>Takes away the editor that is open and all that was opened from it, at once.</summary>
    public void CloseDetailView()
    {
        startingStackedView.DropDetails();
        openedListItemDetailView = null;
        isPoppedOut = false;
        scrollList.RefreshVisible();
    }

    /// <summary>What belongs to a tour that had to make room would be changed in vain.</summary>
    private void CloseForeignDetails()
    {
        if (openedListItemDetailView.Exists() && tourOfDetails != Global.databaseManager.dataRoot) CloseDetailView();
    }

    private void BuildDetails(Node page)
    {
        details = page.Child("Details");
        details.Add(new Mask());
        detailsSize = details.Add(new LayoutElement { MinimumWidth = 0, FlexibleWidth = 1 });
        var start = details.Child("Start");
        start.Rect.Fill();
        startingStackedView = start.Add(new StackedView { isVisible = true });
    }

    private void ArrangeDetails()
    {
        detailsSize.Ignored = !HasRoomBeside;
        // What it says would lie over the list.
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(startingStackedView.Node.GetOrAdd<CanvasGroup>(), HasRoomBeside, fade: false);
        if (HasRoomBeside) return;
        // As large as the whole editor, with its head.
        var (place, whole) = (details.Rect, Node.Parent!.Rect);
        place.Fill(-whole.Left, -whole.Right, -whole.Top, -whole.Bottom);
    }
}
