using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// A canvas that stands in the world. Places and sizes on it are given in its own units, counted from the middle of what
/// lies above, while letters keep the sizes of the theme: so many of its pixels make a unit.
/// </summary>
internal static class Paper
{
    public const float CardCorner = 0.12f;

    private const float SmallestLetters = 0.66f;

    public static Node Sheet(this Node under, string name, float width, float height, float pixelsPerUnit)
    {
        var node = under.Child(name);
        node.Add(new Canvas { Kind = CanvasKind.World, Density = pixelsPerUnit });
        node.Rect.SizeDelta = new(width, height);
        return node;
    }

    /// <summary>The large card that a panel opens, built hidden. The card is the first child, as whoever fades it expects.</summary>
    public static Node OpenedCard(Node under, string name, float width, float height, Action close, out Node card)
    {
        const float around = 0.16f, pixels = 600, leaveSize = 0.22f, inside = 0.06f;
        var root = under.Sheet(name, width + 2 * around, height + 2 * around, pixels);
        root.Active = false;
        card = root.Field("Card", width, height);
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(CardCorner) });
        card.Add(new Shadow { Softness = 0.1f, Offset = new(0, -0.03f) });
        var leave = root.Field("Close", leaveSize, leaveSize, width / 2 - inside, height / 2 - inside);
        leave.Round("x", "Button.Close", "SurfaceColor").Click += close;
        leave.Add(new Shadow { Softness = 0.07f, Offset = new(0, -0.02f) });
        root.Add(new CanvasGroup());
        root.Add(new CanvasAppear());
        root.Add(new ClosesByEscape(close));
        return root;
    }

    public static Node Field(this Node under, string name, float width, float height, float x = 0, float y = 0)
    {
        var node = under.Child(name);
        node.Rect.Pin(0.5f, 0.5f, width, height, x, y);
        return node;
    }

    /// <summary>As large as before, but everything on it has the sizes that it has on the screen.</summary>
    public static Node CountInPixels(this Node field)
    {
        float pixels = field.Above<Canvas>()!.Density;
        field.Rect.SizeDelta *= pixels;
        field.LocalScale = new(1 / pixels);
        return field;
    }

    /// <summary>Long texts take smaller letters before they lose their end.</summary>
    public static Label Letters(this Node field, string textClass, string colour, TextPlace place = TextPlace.Middle)
    {
        field.CountInPixels();
        var style = Theme.Text(textClass);
        var label = new Label { Colour = Theme.Colour(colour), Place = place, TakesTouches = false, Shortens = true };
        label.Apply(style.Style);
        label.AutomaticSize = (label.Size * SmallestLetters, label.Size);
        return field.Add(label);
    }

    /// <summary>A round button; its second name is what the screen reader says.</summary>
    public static Button Round(this Node field, string icon, string spoken, string fill = "QuietFillColor", string ink = "ViewForegroundColor")
    {
        float size = field.Rect.Width;
        var face = field.Add(new RoundedImage { Colour = Theme.Colour(fill), Radii = new(size / 2) });
        field.Field("Icon", size * 0.46f, size * 0.46f).Add(new IconImage { Name = icon, Colour = Theme.Colour(ink), TakesTouches = false });
        field.Called(spoken);
        return field.Add(new Button { Face = face });
    }
}
