/*
 * Fills in what Strip leaves open for cards that keep their own width: their place, where a swipe
 * lands and who is told.
 */
namespace Lumavo.Engine;

/// <summary>Cards of their own widths, of which one snaps to the middle.</summary>
public sealed class Carousel : Strip
{
    public int Selected => Current;

    public Wired<int> Changed { get; set; } = new();

    public void ScrollTo(int index, bool animated = true) => Choose(index, animated);

    private protected override float WidthOf(Node entry) => entry.Rect.Width;

    private protected override void Put(UiRect entry, float x)
    {
        entry.Anchor(entry.AnchorMin with { X = 0.5f }, entry.AnchorMax with { X = 0.5f });
        // The x given is the card's middle, measured from the parent's middle; a card 200 wide
        // with its pivot at 0 is therefore anchored at x - 100.
        entry.Anchored = entry.Anchored with { X = x + (entry.Pivot.X - 0.5f) * entry.Width };
    }

    private protected override int Land(float offset, float speed, float landing) => NearestTo(landing);

    private protected override void TellDragBegan() { }

    private protected override void TellChanged(int index) => Changed.Raise(index);
}
