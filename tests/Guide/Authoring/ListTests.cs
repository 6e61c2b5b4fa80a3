/*
 * Tests what the editor's list pages share, using a small page whose entries, order and pictures
 * the test controls. Make hands entries to ThingPage and waits for the refresh, and Shown gives
 * the names in their present order. ThingPage supplies the loading, sorting and filtering rules
 * that AbstractOrganizer asks for, and its Gate can hold a load back. ThingItem notes each picture
 * it has to fetch in the page's Fetched list, by which the tests see which rows did any loading.
 */
namespace Lumavo.Tests.Authoring;

/// <summary>A page of the editor whose entries the test says.</summary>
public sealed class ListTests : GuideTest
{
    private readonly ThingPage page;

    public ListTests()
    {
        Enter("self-guided");
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        page = (ThingPage)new ThingPage().BuildPage(canvas, "Things");
        page.Arrange(hasRoomBeside: true);
        Host.Run(0.1);
    }

    private string Shown => string.Join(" ", page.Shown.Select(thing => thing.Name));

    private void Make(params Thing[] things)
    {
        page.Things = things;
        Await(page.RefreshItemList());
    }

    [Fact]
    public void An_order_is_seen_at_once_and_stays_whatever_is_typed()
    {
        Make(new("pear", 3), new("Apple", 2), new("pea", 3), new("apple", 1));
        Assert.Equal("pear Apple pea apple", Shown);
        page.SortListByDistance();
        Assert.Equal("apple Apple pear pea", Shown);
        page.SortListByDistance();
        // The second call turns the order round but not among equals: pear and pea, both at 3,
        // keep the order in which they were made.
        Assert.Equal("pear pea Apple apple", Shown);
        page.SortListByName();
        page.filterListInput.Text = "p";
        // All four names contain a "p", so the filter hides none here. After the next Make it
        // hides "fig", and the order by name still holds.
        Assert.Equal("apple Apple pea pear", Shown);
        Make(new("pear", 3), new("apple", 1), new("plum", 0), new("fig", 0));
        Assert.Equal("apple pear plum", Shown);
    }

    [Fact]
    public void What_changes_while_a_list_is_made_is_in_it()
    {
        page.Things = [new("old", 0)];
        page.Gate = new();
        // The first load has already taken "old" and waits at the gate when the entries change, so
        // the second request must lead to another load and not be content with the one under way.
        var making = page.RefreshItemList();
        page.Things = [new("new", 0)];
        var again = page.RefreshItemList();
        page.Gate.SetResult();
        Await(making);
        Await(again);
        Assert.Equal("new", Shown);
        Assert.False(page.isDirty);
    }

    [Fact]
    public void A_page_out_of_sight_waits_until_it_is_seen()
    {
        Make(new Thing("old", 0));
        page.Node.Active = false;
        Make(new Thing("new", 0));
        // The refresh returns without touching the list while the page is inactive; the new
        // entries appear once it is active and has run.
        Assert.Equal("old", Shown);
        page.Node.Active = true;
        Host.Run(0.1);
        Assert.Equal("new", Shown);
    }

    [Fact]
    public void A_list_that_is_made_anew_stays_where_it_was()
    {
        var many = Enumerable.Range(0, 5000).Select(number => new Thing($"thing {number}", number)).ToArray();
        Make(many);
        page.scrollList.ScrollPosition = 40_000;
        Make(many);
        Assert.Equal(40_000, page.scrollList.ScrollPosition, 1f);
        // Three rows are too few for the old position, so it falls back to 0.
        Make(many[..3]);
        Assert.Equal(0, page.scrollList.ScrollPosition, 1f);
    }

    [Fact]
    public void Rows_that_fly_past_fetch_no_picture()
    {
        Make([.. Enumerable.Range(0, 5000).Select(number => new Thing($"thing {number}", number))]);
        Host.Run(1);
        // Forgets the rows fetched at rest, so that what follows comes from the scrolling alone.
        page.Fetched.Clear();
        page.scrollList.Scroll.Velocity = new(0, 100_000);
        Host.Run(0.05);
        Assert.Empty(page.Fetched);
        Assert.True(Host.RunUntil(() => page.scrollList.Scroll.Velocity.Length() == 0, 20));
        Host.Run(1);
        // Reckons with rows 246 high. The one added skips the row that may be cut off at the top:
        // at position 24,600 it is row 101 that must have its picture.
        Assert.Contains(page.Shown.ElementAt((int)(page.scrollList.ScrollPosition / 246) + 1), page.Fetched);
        Assert.DoesNotContain(page.Shown.ElementAt(10), page.Fetched);
    }

    [Fact]
    public void Pictures_stay_while_a_list_is_made_anew_and_go_when_it_is_out_of_sight()
    {
        Make(new("a", 0), new("b", 0));
        Host.Run(1);
        Make(page.Things);
        Host.Run(0.05);
        // Two pictures and still two fetches in all: making the list again with the same entries
        // keeps the textures and loads nothing twice.
        Assert.Equal((2, 2), (Pictures(), page.Fetched.Count));
        page.Node.Active = false;
        Host.Run(0.05);
        Assert.Equal(0, Pictures());
        page.Node.Active = true;
        Host.Run(1);
        Assert.Equal(2, Pictures());

        // Includes inactive nodes, because one of the counts is taken while the page is hidden.
        int Pictures() => page.Node.FindAll<RawImage>(includeInactive: true).Count(image => image.Texture != null);
    }

    public sealed record Thing(string Name, double Distance);

    private sealed class ThingPage : AbstractOrganizer<Thing>
    {
        public Thing[] Things = [];
        public TaskCompletionSource? Gate;
        public readonly List<Thing> Fetched = [];

        protected override string SearchTerm => "";

        protected override (string Icon, string Title, string Text) EmptyTerms => ("box", "", "");

        protected override async Task<IReadOnlyList<Thing>> InitItemList()
        {
            // Taken before the wait, so a load held at the gate returns the entries as they were
            // when it began. Without a gate it finishes at once.
            var things = Things;
            if (Gate is { } gate) await gate.Task;
            return things;
        }

        protected override TimebaseItem<Thing> BuildItem(Node node) => node.Add(new ThingItem(this));

        protected override string SortByNamePredicate(Thing item) => item.Name;

        protected override double SortByDistancePredicate(Thing item) => item.Distance;

        protected override bool FilterByStringPredicate(Thing item, string filterString) => item.Name.Contains(filterString, StringComparison.OrdinalIgnoreCase);
    }

    private sealed class ThingItem(ThingPage page) : TimebaseItem<Thing>
    {
        private RecordPicture picture = null!;

        protected override void OnCreated() => picture = RecordPicture.Fill(Node);

        /// <summary>
        /// The function is called when the picture is really to be loaded, not whenever a row is
        /// shown, so Fetched counts loads and not rows.
        /// </summary>
        protected override void Show(Thing data) => picture.Show(data, () =>
        {
            page.Fetched.Add(data);
            return Task.FromResult<Texture?>(new(4, 4));
        });
    }
}
