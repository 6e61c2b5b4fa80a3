namespace Lumavo.UI.Panels.POIPanel.Core;

// Content is built by queued actions, one rebuild after another.
public abstract partial class PoiBehaviourBase
{
    private const float BeforeBoundsCheck = 0.25f;

    /// <summary>Each creates its elements; they run at the next rebuild.</summary>
    public readonly Queue<Action> contentQueue = new();

    private readonly Queue<Action> _updateQueue = new();
    private bool _isUpdatingContent;

    /// <summary>Builds the content of that part anew, after a rebuild that is under way.</summary>
    public void Populate(Location location, Action? onComplete = null)
    {
        if (_isUpdatingContent)
        {
            _updateQueue.Enqueue(() => Populate(location, onComplete));
            return;
        }
        _isUpdatingContent = true;
        if (location != Location.ScrollList) Guard(NavigationBarContentInitialization);
        if (location != Location.NavigationBar) Guard(ScrollContentInitialization);
        Clear(location);
        while (contentQueue.TryDequeue(out var action)) Guard(action);
        PanelLayoutController.Refresh(() => Finish(onComplete));
    }

    public void AddContent(Node element, Location addTo)
    {
        if (addTo != Location.All) element.SetParent(addTo == Location.ScrollList ? PanelLayoutController.scrollContent : PanelLayoutController.navBarContent, keepWorldPose: false);
        element.Active = true;
    }

    public void Clear(Location location)
    {
        if (location != Location.ScrollList) Empty(PanelLayoutController.navBarContent);
        if (location != Location.NavigationBar) Empty(PanelLayoutController.scrollContent);
    }

    /// <summary>Lets the elements read the current station and scene again.</summary>
    public void Refresh()
    {
        foreach (var element in Node.FindAll<Components.IPoiComponent>()) element.RefreshData();
    }

    protected abstract void NavigationBarContentInitialization();

    protected abstract void ScrollContentInitialization();

    protected override void OnDisabled() => _isUpdatingContent = false;

    private void Finish(Action? onComplete)
    {
        _isUpdatingContent = false;
        if (_updateQueue.TryDequeue(out var next)) next();
        else Timers.After(BeforeBoundsCheck, PanelLayoutController.EnsureWithinBounds);
        onComplete?.Invoke();
    }

    /// <summary>One element that fails must not keep the others away.</summary>
    private static void Guard(Action action) => action.Raise();

    private static void Empty(Node part)
    {
        foreach (var child in part.Children.ToArray().Reverse()) child.DestroyNow();
    }
}
