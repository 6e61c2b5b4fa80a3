namespace Lumavo.UI.Panels.POIPanel.Core;

// Content is built by queued actions, one rebuild after another.
public abstract partial class PoiBehaviourBase
{
    private const float BeforeBoundsCheck = 0.25f;

    /// <summary>Each creates its elements; they run at the next rebuild.</summary>
    public readonly Queue<Action> contentQueue = new();

    /// <summary>What stood in the panel from the start, and stays.</summary>
    private readonly List<Node> persistentObjects = [];

    private readonly Queue<Action> _updateQueue = new();
    private bool _isUpdatingContent;

    /// <summary>What an author has picked takes the place of all other content.</summary>
    private protected virtual Node? SelectedObject => Global.objectManipulation.selectedObject;

    /// <summary>Builds the content of that part anew, after a rebuild that is under way.</summary>
    public void Populate(Location location, Action? onComplete = null)
    {
        if (_isUpdatingContent)
        {
            _updateQueue.Enqueue(() => Populate(location, onComplete));
            return;
        }
        _isUpdatingContent = true;
        if (SelectedObject is { } selected) contentQueue.Enqueue(() => AddSelectedObjectTitle(selected));
        else
        {
            if (location != Location.ScrollList) Guard(NavigationBarContentInitialization);
            if (location != Location.NavigationBar) Guard(ScrollContentInitialization);
        }
        AddComponentsFromQueue(location, onComplete);
    }

    public void DebugPopulate() => Populate(Location.All);

    public void AddContent(Node element, Location addTo)
    {
        if (addTo != Location.All) element.SetParent(PartFor(addTo), keepWorldPose: false);
        element.Active = true;
    }

    public void AddContent(IEnumerable<Node> elements, Location addTo)
    {
        foreach (var element in elements) AddContent(element, addTo);
    }

    public void Clear(Location location)
    {
        if (!PanelLayoutController.Exists()) return;
        if (location != Location.ScrollList)
        {
            Empty(PanelLayoutController.navBarContent);
            PanelLayoutController.HeadGrowth = 0;
        }
        if (location != Location.NavigationBar) Empty(PanelLayoutController.scrollContent);
    }

    /// <summary>Lets the elements read the current station and scene again.</summary>
    public void Refresh()
    {
        foreach (var element in PanelLayoutController.Node.FindAll<Components.IPoiComponent>()) element.RefreshData();
    }

    protected abstract void NavigationBarContentInitialization();

    protected abstract void ScrollContentInitialization();

    protected override void OnDisabled() => _isUpdatingContent = false;

    private protected Node PartFor(Location location) =>
        location == Location.NavigationBar ? PanelLayoutController.navBarContent : PanelLayoutController.scrollContent;

    private void AddComponentsFromQueue(Location location, Action? onComplete)
    {
        if (!PanelLayoutController.Exists())
        {
            _isUpdatingContent = false;
            return;
        }
        Clear(location);
        while (contentQueue.TryDequeue(out var action)) Guard(action);
        // Nobody needs to see what the next request replaces at once.
        if (_updateQueue.Count > 0) FinalizeAndDequeueNext(onComplete);
        else PanelLayoutController.Refresh(() => Finish(onComplete));
    }

    private void Finish(Action? onComplete)
    {
        if (_updateQueue.Count > 0)
        {
            FinalizeAndDequeueNext(onComplete);
            return;
        }
        _isUpdatingContent = false;
        onComplete?.Invoke();
        Timers.After(BeforeBoundsCheck, PanelLayoutController.EnsureWithinBounds);
    }

    /// <summary>The next rebuild begins before the caller of this one hears that it is done.</summary>
    private void FinalizeAndDequeueNext(Action? onComplete)
    {
        _isUpdatingContent = false;
        _updateQueue.Dequeue().Invoke();
        onComplete?.Invoke();
    }

    /// <summary>While an author holds an object, its name is all that the panel says.</summary>
    private void AddSelectedObjectTitle(Node selected)
    {
        const int side = 100, height = 100;
        var title = PartFor(Location.NavigationBar).Sized("SelectedObjectTitle", float.NaN, height).Say("Title", GuideMode.EditedThings.NameOf(selected));
        (title.Weight, title.Align, title.Wraps) = (700, TextAlign.Centre, false);
        title.AutomaticSize = (title.Size / 2, title.Size);
        title.Node.Rect.Fill(side, side, 0, 0);
        var ground = Theme.Colour(ColorName.ViewBackgroundColor);
        title.Colour = 0.299f * ground.R + 0.587f * ground.G + 0.114f * ground.B > 0.5f ? Colour.Black : Colour.White;
    }

    private void RememberPersistentObjects() =>
        persistentObjects.AddRange([.. PanelLayoutController.navBarContent.Children, .. PanelLayoutController.scrollContent.Children]);

    /// <summary>One element that fails must not keep the others away.</summary>
    private static void Guard(Action action) => action.Raise();

    private void Empty(Node part)
    {
        foreach (var child in part.Children.Reverse().Where(child => !persistentObjects.Contains(child)).ToArray()) child.DestroyNow();
    }
}
