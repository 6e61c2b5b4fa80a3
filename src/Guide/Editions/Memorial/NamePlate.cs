/*
 * Puts an engraved plate together from UI parts: a face with a slanting gradient, a border, four
 * rivets and one label. Build makes them all on the given node and hands the label to the
 * component that it returns. Setting Name afterwards is what puts words on the plate.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>Brass with a person's name, where no picture tells who is meant. It looks like the plates that hosts send for their stones.</summary>
internal sealed class NamePlate(Label letters) : Component, IUiComponent
{
    private const float Rim = 0.012f, Inset = 0.09f, Largest = 0.2f, Smallest = 0.055f, Rivet = 0.035f, RivetAt = 0.065f;

    private static readonly Colour Shade = Colour.Hex("#C79A45"), Brass = Colour.Hex("#D9AC55"), Shine = Colour.Hex("#E9C876");
    private static readonly Colour Line = Colour.Hex("#B3873A"), Ink = Colour.Hex("#3A2A12");

    /// <summary>
    /// Upper case follows the invariant rules, so the device's language does not change the
    /// letters.
    /// </summary>
    public string Name { set => letters.Text = value.Trim().ToUpperInvariant(); }

    /// <summary>Fills a node of that size; its letters need units that are as large as pixels.</summary>
    public static NamePlate Build(Node node, Vector2 size)
    {
        // The shorter side is the measure for all parts: a plate of 400 by 200 gets rivets 7 wide
        // and letters between 11 and 40.
        float measure = MathF.Min(size.X, size.Y);
        node.Add(new RoundedImage { Radii = new(measure * 0.03f), TakesTouches = false });
        node.Add(new Gradient { From = Shade, Between = [Shine, Brass, Shine, Brass], To = Shade, Angle = 60 });
        node.Add(new Border { Colour = Line, Width = measure * Rim });
        float rivet = measure * Rivet, at = measure * RivetAt;
        foreach (var corner in (Vector2[])[new(0, 0), new(1, 0), new(0, 1), new(1, 1)])
        {
            var head = node.Child("Rivet");
            head.Rect.Anchor(corner, corner);
            head.Rect.SizeDelta = new(rivet);
            // A 0 in the corner becomes +1 and a 1 becomes -1, which moves each rivet inwards:
            // corner (1, 0) gives (-at, +at).
            head.Rect.Anchored = (Vector2.One - 2 * corner) * at;
            head.Add(new RoundedImage { Colour = Line, Radii = new(rivet / 2), TakesTouches = false });
        }
        var name = node.Child("Name");
        name.Rect.Fill(measure * Inset * 1.5f, measure * Inset * 1.5f, measure * Inset, measure * Inset);
        var letters = name.Add(new Label
        {
            Font = Theme.Text("Title").Style.Font, Weight = 700, Colour = Ink, Align = TextAlign.Centre, Shortens = true, TakesTouches = false,
            Size = measure * Largest, AutomaticSize = (measure * Smallest, measure * Largest),
        });
        return node.Add(new NamePlate(letters));
    }
}
