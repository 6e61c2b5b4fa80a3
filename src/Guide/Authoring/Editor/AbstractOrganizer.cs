namespace Lumavo.UI.GuideMode;

public enum SortKeyOrder { Unsorted = 0, Ascending = 1, Descending = 2 }

/// <summary>By what a list can be ordered.</summary>
public enum ListOrder { AsInTour, ByName, ByDistance }

/// <summary>
/// A page of the editor: a list that can be searched and ordered, and beside it the editor of what was chosen.
/// This half says when the list is made anew; <see cref="AbstractOrganizer{T}"/> says of what.
/// </summary>
public abstract partial class AbstractOrganizer : Component, IUiComponent
{
    private bool hasNews;
    private Task making = Task.CompletedTask;

    /// <summary>The list has been made at least once.</summary>
    public bool isInitialized { get; private set; }

    /// <summary>The list is made anew when it is seen next.</summary>
    public bool isDirty { get; set; }

    public bool isLoading { get; private set; }

    /// <summary>When it is seen next, the list shows what is current in the camera view.</summary>
    public bool scrollToCurrentlyActive { get; set; } = true;

    /// <summary>A card of this page is held up, and the others wait.</summary>
    public bool isPoppedOut { get; set; }

    /// <summary>While a finger moves the list, its rows and fields take no taps.</summary>
    public bool isScrolling => scrollList.Scroll.IsHeld;

    /// <summary>The list has been made anew.</summary>
    public event Action? OnInitializedItemList;

    private protected static Global Global => Global.Instance;

    /// <summary>The editor is open at this page.</summary>
    public bool IsOpen() => Global.timebaseManager is { isOpen: true } editor && editor.currentlyActiveScreen?.organizer == this;

    /// <summary>What the button says that adds an entry; none where nothing can be added now.</summary>
    internal virtual string? AddTerm => null;

    /// <summary>What the button does.</summary>
    internal virtual void AddNew() { }

    /// <summary>One step back on this page; false when there is none.</summary>
    internal virtual bool GoBack() => false;

    /// <summary>Another page is shown, or none.</summary>
    internal virtual void Leave() { }

    /// <summary>
    /// Makes the list anew. What comes while it is being made is in it, too. A page that is out of sight waits until it is seen.
    /// </summary>
    public Task RefreshItemList(bool force = false)
    {
        isDirty = true;
        if (!Node.ActiveInTree && !force) return Task.CompletedTask;
        hasNews = true;
        if (isLoading) return making;
        isLoading = true;
        return making = MakeLists();
    }

    /// <summary>Asks whoever keeps the things for news, and makes the list anew.</summary>
    public async Task Renew()
    {
        ShowState(isAsking: true);
        if (AskForNews is { } ask) await ask();
        if (this.Exists()) await RefreshItemList();
    }

    /// <summary>Where there may be news that this device doesn't know of; such a list can be pulled down.</summary>
    private protected virtual Func<Task>? AskForNews => null;

    /// <summary>The page comes into view.</summary>
    internal async Task Open()
    {
        if (!isInitialized) await Renew();
        else if (isDirty) await RefreshItemList();
        if (!this.Exists() || !scrollToCurrentlyActive || !IsOpen()) return;
        scrollToCurrentlyActive = false;
        if (Global.arCalibrationManager.IsAREnabled) ScrollToCurrentlyActive();
    }

    public abstract void ScrollToCurrentlyActive();

    /// <summary>Shows what the search and the choice of kinds leave over.</summary>
    public abstract void RefreshFilters();

    private protected abstract Task MakeList();

    private protected abstract void ShowList();

    private async Task MakeLists()
    {
        ShowState();
        try
        {
            while (hasNews)
            {
                hasNews = isDirty = false;
                await MakeList();
                if (!this.Exists()) return;
            }
            isInitialized = true;
        }
        finally
        {
            isLoading = false;
        }
        ShowList();
        OnInitializedItemList.Raise();
    }

    /// <summary>Another tour has come, or other words.</summary>
    private void FollowTour()
    {
        CloseForeignDetails();
        RefreshItemList().Forget();
    }

    protected override void OnEnabled()
    {
        Global.databaseManager.OnDatabaseChanged += FollowTour;
        Global.databaseManager.OnTourEdited += FollowTour;
        Localisation.Localised += FollowTour;
        if (isDirty && isInitialized) FollowTour();
    }

    protected override void OnDisabled()
    {
        if (!Global.isInstantiated) return;
        Global.databaseManager.OnDatabaseChanged -= FollowTour;
        Global.databaseManager.OnTourEdited -= FollowTour;
        Localisation.Localised -= FollowTour;
        isDirty = true;
    }
}
