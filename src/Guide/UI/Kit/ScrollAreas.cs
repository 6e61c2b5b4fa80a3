using System.Numerics;

namespace Lumavo.UI;

/// <summary>Lists and texts that may be longer than their place.</summary>
public static class ScrollAreas
{
    /// <summary>A column as tall as its content, up to a limit; beyond it scrolls.</summary>
    public static Node Scrolling(this Node under, string name, float most, float spacing = 36) => under.Scrolling(name, () => most, spacing);

    /// <summary>The same on a card: as tall as the place of the card allows, less what stands <paramref name="around"/> the content.</summary>
    public static Node ScrollingOnCard(this Node card, string name, float around, float spacing = 36)
    {
        var place = card.Parent!;
        var content = card.Scrolling(name, () => place.Rect.Height - around, spacing);
        place.Add(new SizeWatch(content.Get<AsTallAs>()!.Fit));
        return content;
    }

    private static Node Scrolling(this Node under, string name, Func<float> most, float spacing)
    {
        var view = under.Child(name);
        view.Add(new TouchSurface());
        view.Add(new Mask());
        var room = view.Add(new LayoutElement { PreferredHeight = 0 });
        var content = view.Column("Content", spacing);
        content.Rect.Anchor(Vector2.UnitY, Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Rect.OffsetMin = content.Rect.OffsetMax = Vector2.Zero;
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        var scroll = view.Add(new ScrollView { Content = content.Rect, Viewport = view.Rect });
        content.Add(new AsTallAs(room, most, scroll));
        return content;
    }

    /// <summary>Asks for as much room as the content has grown to; what fits into it doesn't move.</summary>
    private sealed class AsTallAs(LayoutElement room, Func<float> most, ScrollView scroll) : Component, IUiComponent
    {
        protected override void OnRectChanged() => Fit();

        public void Fit()
        {
            float height = Node.Rect.Height, limit = most();
            room.PreferredHeight = MathF.Min(height, limit);
            scroll.Elastic = height > limit;
        }
    }
}
