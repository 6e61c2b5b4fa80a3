using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>Puts things side by side and begins a new row where the screen ends.</summary>
public sealed class Shelf(Node card, float spacing)
{
    private readonly Node rows = card.Column("Shelf", spacing);
    private readonly float room = Browser.PageWidth - 2 * Kit.CardPadding;
    private Node? row;
    private float used;

    /// <summary>The row in which the next thing of this width has room.</summary>
    public Node Next(float width)
    {
        if (row is null || used + width > room)
        {
            row = rows.Row("Row", spacing, Alignment.UpperLeft);
            used = 0;
        }
        used += width + spacing;
        return row;
    }

    public Node Field(string name, float width, float height) => Next(width).Field(name, width, height);

    /// <summary>A field with a small name below.</summary>
    public Node Sample(Look look, string name, float width, float height)
    {
        var column = Next(width).Child(name);
        column.Add(new VerticalLayout { Spacing = 15, Alignment = Alignment.UpperCentre });
        var field = column.Field("Field", width, height);
        column.Say(name, Look.Caption, look.Third);
        return field;
    }
}
