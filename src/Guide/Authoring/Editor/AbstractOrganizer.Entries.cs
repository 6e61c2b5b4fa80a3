using System.Globalization;
using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>A page whose list shows records of one kind.</summary>
public abstract class AbstractOrganizer<T> : AbstractOrganizer, IListSource where T : class
{
    /// <summary>A record, its place among all, and its place if they stood by name.</summary>
    private sealed record Entry(T Item, int Place, int NamePlace);

    private const float NarrowestRow = 900;

    private List<Entry> all = [];
    private readonly List<Entry> shown = [];
    private Template? row;
    private int across = 1;

    /// <summary>What the list shows now, in that order.</summary>
    public IEnumerable<T> Shown => shown.Select(entry => entry.Item);

    public int Count => (shown.Count + across - 1) / across;

    private protected override int EntryCount => all.Count;

    private protected override int ShownCount => shown.Count;

    /// <summary>All records of this page, as they stand in the tour.</summary>
    protected abstract Task<IReadOnlyList<T>> InitItemList();

    /// <summary>Makes a row or card, whose component is a <see cref="TimebaseItem{T}"/>.</summary>
    protected abstract TimebaseItem<T> BuildItem(Node node);

    protected virtual float ItemHeight => 246;

    /// <summary>Between two of them, to every side.</summary>
    protected virtual float Gap => 12;

    /// <summary>How many stand side by side in a list that is so wide.</summary>
    protected virtual int ItemsAcross(float width) => Math.Max(1, (int)(width / NarrowestRow));

    protected virtual string SortByNamePredicate(T item) => "";

    protected virtual double SortByDistancePredicate(T item) => 0;

    protected virtual bool FilterByStringPredicate(T item, string filterString) => true;

    /// <summary>Type 0 stands for all.</summary>
    protected virtual bool FilterByTypePredicate(T item, int filterType) => true;

    /// <summary>It is what the camera view shows.</summary>
    protected virtual bool IsCurrent(T item) => false;

    public override void RefreshFilters()
    {
        Filter();
        scrollList.Reload();
        ShowState();
    }

    /// <summary>Brings the first record of which this holds to the top.</summary>
    public void ScrollTo(Predicate<T> isWanted)
    {
        int place = shown.FindIndex(entry => isWanted(entry.Item));
        if (place >= 0) scrollList.JumpTo(place / across);
    }

    /// <summary>Makes the list anew and brings what was just made into view, whatever was searched for.</summary>
    protected async Task ShowNew(Predicate<T> isNew)
    {
        filterListInput.Text = "";
        await RefreshItemList();
        if (this.Exists()) ScrollTo(isNew);
    }

    public override void ScrollToCurrentlyActive() => ScrollTo(IsCurrent);

    float IListSource.SizeOf(int index) => ItemHeight;

    ListCell IListSource.CellFor(RecyclingList list, int index)
    {
        var cell = list.Take(row!);
        ((ItemRow)cell).Fill(shown, index * across);
        return cell;
    }

    private protected override async Task MakeList()
    {
        var items = await InitItemList();
        var names = items.Select(SortByNamePredicate).ToArray();
        var byName = Localisation.Culture.CompareInfo;
        all = await Work.Run(() =>
        {
            int[] places = PlacesByName(names, byName);
            return items.Select((item, place) => new Entry(item, place, places[place])).ToList();
        });
    }

    /// <summary>Whoever looks at the list goes on seeing the same place of it.</summary>
    private protected override void ShowList()
    {
        float place = scrollList.ScrollPosition;
        Arrange();
        Filter();
        scrollList.Reload();
        scrollList.ScrollPosition = Math.Clamp(place, 0, MathF.Max(0, scrollList.EndOf(Count - 1) - scrollList.Node.Rect.Height));
        ShowState();
    }

    /// <summary>The list has become wider or narrower.</summary>
    private protected override void Rearrange()
    {
        if (row is null) return;
        if (ItemsAcross(scrollList.Node.Rect.Width) == across) scrollList.Remeasure();
        else ShowList();
    }

    private void Arrange()
    {
        int wanted = ItemsAcross(scrollList.Node.Rect.Width);
        if (row != null && wanted == across) return;
        across = wanted;
        row = Template.Of("Row", root => root.Add(new ItemRow([.. Enumerable.Range(0, wanted).Select(_ => BuildItem(root.Child("Item")))], Gap)));
        if (scrollList.Source == this) scrollList.Clear();
        else scrollList.Source = this;
    }

    private void Filter()
    {
        string text = filterListInput.Text.Trim();
        int type = filterListTypeDropdown?.Value ?? 0;
        shown.Clear();
        foreach (var entry in all)
            if (FilterByTypePredicate(entry.Item, type) && FilterByStringPredicate(entry.Item, text)) shown.Add(entry);
        if (listSortedBy == SortKeyOrder.Unsorted) return;
        int direction = listSortedBy == SortKeyOrder.Descending ? -1 : 1;
        // Equal ones stay as they stand in the tour.
        shown.Sort((one, other) => Compare(one, other) is var order and not 0 ? order * direction : one.Place - other.Place);
    }

    private int Compare(Entry one, Entry other) => order switch
    {
        ListOrder.ByName => one.NamePlace.CompareTo(other.NamePlace),
        ListOrder.ByDistance => SortByDistancePredicate(one.Item).CompareTo(SortByDistancePredicate(other.Item)),
        _ => one.Place.CompareTo(other.Place),
    };

    /// <summary>Equal names share a place.</summary>
    private static int[] PlacesByName(string[] names, CompareInfo compare)
    {
        var keys = names.Select(name => compare.GetSortKey(name)).ToArray();
        int[] sorted = [.. Enumerable.Range(0, names.Length)], places = new int[names.Length];
        Array.Sort(sorted, (one, other) => SortKey.Compare(keys[one], keys[other]));
        for (int i = 1; i < sorted.Length; i++)
            places[sorted[i]] = places[sorted[i - 1]] + (SortKey.Compare(keys[sorted[i]], keys[sorted[i - 1]]) == 0 ? 0 : 1);
        return places;
    }

    /// <summary>So many records side by side.</summary>
    private sealed class ItemRow(TimebaseItem<T>[] items, float gap) : ListCell
    {
        public void Fill(List<Entry> entries, int first)
        {
            for (int i = 0; i < items.Length; i++)
            {
                var node = items[i].Node;
                node.Active = first + i < entries.Count;
                if (!node.Active) continue;
                Place(node.Rect.InReadingOrder(), i);
                items[i].SetData(entries[first + i].Item);
            }
        }

        public override void Refresh()
        {
            foreach (var item in items)
                if (item.Node.Active) item.RefreshCellView();
        }

        private void Place(UiRect item, int column)
        {
            float share = 1f / items.Length;
            item.Anchor(new(column * share, 0), new((column + 1) * share, 1));
            (item.OffsetMin, item.OffsetMax) = (new Vector2(gap * column * share, 0), new Vector2(-gap * (1 - (column + 1) * share), 0));
        }
    }
}
