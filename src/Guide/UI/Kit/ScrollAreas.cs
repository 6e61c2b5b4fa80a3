using System.Numerics;

namespace Lumavo.UI;

/// <summary>Lists and texts that may be longer than their place.</summary>
public static class ScrollAreas
{
    /// <summary>A column as tall as its content, up to a limit; beyond it scrolls.</summary>
    public static Node Scrolling(this Node under, string name, float most, float spacing = 36)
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
        content.Add(new AsTallAs(room, most));
        view.Add(new ScrollView { Content = content.Rect, Viewport = view.Rect });
        return content;
    }

    /// <summary>Asks for as much room as the content has grown to.</summary>
    private sealed class AsTallAs(LayoutElement room, float most) : Component, IUiComponent
    {
        protected override void OnRectChanged() => room.PreferredHeight = MathF.Min(Node.Rect.Height, most);
    }
}
