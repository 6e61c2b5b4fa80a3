using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Pages side by side, each as large as the area, turned by a swipe.</summary>
public sealed class Pager : Strip
{
    // Slower releases go to the page that is nearer.
    private const float SwipeSpeed = 300;

    public int Index => Current;

    public IReadOnlyList<Node> Pages => Entries;

    public Wired DragBegan { get; set; } = new();
    public Wired<int> PageChanged { get; set; } = new();

    public void GoTo(int index, bool animated = true) => Choose(index, animated);

    private protected override float WidthOf(Node entry) => entry.Parent?.Rect.Width ?? 0;

    private protected override void Put(UiRect entry, float x)
    {
        if (entry.AnchorMin != Vector2.Zero || entry.AnchorMax != Vector2.One || entry.SizeDelta != Vector2.Zero) entry.Fill();
        entry.Anchored = new(x, 0);
    }

    /// <summary>However hard the swipe, one page at a time.</summary>
    private protected override int Land(float offset, float speed, float landing)
    {
        int nearest = NearestTo(offset);
        if (MathF.Abs(speed) < SwipeSpeed) return nearest;
        int next = speed > 0 ? (int)MathF.Floor(Progress) + 1 : (int)MathF.Ceiling(Progress) - 1;
        return Math.Clamp(next, Index - 1, Index + 1);
    }

    private protected override void TellDragBegan() => DragBegan.Raise();

    private protected override void TellChanged(int index) => PageChanged.Raise(index);
}
