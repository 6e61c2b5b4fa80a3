namespace Lumavo.General;

/// <summary>What can be done with one thing of a list, on a sheet that comes up from below.</summary>
public sealed partial class ContextMenuBehaviour : PoiBehaviourBase
{
    /// <summary>One line; it may only close the menu.</summary>
    public readonly record struct ContextItem(string title, Icon icon, Action? action);

    private const float AboveItems = 50;

    /// <summary>What the layout does beside it.</summary>
    public readonly Wired onContextMenuOpen = new(), onContextMenuClose = new();

    public List<ContextItem> contextMenu = [];

    /// <summary>The sheet is shown, or on its way up.</summary>
    private bool isUp;

    /// <summary>Shows what the menu is about, above its items.</summary>
    public Action<Node>? Heading { get; set; }

    /// <summary>From the first call to the last sight of it.</summary>
    public bool IsOpen => Node.Active;

    /// <summary>What is picked in the camera view has nothing to do with it.</summary>
    private protected override Node? SelectedObject => null;

    public void ShowContextMenu(ContextItem[] items)
    {
        Node.Active = true;
        contextMenu = [.. items];
        Hide(fully: true, () =>
        {
            Node.Active = true;
            Populate(Location.NavigationBar, () => Show(true, false, AboveItems, onContextMenuOpen.Raise));
        });
    }

    public void HideContextMenu() => Hide(fully: true);

    /// <summary>Nothing of it stays in view, whatever is asked for.</summary>
    public override void Hide(bool fully, Action? onComplete = null)
    {
        isUp = false;
        PanelLayoutController.Hide(fully: true, () =>
        {
            Node.Active = false;
            onContextMenuClose.Raise();
            onComplete?.Invoke();
        });
    }

    public override void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        isUp = true;
        base.Show(navBarContentOnly, navBarUpperPartOnly, offset, onComplete);
    }

    public override void EnterPOISearchingState(bool force) { }

    public override void EnterPOIInspectingState(bool force) { }

    protected override void NavigationBarContentInitialization()
    {
        if (Heading is { } heading) contentQueue.Enqueue(() => heading(PartFor(Location.NavigationBar)));
        foreach (var item in contextMenu) contentQueue.Enqueue(() => AddItem(item));
    }

    protected override void ScrollContentInitialization() { }

    protected override void OnStarted()
    {
        base.OnStarted();
        PanelLayoutController.onDragHandleClickedEvent.RemoveAll();
        PanelLayoutController.onDragHandleClickedEvent.Add(HideContextMenu);
        PanelLayoutController.OnPanelMoved += ShadeWhatLiesBehind;
    }

    /// <summary>A finger that pulls the sheet down wants it gone.</summary>
    protected override void OnUpdate()
    {
        if (isUp && PanelLayoutController is { isClosed: true, IsAnimating: false }) HideContextMenu();
    }

    private protected override void FollowARState(AppStatus.ARState old, AppStatus.ARState now) { }

    private void AddItem(ContextItem item)
    {
        var copy = contextItemTemplate.Create(PartFor(Location.NavigationBar), active: false);
        if (copy.Find<Button>(includeInactive: true) is not { } button)
        {
            copy.DestroyNow();
            return;
        }
        button.Click += () =>
        {
            item.action.Raise();
            HideContextMenu();
        };
        if (copy.Find<TextGraphic>(includeInactive: true) is { } label)
        {
            label.SetTerm(item.title);
            if (item.icon == Icon.Trashcan) label.Colour = Theme.Colour(ColorName.NotificationWarningColor);
        }
        if (copy.Find<IconImage>(includeInactive: true) is { } image)
        {
            if (item.icon == Icon.Trashcan) image.Colour = Theme.Colour(ColorName.NotificationWarningColor);
            image.Name = Global.iconRepository.GetIcon(item.icon) ?? "";
            image.Node.Active = item.icon != Icon.None;
        }
        AddContent(copy, Location.NavigationBar);
        AddContent(separatorTemplate.Create(PartFor(Location.NavigationBar)), Location.NavigationBar);
    }
}
