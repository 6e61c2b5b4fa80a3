/*
 * Sorts the cards in items into row nodes with equal columns. Whoever changes items calls Refresh,
 * which replaces the old rows with new ones from Lay; a change of width does so only when another
 * number of cards fits.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Puts cards side by side, as many in a row as have room, all equally wide.</summary>
public sealed class TimebaseDynamicGridLayout : Component, IUiComponent
{
    private const float LeastWidth = 440, Gap = 42;

    private readonly List<Node> layoutParents = [];
    private int maxItemsPerRow = 3;

    /// <summary>In the order in which they stand.</summary>
    public List<Node> items { get; } = [];

    public static TimebaseDynamicGridLayout Build(Node under) => under.Column("Cards", Gap).Add(new TimebaseDynamicGridLayout());

    protected override void OnRectChanged()
    {
        // A row of n cards has n - 1 gaps, hence the added Gap: a width of 1500 gives 1542 / 482,
        // so 3. Below two it doesn't go, however narrow the grid.
        int fitting = Math.Max(2, (int)((Node.Rect.Width + Gap) / (LeastWidth + Gap)));
        if (fitting == maxItemsPerRow) return;
        maxItemsPerRow = fitting;
        Refresh();
    }

    /// <summary>To be called after the items have changed.</summary>
    public void Refresh()
    {
        // Cards leave their rows first, or they would be destroyed with them.
        foreach (var item in items) item.SetParent(Node, keepWorldPose: false);
        foreach (var row in layoutParents) row.DestroyNow();
        layoutParents.Clear();
        foreach (var cards in items.Chunk(maxItemsPerRow)) layoutParents.Add(Lay(cards));
    }

    private Node Lay(Node[] cards)
    {
        var row = Node.Row("Row", Gap, alignment: Alignment.UpperLeft);
        foreach (var card in cards)
        {
            card.SetParent(row, keepWorldPose: false);
            Share(card);
            card.Active = true;
        }
        // Seven cards in rows of three leave one in the last, where two fillers keep it from
        // taking the whole width.
        for (int filled = cards.Length; filled < maxItemsPerRow; filled++) Share(row.Child("Filler"));
        return row;
    }

    private static void Share(Node card)
    {
        var size = card.GetOrAdd<LayoutElement>();
        (size.MinimumWidth, size.PreferredWidth, size.FlexibleWidth) = (0, 0, 1);
    }
}
