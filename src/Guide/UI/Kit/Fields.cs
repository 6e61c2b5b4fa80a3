/*
 * Builds the input controls of the interface: text fields, dropdowns, switches and sliders. Each
 * method hangs a node below the one it is given, dresses it in theme colours, and returns the
 * control, so that callers can go on adjusting it. The richer variants start from the plain ones
 * and change their parts afterwards: NamedField from Field, Growing from Choice, ValueBar from
 * FineBar, and the sliders from one private SlideBar. They therefore rely on the nodes and
 * components which those create.
 */
namespace Lumavo.UI;

/// <summary>Fields and choices in the edition's dress.</summary>
public static class Fields
{
    public static RichTextField Field(this Node under, string placeholder = "", InputKind kind = InputKind.Multiline)
    {
        var node = under.Child("Field");
        node.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius) });
        var edge = node.Add(new Border { Colour = Theme.Colour("LineColor") });
        node.Add(new Mask { Radii = new(Pieces.ButtonRadius) });
        var label = node.Write("Body");
        label.Node.Rect.Fill(48, 48, 42, 42);
        // Text of several lines wraps and starts at the top; other kinds stay on one line.
        label.Wraps = kind == InputKind.Multiline;
        if (label.Wraps) label.Place = TextPlace.Top;
        var field = new RichTextField
        {
            Placeholder = placeholder, Kind = kind, Label = label, MinimumHeight = Pieces.ButtonHeight,
            CaretColour = Theme.Colour("WayColor"), PressedTint = Colour.White,
        };
        edge.FramesWritingIn(field);
        return node.Add(field);
    }

    /// <summary>Stands out while somebody writes, and is then again what it was.</summary>
    public static void FramesWritingIn(this Border edge, TextField field)
    {
        // Colour and width are read once, here. Style the border before this call, for a later
        // change is overwritten when editing ends.
        var (colour, width) = (edge.Colour, edge.Width);
        field.EditBegan += () => (edge.Colour, edge.Width) = (Theme.Colour("WayColor"), 6);
        field.EditEnded += _ => (edge.Colour, edge.Width) = (colour, width);
    }

    /// <summary>A light one on a page's ground, with its name above it.</summary>
    public static RichTextField NamedField(this Node column, string term, InputKind kind)
    {
        var part = column.Column("Part", 18);
        var name = part.Say("Label", term);
        var field = part.Field(kind: kind);
        name.Names(field);
        field.Node.Name = term + ".Field";
        // Replaces the quiet fill that Field gave it, so that the field stands out from the page's
        // ground.
        field.Node.Get<RoundedImage>()!.Colour = Theme.Colour("SurfaceColor");
        part.Add(new TouchSurface());
        // Sits on the whole part, so a touch in the gap between name and field counts as well.
        part.Add(new LeadsInto(field));
        return field;
    }

    /// <summary>A touch on a field's name begins to edit it.</summary>
    private sealed class LeadsInto(TextField field) : Component, IPointerClick
    {
        public void OnPointerClick(PointerEvent pointer) => field.BeginEdit();
    }

    public static Dropdown Choice(this Node under)
    {
        var node = under.Sized("Choice", float.NaN, Pieces.ButtonHeight);
        node.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius) });
        var caption = node.Say("Body", "");
        // The 120 kept free at the end hold the arrow: 42 to the edge and 54 for the arrow itself
        // leave 24 between it and the words.
        caption.Node.Rect.InReadingOrder().Fill(48, 120, 0, 0);
        node.Picture("chevron-down", 54, Theme.Colour("ThirdInkColor")).Node.Rect.InReadingOrder().Pin(1, 0.5f, 54, 54, -42);
        return node.Add(new Dropdown
        {
            Caption = caption, ListColour = Theme.Colour("SurfaceColor"),
            TextColour = Theme.Colour(ColorName.ViewForegroundColor), ChosenColour = Theme.Colour("WayColor"),
        });
    }

    /// <summary>For choices that may take several lines, such as addresses.</summary>
    public static Dropdown Growing(this Dropdown choice)
    {
        var node = choice.Node;
        // Without this the layout added below would line the arrow up beside the caption; ignored,
        // it keeps its pinned place. The choice must come from Choice, whose icon and layout
        // element are taken for granted here.
        node.FindNode("Icon")!.Get<LayoutElement>()!.Ignored = true;
        // Lifts the fixed button height, so that the caption decides: 150 of text with 30 above
        // and below make 210.
        node.Get<LayoutElement>()!.PreferredHeight = float.NaN;
        node.Add(new HorizontalLayout { Padding = new(48, 120, 30, 30), Alignment = Alignment.MiddleLeft });
        return choice;
    }

    /// <summary>On or off; tells of the visitor's changes.</summary>
    public static Toggle Switch(this Node under, bool isOn, Action<bool> changed)
    {
        var node = under.Sized("Switch", 156, 96);
        node.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleDisabledBackgroundColor), Radii = new(48) });
        var mark = node.Child("On");
        mark.Rect.Fill();
        var fill = mark.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleEnabledBackgroundColor), Radii = new(48), TakesTouches = false });
        var way = node.Child("Way");
        // An inset of 9 leaves 96 - 18 = 78 in height, just the knob's size, and 156 - 18 - 78 =
        // 60 for it to travel.
        way.Rect.Fill(9);
        var knob = way.Child("Knob");
        knob.Rect.Pin(0, 0.5f, 78, 78);
        knob.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleHandleColor), Radii = new(39), TakesTouches = false });
        var toggle = node.Add(new Toggle { Mark = fill, Knob = knob.Rect, IsOn = isOn });
        // Subscribed after IsOn has been set, so the starting value is not reported as a change.
        toggle.Changed += changed;
        return toggle;
    }

    /// <summary>A switch that tells on from off.</summary>
    public static ToggleSlider ToggleSlider(this Node under)
    {
        var toggle = under.Switch(isOn: false, static _ => { });
        return toggle.Node.Add(new ToggleSlider(toggle));
    }

    /// <summary>A value from 0 to 1, set by sliding a knob along a line.</summary>
    public static Slider SlideBar(this Node under) => under.SlideBar(knob: 84, line: 15);

    /// <summary>A finer one for a value beside others, in whole numbers. Its line is filled from what is usual.</summary>
    public static Slider ValueBar(this Node under, float most, float usual = 0)
    {
        var slider = under.FineBar();
        (slider.Maximum, slider.WholeNumbers, slider.Origin) = (most, true, usual);
        slider.Face!.Node.Add(new Border { Colour = Theme.Colour("WayColor"), Width = 6 });
        return slider;
    }

    /// <summary>Its line is as long as what stands above it; the knob reaches over its ends.</summary>
    public static Slider FineBar(this Node under)
    {
        var slider = under.SlideBar(knob: 66, line: 12);
        // Undoes the inset of half a knob that SlideBar gave the way. The knob's centre now
        // reaches the very ends, where 33 of its 66 stick out.
        slider.Handle!.Node.Parent!.Rect.Fill();
        // The part that sticks out lies beyond the slider's own touch surface, so the knob has to
        // take touches itself.
        slider.Face!.TakesTouches = true;
        return slider;
    }

    /// <summary>
    /// The touch area is half as high again as the knob. A knob of 84 and a line of 15 give a
    /// height of 126, with 55.5 above and below the line.
    /// </summary>
    private static Slider SlideBar(this Node under, float knob, float line)
    {
        float height = 1.5f * knob;
        var node = under.Sized("Slider", float.NaN, height);
        node.Add(new TouchSurface());
        var way = node.Child("Way");
        // Half a knob is kept free at either end, so that the knob stays within the slider at its
        // lowest and highest value.
        way.Rect.Fill(knob / 2, knob / 2, 0, 0);
        way.Add(new TurnsWithReading());
        var track = way.Child("Track");
        track.Rect.Fill(0, 0, (height - line) / 2, (height - line) / 2);
        track.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(line / 2), TakesTouches = false });
        var fill = track.Child("Fill");
        fill.Rect.Fill();
        fill.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(line / 2), TakesTouches = false });
        var handle = way.Child("Handle");
        handle.Rect.Pin(0.5f, 0.5f, knob, knob);
        var face = handle.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(knob / 2), TakesTouches = false });
        handle.Add(new Shadow { Softness = 30, Offset = new(0, -9) });
        return node.Add(new Slider { Face = face, FillArea = fill.Rect, Handle = handle.Rect });
    }
}
