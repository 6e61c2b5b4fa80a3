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
        var label = node.Say("Body", "");
        label.Node.Rect.Fill(48, 48, 42, 42);
        label.Wraps = kind == InputKind.Multiline;
        var field = new RichTextField
        {
            Placeholder = placeholder, Kind = kind, Label = label, MinimumHeight = Pieces.ButtonHeight, CaretColour = Theme.Colour("WayColor"), PressedTint = Colour.White,
        };
        field.EditBegan += () => (edge.Colour, edge.Width) = (Theme.Colour("WayColor"), 6);
        field.EditEnded += _ => (edge.Colour, edge.Width) = (Theme.Colour("LineColor"), 3);
        return node.Add(field);
    }

    public static Dropdown Choice(this Node under)
    {
        var node = under.Sized("Choice", float.NaN, Pieces.ButtonHeight);
        node.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.ButtonRadius) });
        var caption = node.Say("Body", "");
        caption.Node.Rect.Fill(48, 120, 0, 0);
        node.Picture("chevron-down", 54, Theme.Colour("ThirdInkColor")).Node.Rect.Pin(1, 0.5f, 54, 54, -42);
        return node.Add(new Dropdown { Caption = caption, ListColour = Theme.Colour("SurfaceColor"), TextColour = Theme.Colour(ColorName.ViewForegroundColor), ChosenColour = Theme.Colour("WayColor") });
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
        way.Rect.Fill(9);
        var knob = way.Child("Knob");
        knob.Rect.Pin(0, 0.5f, 78, 78);
        knob.Add(new RoundedImage { Colour = Theme.Colour(ColorName.SlidingToggleHandleColor), Radii = new(39), TakesTouches = false });
        var toggle = node.Add(new Toggle { Mark = fill, Knob = knob.Rect, IsOn = isOn });
        toggle.Changed += changed;
        return toggle;
    }
}
