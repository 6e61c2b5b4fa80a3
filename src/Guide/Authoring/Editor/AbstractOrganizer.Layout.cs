namespace Lumavo.UI.GuideMode;

// A column with the search, the ways to order, and the list. What a page doesn't need stays away.
public abstract partial class AbstractOrganizer
{
    /// <summary>Of the list where something opens beside it.</summary>
    private const float ColumnWidth = 1122;

    private const float Gap = 24, GapBeside = 48;

    private readonly Dictionary<ListOrder, OrderTab> tabs = [];
    private Node spinner = null!;
    private EmptyPage empty = null!;
    private Node nothingFound = null!, column = null!, search = null!, orders = null!;
    private LayoutElement columnSize = null!;

    private protected ListOrder order;

    public SortKeyOrder listSortedBy = SortKeyOrder.Ascending;
    public TextField filterListInput = null!;

    /// <summary>Only where there are several kinds.</summary>
    public Dropdown? filterListTypeDropdown;

    public RecyclingList scrollList = null!;

    /// <summary>What can be searched for, said in the empty field.</summary>
    protected abstract string SearchTerm { get; }

    /// <summary>What to say where there is nothing yet.</summary>
    protected abstract (string Icon, string Title, string Text) EmptyTerms { get; }

    /// <summary>What to say where the search and the choice of kinds leave nothing over.</summary>
    protected virtual (string Icon, string Title, string Text) NothingFoundTerms => ("search", "Editor.NothingFound", "Editor.NothingFound.Hint");

    /// <summary>The first is the one in which the list is seen first; a single one needs no choice.</summary>
    protected virtual IReadOnlyList<ListOrder> Orders => [ListOrder.AsInTour, ListOrder.ByName, ListOrder.ByDistance];

    /// <summary>What the choice of kinds offers, all of them first.</summary>
    protected virtual IReadOnlyList<string> TypeTerms => [];

    /// <summary>Whether the editor of an entry opens beside the list. Else the list is as wide as the screen.</summary>
    protected virtual bool OpensEntries => true;

    /// <summary>There is nothing to list yet.</summary>
    internal bool IsEmpty => isInitialized && EntryCount == 0;

    private protected abstract int EntryCount { get; }

    private protected abstract int ShownCount { get; }

    /// <summary>Puts all that the page consists of under a new node.</summary>
    internal AbstractOrganizer BuildPage(Node under, string name)
    {
        var page = under.Row(name, GapBeside, alignment: Alignment.UpperLeft);
        page.Rect.Fill();
        page.Get<HorizontalLayout>()!.ExpandsHeight = true;
        page.Add(new CanvasGroup());
        column = page.Column("Column", Gap);
        columnSize = column.Add(new LayoutElement { MinimumWidth = 0, FlexibleHeight = 1 });

        search = column.Row("Search", Gap);
        filterListInput = search.SearchField(SearchTerm);
        filterListInput.ValueChanged += _ => RefreshFilters();
        if (TypeTerms.Count > 0)
        {
            search.Child("Space").Add(new LayoutElement { FlexibleWidth = 0.001f });
            filterListTypeDropdown = search.TypeChoice(TypeTerms, RefreshFilters);
        }

        order = Orders[0];
        orders = column.Row("Orders", GapBeside);
        orders.Active = Orders.Count > 1;
        foreach (var way in Orders) tabs[way] = new(orders, "Editor.Order." + way, () => SortBy(way));
        MarkOrder();
        BuildNotice(column);

        var area = column.Child("Area");
        area.Add(new LayoutElement { FlexibleHeight = 1, MinimumHeight = 0 });
        var list = area.Child("List");
        list.Rect.Fill();
        scrollList = list.Add(new RecyclingList { Padding = new(0, 0, 0, (int)GapBeside) });
        list.Add(new SizeWatch(Rearrange));
        if (AskForNews != null) area.Add(new PullToRefresh(this));
        nothingFound = BuildNothingFound(area);
        spinner = area.Spinner();
        spinner.Active = false;
        BuildDetails(page);
        empty = EmptyPage.Build(page, AddNew);
        return page.Add(this);
    }

