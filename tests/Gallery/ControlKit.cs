/*
 * Puts controls together from nodes, images and the engine's own control components. A builder
 * makes a field under the given node, adds ground and moving parts, and adds the control itself
 * last, when the parts it refers to exist. The moving parts take no touches, so a finger on them
 * reaches the control's node. Colours are read from the look while building, so a control has to
 * be built again to change its look.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>Controls in the house's dress.</summary>
public static class ControlKit
{
    private const float Height = 156;

    public static Button PushButton(this Node under, Look look, string text, Colour fill, Colour ink, float width = 480)
    {
        var node = under.Field("Button." + text, width, Height);
        node.Add(new RoundedImage { Colour = fill, Radii = new(48) });
        node.Centred(text, Look.Body with { Weight = 600 }, ink);
        return node.Add(new Button());
    }

    /// <summary>
    /// The radius of 48 is half the height, which makes the ends round. The way lies 9 units inside
    /// the field and so measures 138 by 78: just the knob's height, with 138 - 78 = 60 units for it
    /// to travel.
    /// </summary>
    public static Toggle Switch(this Node under, Look look, bool isOn)
    {
        var node = under.Field("Switch", 156, 96);
        node.Add(new RoundedImage { Colour = look.IsDark ? look.Line : Colour.Hex("#D5CEC1"), Radii = new(48) });
        // The coloured layer covers the whole ground and is handed to the toggle as its mark, so
        // the ground itself never needs another colour.
        var mark = node.Child("On").With(rect => rect.Fill()).Add(new RoundedImage { Colour = look.Way, Radii = new(48), TakesTouches = false });
        var way = node.Child("Way").With(rect => rect.Fill(9));
        var knob = way.Child("Knob").With(rect => rect.Pin(0, 0.5f, 78, 78));
        knob.Add(new RoundedImage { Colour = Colour.White, Radii = new(39), TakesTouches = false });
        knob.Add(new Shadow { Softness = 18, Offset = new(0, -6), Colour = Colour.Black.WithAlpha(0.2f) });
        return node.Add(new Toggle { Mark = mark, Knob = knob.Rect, IsOn = isOn });
    }

    public static Toggle CheckBox(this Node under, Look look, bool isOn)
    {
        var node = under.Field("Check", 78, 78);
        node.Add(new RoundedImage { Colour = look.Surface, Radii = new(24) });
        node.Add(new Border { Colour = look.Third, Width = 6 });
        var mark = node.Child("On").With(rect => rect.Fill()).Add(new RoundedImage { Colour = look.Way, Radii = new(24), TakesTouches = false });
        // The tick is a child of the mark, so the two come and go together.
        mark.Node.Child("Tick").With(rect => rect.Fill(12)).Add(new IconImage { Name = "check", Stroke = 3, Colour = Colour.White, TakesTouches = false });
        return node.Add(new Toggle { Mark = mark, IsOn = isOn });
    }

    /// <summary>
    /// The text is there twice: in a pale colour on the ground, and in a contrasting one on the
    /// mark, which covers the first while it shows. Both must get the same text and style to lie on
    /// each other.
    /// </summary>
    public static Toggle Choice(this Node under, Look look, string text, ToggleGroup group, bool isOn)
    {
        var node = under.Field(text, 270, 108);
        // Lets a crowded row squeeze the choice from 270 down to 180 units.
        node.Get<LayoutElement>()!.MinimumWidth = 180;
        node.Add(new RoundedImage { Colour = look.Quiet, Radii = new(54) });
        node.Centred(text, Look.Name, look.Third);
        var mark = node.Child("On").With(rect => rect.Fill()).Add(new RoundedImage { Colour = look.Ink, Radii = new(54), TakesTouches = false });
        mark.Node.Centred(text, Look.Name, look.Surface);
        return node.Add(new Toggle { Mark = mark, Group = group, IsOn = isOn });
    }

    /// <summary>
    /// The whole field of 126 units takes touches, though the line is only 12 high. The way ends 36
    /// units before each side, so the handle, 33 to either side of its middle, stays inside the
    /// field at both ends.
    /// </summary>
    public static Slider Slider(this Node under, Look look, float value, float width = 900)
    {
        var node = under.Field("Slider", width, 126);
        node.Get<LayoutElement>()!.MinimumWidth = 300;
        node.Add(new TouchSurface());
        var way = node.Child("Way").With(rect => rect.Fill(36, 36, 0, 0));
        var line = way.Child("Line").With(rect => rect.Anchor(new(0, 0.5f), new(1, 0.5f)).SizeDelta = new(0, 12));
        line.Add(new RoundedImage { Colour = look.Line, Radii = new(6), TakesTouches = false });
        var fill = line.Child("Fill").With(rect => rect.Fill());
        fill.Add(new RoundedImage { Colour = look.Accent, Radii = new(6), TakesTouches = false });
        // Only the size is set here; the slider is given the handle and the fill to place them by
        // its value.
        var handle = way.Child("Handle").With(rect => rect.SizeDelta = new(66, 66));
        handle.Add(new RoundedImage { Colour = Colour.White, Radii = new(33), TakesTouches = false });
        handle.Add(new Shadow { Softness = 30, Offset = new(0, -9), Colour = Colour.Black.WithAlpha(0.25f) });
        return node.Add(new Slider { FillArea = fill.Rect, Handle = handle.Rect, Value = value });
    }

    public static Dropdown Dropdown(this Node under, Look look, params string[] options)
    {
        var node = under.Box("Dropdown", look, 720);
        var caption = node.Say("", Look.Body, look.Ink);
        // The 120 units at the right keep the text off the icon, which takes up 42 + 54 = 96 of
        // them.
        caption.Node.Rect.Fill(48, 120, 0, 0);
        node.Child("Icon").With(rect => rect.Pin(1, 0.5f, 54, 54, -42)).Add(new IconImage { Name = "chevron-down", Colour = look.Third, TakesTouches = false });
        var dropdown = new Dropdown { Caption = caption, ListColour = look.IsDark ? look.Quiet : look.Surface, TextColour = look.Ink, ChosenColour = look.Way };
        // The options are filled in before the dropdown joins its node, so it finds them when it
        // is created.
        dropdown.Options.AddRange(options);
        return node.Add(dropdown);
    }

    /// <summary>
    /// Gives a text field its surroundings and returns it with its own type, so a RichTextField
    /// stays one for the caller. Kind must be set beforehand, as it is read only once, for the
    /// wrapping.
    /// </summary>
    public static T Dressed<T>(this T field, Node under, Look look, float width = 720) where T : TextField
    {
        var node = under.Box("Field", look, width);
        // NaN takes back the fixed height that Box has set, so a rich text can grow with its
        // content.
        if (field is RichTextField) node.Get<LayoutElement>()!.MinimumHeight = node.Get<LayoutElement>()!.PreferredHeight = float.NaN;
        var outline = node.Add(new Border { Colour = look.Line, Width = 3 });
        node.Add(new Mask { Radii = new(48) });
        var label = node.Say("", Look.Body, look.Ink);
        label.Node.Rect.Fill(48, 48, 40, 40);
        label.Wraps = field.Kind == InputKind.Multiline;
        field.Label = label;
        field.PressedTint = Colour.White;
        field.CaretColour = look.Way;
        // While it is edited the field shows a coloured outline of double width; the end of
        // editing restores the values set above.
        field.EditBegan += () => (outline.Colour, outline.Width) = (look.Way, 6);
        field.EditEnded += _ => (outline.Colour, outline.Width) = (look.Line, 3);
        return node.Add(field);
    }

    public static void Centred(this Node node, string text, TextStyle style, Colour colour)
    {
        var label = node.Say(text, style, colour);
        label.Node.Rect.Fill(24, 24, 0, 0);
        label.Align = TextAlign.Centre;
        label.Wraps = false;
    }

    /// <summary>
    /// Field makes the minimum as large as the width; here it drops to 300, so the box can shrink
    /// in a narrow row. A width below 300 would therefore not be kept.
    /// </summary>
    private static Node Box(this Node under, string name, Look look, float width)
    {
        var node = under.Field(name, width, Height);
        node.Get<LayoutElement>()!.MinimumWidth = 300;
        node.Add(new RoundedImage { Colour = look.Quiet, Radii = new(48) });
        return node;
    }
}
