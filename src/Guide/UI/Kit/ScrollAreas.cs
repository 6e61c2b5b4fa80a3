using System.Numerics;

namespace Lumavo.UI;

/// <summary>Lists and texts that may be longer than their place.</summary>
public static class ScrollAreas
{
    private const float FewLines = 300, FadeHeight = 120, Rounding = 0.5f;

    /// <summary>A column as tall as its content, up to a limit; beyond it scrolls.</summary>
    public static Node Scrolling(this Node under, string name, float most, float spacing = 36) => under.Scrolling(name, () => most, spacing);

    /// <summary>The same on a card: as tall as the place of the card allows, less what stands <paramref name="around"/> the content.</summary>
    public static Node ScrollingOnCard(this Node card, string name, float around, float spacing = 36) =>
        card.ScrollingOnCard(name, () => around, spacing);

    /// <summary>The same below a head that grows with its words.</summary>
    public static Node ScrollingBelow(this Node card, Node head, string name, float around, float spacing = 36)
    {
        var content = card.ScrollingOnCard(name, () => head.Rect.Height + around, spacing);
        head.Add(new SizeWatch(content.Get<AsTallAs>()!.Fit));
        return content;
    }

    /// <summary>
    /// A column in a group that may have too little room for all: it scrolls, down to a few lines, before what stands beside it has to
    /// shrink. Where it goes on, it fades into the ground.
    /// </summary>
    public static Node ScrollingFirst(this Node under, string name, Colour ground, float spacing = 36)
    {
        var content = under.Scrolling(name, float.PositiveInfinity, spacing);
        var view = content.Parent!;
        view.Get<LayoutElement>()!.GivesWay = true;
        var fade = view.Child("More");
        fade.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        (fade.Rect.Left, fade.Rect.Right, fade.Rect.Bottom, fade.Rect.Top) = (0, 0, 0, -FadeHeight);
        fade.Add(new Image { TakesTouches = false });
        fade.Add(new Gradient { From = ground.WithAlpha(0), To = ground });
        fade.Add(new MoreBelow(view.Get<ScrollView>()!, fade.Add(new CanvasGroup { BlocksInput = false })));
        return content;
    }

    private static Node ScrollingOnCard(this Node card, string name, Func<float> around, float spacing)
    {
        var place = card.Parent!;
        var content = card.Scrolling(name, () => place.Rect.Height - around(), spacing);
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
        view.Add(new SizeWatch(content.Add(new AsTallAs(room, most, scroll)).Fit));
        return content;
    }

    /// <summary>Seen as long as something lies below the edge.</summary>
    private sealed class MoreBelow(ScrollView scroll, CanvasGroup group) : Component, IUiComponent
    {
        protected override void OnLateUpdate() =>
            group.Alpha = Math.Clamp((scroll.Content!.Height - scroll.Node.Rect.Height - scroll.Offset.Y) / (FadeHeight / 4), 0, 1);
    }

    /// <summary>Asks for as much room as the content has grown to; what fits into it doesn't move.</summary>
    private sealed class AsTallAs(LayoutElement room, Func<float> most, ScrollView scroll) : Component, IUiComponent
    {
        protected override void OnRectChanged() => Fit();

        public void Fit()
        {
            float height = Node.Rect.Height;
            room.PreferredHeight = MathF.Min(height, most());
            if (room.GivesWay) room.MinimumHeight = MathF.Min(height, FewLines);
            scroll.Elastic = height > scroll.Node.Rect.Height + Rounding;
        }
    }
}