    /// <summary>Gives the page its shape: with room beside the list, or one thing at a time.</summary>
    internal void Arrange(bool hasRoomBeside)
    {
        HasRoomBeside = hasRoomBeside;
        bool isColumn = OpensEntries && hasRoomBeside;
        columnSize.PreferredWidth = isColumn ? ColumnWidth : float.NaN;
        columnSize.FlexibleWidth = isColumn ? 0 : 1;
        // As wide as above a column, also where the list takes the whole screen.
        var field = filterListInput.Node.Get<LayoutElement>()!;
        (field.PreferredWidth, field.FlexibleWidth) = isColumn || DetailPieces.IsPhone ? (float.NaN, 1) : (ColumnWidth, 0);
        ArrangeDetails();
        // A phone that is held across has no height to spare.
        bool isLow = DetailPieces.IsPhone && Screen.Width > Screen.Height;
        if (orders.Parent == (isLow ? search : column)) return;
        orders.SetParent(isLow ? search : column, keepWorldPose: false);
        search.Get<HorizontalLayout>()!.Spacing = isLow ? GapBeside : Gap;
        if (!isLow) orders.SiblingIndex = search.SiblingIndex + 1;
    }

    public void SortListByName() => SortBy(ListOrder.ByName);

    public void SortListByDistance() => SortBy(ListOrder.ByDistance);

    public void SortListByOrder() => SortBy(ListOrder.AsInTour);

    /// <summary>Glides back to the first entry.</summary>
    public void ScrollToTop() => scrollList.Scroll.Reveal(default);

    private protected abstract void Rearrange();

    /// <summary>For what has to be said above the list.</summary>
    private protected virtual void BuildNotice(Node under) { }

    private protected virtual void ShowNotice(bool isBusy) { }

    /// <summary>Shows why there is nothing to see, as long as that is so.</summary>
    private protected void ShowState(bool isAsking = false)
    {
        bool isBusy = isAsking || isLoading;
        spinner.Active = isBusy && ShownCount == 0;
        nothingFound.Active = !isBusy && ShownCount == 0 && EntryCount > 0;
        if (nothingFound.Active) SayNothingFound();
        bool isEmpty = IsEmpty && !isBusy;
        column.Active = !isEmpty;
        details.Active = OpensEntries && !isEmpty;
        ShowNotice(isBusy);
        if (isEmpty) empty.Show(EmptyTerms.Icon, EmptyTerms.Title, EmptyTerms.Text, AddTerm);
        else empty.Node.Active = false;
    }

    private static Node BuildNothingFound(Node under)
    {
        var words = under.Column("Nothing Found", 12, new Padding(0, 0, 180, 0), Alignment.UpperCentre);
        words.Rect.Fill();
        var (title, hint) = (words.Say("Body", ""), words.Say("Label", "", "ThirdInkColor"));
        (title.Weight, hint.Weight) = (600, 400);
        title.Align = hint.Align = TextAlign.Centre;
        words.Active = false;
        return words;
    }

    private void SayNothingFound()
    {
        var labels = nothingFound.FindAll<RichLabel>();
        labels[0].SetTerm(NothingFoundTerms.Title);
        labels[1].SetTerm(NothingFoundTerms.Text);
    }

    /// <summary>The chosen order once more turns it round.</summary>
    private void SortBy(ListOrder way)
    {
        bool isAgain = way == order && listSortedBy == SortKeyOrder.Ascending;
        (order, listSortedBy) = (way, isAgain ? SortKeyOrder.Descending : SortKeyOrder.Ascending);
        MarkOrder();
        RefreshFilters();
    }

    private void MarkOrder()
    {
        foreach (var (way, tab) in tabs) tab.Show(way == order, listSortedBy == SortKeyOrder.Descending);
    }
}
