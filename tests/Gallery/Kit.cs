/*
 * Gives nodes the small building steps that pages and controls share, and paints a picture for
 * them to show. The builders add a child under the given node and return it, or the text in it, so
 * calls can be nested and chained. Sizes and order are left to layout components: what has a fixed
 * size goes through Field, whose LayoutElement callers fetch to loosen its limits.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>The few pieces from which all pages are put together.</summary>
public static class Kit
{
    public const int CardPadding = 54;

    /// <summary>
    /// The node is named after at most the first 24 characters, while the text itself stays whole.
    /// The colour is set after the style, so it holds whatever the style brings along. Text takes
    /// no touches, so a label doesn't keep them from the button under it.
    /// </summary>
    public static T Say<T>(this Node under, T text, TextStyle style, Colour colour) where T : TextGraphic
    {
        var node = under.Child(text.Text.Length > 24 ? text.Text[..24] : text.Text);
        text.Apply(style);
        text.Colour = colour;
        text.TakesTouches = false;
        return node.Add(text);
    }

    public static Label Say(this Node under, string text, TextStyle style, Colour colour) => under.Say(new Label { Text = text }, style, colour);

    /// <summary>A white card whose content stands in a column.</summary>
    public static Node Card(this Node under, Look look, string title, float width = float.NaN)
    {
        var card = under.Column("Card: " + title, 30, new Padding(CardPadding));
        // NaN stands for no width given; it equals nothing, not even itself, hence IsNaN. The card
        // then has no width of its own and follows the layout around it.
        if (!float.IsNaN(width)) card.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width });
        card.Add(new RoundedImage { Colour = look.Surface, Radii = new(72) });
        // On a dark ground the shadow has to be much stronger to be seen.
        card.Add(new Shadow { Softness = 60, Offset = new(0, -12), Colour = Colour.Hex("#16232E").WithAlpha(look.IsDark ? 0.4f : 0.08f) });
        card.Say(title, Look.Name, look.Third);
        return card;
    }

    public static Shelf Shelf(this Node card, float spacing = 60) => new(card, spacing);

    public static Node Column(this Node under, string name, float spacing = 24, Padding padding = default)
    {
        var node = under.Child(name);
        node.Add(new VerticalLayout { Spacing = spacing, Padding = padding, ExpandsWidth = true });
        return node;
    }

    public static Node Row(this Node under, string name, float spacing = 24, Alignment alignment = Alignment.MiddleLeft)
    {
        var node = under.Child(name);
        node.Add(new HorizontalLayout { Spacing = spacing, Alignment = alignment });
        return node;
    }

    /// <summary>A row where there is room for it, else a column.</summary>
    public static Node Line(this Node under, string name, float spacing = 36) =>
        Screen.Width > Screen.Height ? under.Row(name, spacing) : under.Column(name, spacing);

    /// <summary>A field of fixed size for something to be shown in.</summary>
    public static Node Field(this Node under, string name, float width, float height)
    {
        var node = under.Child(name);
        // Minimum and preferred size are the same, so a layout can't squeeze the field unless the
        // caller lowers the minimum.
        node.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width, MinimumHeight = height, PreferredHeight = height });
        return node;
    }

    public static Node RoundButton(this Node under, Look look, string icon, Action click)
    {
        var node = under.Field("Button." + icon, 144, 144);
        // Half of 144 as radius makes the square a circle.
        node.Add(new RoundedImage { Colour = look.Surface, Radii = new(72) });
        node.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Colour.Hex("#16232E").WithAlpha(0.14f) });
        node.Add(new Button()).Click += click;
        node.Child("Icon").With(rect => rect.Pin(0.5f, 0.5f, 66, 66)).Add(new IconImage { Name = icon, Colour = look.Ink, TakesTouches = false });
        return node;
    }

    /// <summary>
    /// Returns the node it was given, so placing it can stand in the middle of a chain.
    /// </summary>
    public static Node With(this Node node, Action<UiRect> place)
    {
        place(node.Rect);
        return node;
    }

    /// <summary>A little landscape: sky, hills and sun.</summary>
    public static Texture Landscape(int width, int height)
    {
        var texture = new Texture(width, height) { Name = "Landscape" };
        Colour high = Colour.Hex("#8FB9D6"), low = Colour.Hex("#F4EEE2");
        // Rows count from the bottom, so the sun stands in the upper part. Its lower edge at 0.68
        // - 0.09 = 0.59 of the height stays above the farthest hills, which reach 0.42 + 0.12 =
        // 0.54 at most.
        var sun = new Vector2(width * 0.72f, height * 0.68f);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                float u = x / (float)width, v = y / (float)height;
                // Below v = 0.21 the sky has the low colour alone and above 0.93 the high one;
                // halfway up it is mixed at 0.5 * 1.4 - 0.3 = 0.4.
                var colour = Colour.Mix(low, high, Math.Clamp(v * 1.4f - 0.3f, 0, 1));
                // Painted from back to front, each step covering the ones before: sun, far hills,
                // middle hills, near hills. In another order the far hills would hide the near
                // ones. The distance is in pixels, so the sun is round in any format.
                if (Vector2.Distance(new(x, y), sun) < height * 0.09f) colour = Colour.Hex("#FFF8E6");
                if (v < 0.42f + 0.12f * MathF.Sin(u * 5 + 1)) colour = Colour.Hex("#B9C6CC");
                if (v < 0.30f + 0.08f * MathF.Sin(u * 7 + 4)) colour = Colour.Hex("#7E9C86");
                if (v < 0.16f + 0.05f * MathF.Sin(u * 9)) colour = Colour.Hex("#4F7361");
                texture.SetPixel(x, y, colour);
            }
        return texture;
    }
}
