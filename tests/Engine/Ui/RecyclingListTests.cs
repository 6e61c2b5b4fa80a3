/*
 * Checks a list that keeps cells only for the entries in or near its view and hands used cells out
 * again. The Entries source gives the sizes and fills a cell whenever the list asks for one,
 * taking it from the list by template; it also counts the newly built ones. Even entries are 100
 * high and odd ones 50, so a pair takes 150 and the expected positions can be worked out by hand.
 * After a new scroll position some tests run a step before they look at the cells.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class RecyclingListTests : UiTest
{
    private static readonly Template Row = Template.Of("Row", root => root.Add(new Cell()));

    private sealed class Cell : ListCell
    {
        public string Text = "";
        public int Refreshed;

        public override void Refresh() => Refreshed++;
    }

    private sealed class Entries(int count) : IListSource
    {
        public float Size = 100;
        public int Count { get; set; } = count;
        public int Created { get; private set; }

        /// <summary>
        /// A pair of neighbours takes one and a half times Size, so the end of an odd entry i is (i
        /// + 1) / 2 * 150 at the default Size.
        /// </summary>
        public float SizeOf(int index) => index % 2 == 0 ? Size : Size / 2;

        public ListCell CellFor(RecyclingList list, int index)
        {
            var cell = (Cell)list.Take(Row);
            // The text is empty only on a cell that hasn't been filled yet; a reused one still
            // carries its former entry. That is how new cells are told from recycled ones.
            if (cell.Text == "") Created++;
            // Take has to return the cell with its index set and already active, before the source
            // fills it.
            Assert.Equal((index, true), (cell.Index, cell.IsActiveAndEnabled));
            cell.Text = "Entry " + index;
            return cell;
        }
    }

    private RecyclingList List(Entries entries)
    {
        var node = CanvasNode.Child("list");
        node.Rect.Pin(0, 0, 400, 900);
        return node.Add(new RecyclingList { Source = entries });
    }

    /// <summary>
    /// Sorts by index, so the result says which entries have cells but nothing about the order of
    /// their nodes.
    /// </summary>
    private static string Texts(RecyclingList list) => string.Join(", ",
        list.Node.FindAll<Cell>().OrderBy(cell => cell.Index).Select(cell => cell.Text.Replace("Entry ", "")));

    [Fact]
    public void Only_what_is_seen_has_cells_and_they_are_used_again()
    {
        var entries = new Entries(10000);
        var list = List(entries);
        Host.Step(Frame);
        // The view is 900 high, which is six pairs of 150, so entries 0 to 11 fill it exactly.
        Assert.Equal("0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11", Texts(list));
        Assert.Equal(750000, list.EndOf(9999));
        for (int i = 0; i < 40; i++)
        {
            list.ScrollPosition += 333;
            Host.Step(Frame);
        }
        // Forty moves of 333 give 13320. Entry 176 ends at 13300, just above the view, and entry
        // 189 starts at 14200, before the lower edge at 14220.
        Assert.Equal("177, 178, 179, 180, 181, 182, 183, 184, 185, 186, 187, 188, 189", Texts(list));
        Assert.InRange(entries.Created, 12, 14);
        var cell = list.CellAt(180)!;
        // Compares the cell's distance from the top of the 900 high list with where its entry
        // begins, which is the end of entry 179: 13500 - 13320 = 180.
        Assert.Equal(list.EndOf(179) - list.ScrollPosition, 900 - cell.Node.Rect.WorldCorners[1].Y, 0.01f);
        Assert.Null(list.CellAt(0));
    }

    [Fact]
    public void Jumps_reloads_and_new_sizes_keep_to_the_list()
    {
        var entries = new Entries(100);
        var list = List(entries);
        // Widens the range below the view by 100. After the jump the view ends at 4650, where
        // entry 62 starts; it gets a cell only because of this margin, while entry 63 starts at
        // 4750 and gets none.
        list.LookAfter = 100;
        list.JumpTo(50);
        Assert.Equal(3750, list.ScrollPosition);
        Assert.Equal("50, 51, 52, 53, 54, 55, 56, 57, 58, 59, 60, 61, 62", Texts(list));
        list.JumpTo(99);
        // Entry 99 can't come to the top, since the position stops where the last entry meets the
        // lower edge.
        Assert.Equal(7500 - 900, list.ScrollPosition);

        // This is 40 into entry 50, which starts at 3750. With doubled sizes it starts at 7500,
        // and the list must keep the same 40, giving 7540 with 160 of the entry's 200 left.
        list.ScrollPosition = 3790;
        entries.Size = 200;
        list.Remeasure();
        Assert.Equal((7540, 160), (list.ScrollPosition, list.EndOf(50) - list.ScrollPosition));
        list.RefreshVisible();
        Assert.Equal(1, ((Cell)list.CellAt(50)!).Refreshed);

        entries.Count = 3;
        list.Reload(1);
        // Three entries take 500 of the 900, so there is nothing to scroll and the old position
        // falls back to 0.
        Assert.Equal((0, "0, 1, 2"), (list.ScrollPosition, Texts(list)));
        list.Clear();
        Assert.Equal("", Texts(list));
    }

    [Fact]
    public void Cells_stand_in_the_order_of_their_entries_wherever_one_has_scrolled()
    {
        var list = List(new Entries(100));
        list.LookBefore = list.LookAfter = 60;
        // The places mix short moves both ways, where cells remain in use, with long jumps that
        // replace them all.
        foreach (float place in (float[])[0, 700, 3000, 2800, 2750, 100, 130, 0])
        {
            list.ScrollPosition = place;
            Host.Step(Frame);
            int[] seen = [.. list.Node.FindAll<Cell>().Select(cell => cell.Index)];
            // The nodes are deliberately not sorted here. Comparing with a plain range also rules
            // out gaps and duplicates.
            Assert.Equal(Enumerable.Range(seen.Min(), seen.Length), seen);
        }
    }

    [Fact]
    public void One_listener_hears_of_scrolling()
    {
        var list = List(new Entries(100));
        var told = new List<float>();
        list.OnScrolled = _ => told.Add(-1);
        // Assigning replaces the first listener. If both were called, the -1 entries would roughly
        // double the count.
        list.OnScrolled = told.Add;
        Host.Step(Frame);
        Assert.Empty(told);
        Drag(new(200, 300), new(200, 500), 0.2f, lift: false);
        Assert.Equal((200, 12), (told[^1], told.Count), new Near());
    }

    /// <summary>
    /// Allows a small error in the place and up to two calls more or less. Such an equality has no
    /// matching hash of its own, so one constant for all values keeps the rule that equal values
    /// share a hash.
    /// </summary>
    private sealed class Near : IEqualityComparer<(float Place, int Count)>
    {
        public bool Equals((float Place, int Count) a, (float Place, int Count) b) => MathF.Abs(a.Place - b.Place) < 0.1f && Math.Abs(a.Count - b.Count) < 3;
        public int GetHashCode((float Place, int Count) obj) => 0;
    }

    [Fact]
    public void Scrolling_ten_thousand_entries_allocates_no_more_than_a_hundred()
    {
        long Cost(int count)
        {
            var list = List(new Entries(count));
            Host.Run(0.1);
            long Scroll()
            {
                list.ScrollPosition = 0;
                Host.Step(Frame);
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int i = 0; i < 60; i++)
                {
                    // Sixty moves of 60 reach 3600, and with the view 4500, which is short of the
                    // 7500 that 100 entries take. Both list lengths therefore do the same
                    // scrolling.
                    list.ScrollPosition += 60;
                    Host.Step(Frame);
                }
                return GC.GetAllocatedBytesForCurrentThread() - before;
            }
            // A first pass builds cells and warms up the code, so that the second measures
            // scrolling alone.
            Scroll();
            long cost = Scroll();
            list.Node.DestroyNow();
            return cost;
        }
        // Thrown away, so that one-time costs don't fall on either side of the comparison, which
        // allows a tenth and 1024 bytes of slack.
        Cost(100);
        Assert.True(Cost(10000) <= Cost(100) * 1.1 + 1024);
    }
}
