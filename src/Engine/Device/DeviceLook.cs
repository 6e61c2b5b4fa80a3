/*
 * Builds the controls of the device's surfaces as children of a given node, from one shared
 * palette and set of text styles. Button, Switch and Slider begin with Field, which tells the
 * layout their size, then add the drawn parts and last of all the component that acts, because it
 * is handed images or rects that must exist by then. Drawn parts inside a control have
 * TakesTouches off, so that a touch is left to the control's own face or surface. Nothing is
 * remembered between calls.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The few pieces of which the device's own surfaces are made.</summary>
internal static class DeviceLook
{
    public static readonly Colour Ink = Colour.Hex("#16232E"), Second = Colour.Hex("#3A4752"), Third = Colour.Hex("#5B6873");
    public static readonly Colour Ground = Colour.Hex("#F6F2EA"), Quiet = Colour.Hex("#F1ECE3"), Line = Colour.Hex("#EDE7DC"), Off = Colour.Hex("#D5CEC1");
    public static readonly Colour Accent = Colour.Hex("#C8431F"), On = Colour.Hex("#0E6F73");

    public static readonly TextStyle Display = new() { Font = "Inter Display", Size = 84, LineHeight = 102, Weight = 700, Tracking = -1.5f };
    public static readonly TextStyle Title = new() { Font = "Inter Display", Size = 60, LineHeight = 78, Weight = 700, Tracking = -1 };
    public static readonly TextStyle Body = new() { Size = 45, LineHeight = 69 };
    public static readonly TextStyle Small = new() { Size = 36, LineHeight = 48 };
    public static readonly TextStyle Strong = new() { Size = 45, LineHeight = 69, Weight = 600 };

    /// <summary>
    /// Returns the label rather than its node; a caller that must place it goes through label.Node,
    /// as Button does to stretch it over the face.
    /// </summary>
    public static Label Text(this Node parent, string text, TextStyle style, Colour colour, TextAlign align = TextAlign.Start)
    {
        var label = new Label { Text = text, Colour = colour, Align = align, TakesTouches = false };
        label.Apply(style);
        return parent.Child("Text").Add(label);
    }

    public static Node Field(this Node parent, string name, float width, float height)
    {
        // Minimum and preferred size are equal, so the layout is asked for exactly this. Button
        // and Slider pass NaN as width because they name only a height.
        var node = parent.Child(name);
        node.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width, MinimumHeight = height, PreferredHeight = height });
        return node;
    }

    public static Node Icon(this Node parent, string name, float size, Colour colour)
    {
        var node = parent.Child("Icon");
        // Pinned to the parent's middle without a LayoutElement, so the parent needs a size of its
        // own.
        node.Rect.Pin(0.5f, 0.5f, size, size);
        node.Add(new IconImage { Name = name, Colour = colour, TakesTouches = false });
        return node;
    }

    public static Button Button(this Node parent, string text, Colour face, Colour ink)
    {
        var node = parent.Field(text, float.NaN, 156);
        var image = node.Add(new RoundedImage { Colour = face, Radii = new(48) });
        var label = node.Text(text, Strong, ink, TextAlign.Centre);
        label.Node.Rect.Fill();
        return node.Add(new Button { Face = image });
    }

    public static Toggle Switch(this Node parent, bool isOn)
    {
        var node = parent.Field("Switch", 156, 96);
        node.Add(new RoundedImage { Colour = Off, Radii = new(48) });
        var on = node.Child("On");
        on.Rect.Fill();
        var way = node.Child("Way");
        // The inset of 9 leaves 96 - 18 = 78 in height, just the knob's size, and 156 - 18 = 138
        // in width, so the knob has 60 to travel.
        way.Rect.Fill(9);
        var knob = way.Child("Knob");
        knob.Rect.Pin(0, 0.5f, 78, 78);
        knob.Add(new RoundedImage { Colour = Colour.White, Radii = new(39), TakesTouches = false });
        return node.Add(new Toggle { Mark = on.Add(new RoundedImage { Colour = On, Radii = new(48), TakesTouches = false }), Knob = knob.Rect, IsOn = isOn });
    }

    public static Slider Slider(this Node parent, float value, float minimum, float maximum, bool wholeNumbers = false)
    {
        var node = parent.Field("Slider", float.NaN, 126);
        // The track is only 18 high, and neither it nor the handle takes touches; this surface
        // makes the full height of 126 respond.
        node.Add(new TouchSurface());
        var way = node.Child("Way");
        // 39 at the sides is half the handle, which therefore stays inside the field at both ends;
        // 54 above and below leaves 126 - 108 = 18 for the track.
        way.Rect.Fill(39, 39, 54, 54);
        way.Add(new RoundedImage { Colour = Line, Radii = new(9), TakesTouches = false });
        var fill = way.Child("Fill");
        fill.Rect.Fill();
        fill.Add(new RoundedImage { Colour = On, Radii = new(9), TakesTouches = false });
        var handle = way.Child("Handle");
        handle.Rect.Pin(0, 0.5f, 78, 78);
        // The handle's middle, not its edge, has to mark the value on the track.
        handle.Rect.Pivot = new(0.5f, 0.5f);
        handle.Add(new RoundedImage { Colour = Colour.White, Radii = new(39), TakesTouches = false });
        handle.Add(new Shadow { Softness = 30, Offset = new(0, -9), Colour = Ink.WithAlpha(0.35f) });
        return node.Add(new Slider { Minimum = minimum, Maximum = maximum, WholeNumbers = wholeNumbers, Value = value, FillArea = fill.Rect, Handle = handle.Rect });
    }

    /// <summary>
    /// A permission not named here gets "image-plus" instead of an exception.
    /// </summary>
    public static string IconOf(DevicePermission permission) => permission switch
    {
        DevicePermission.Location => "map-pin",
        DevicePermission.Camera => "camera",
        DevicePermission.Microphone => "mic",
        DevicePermission.AlbumRead => "images",
        _ => "image-plus",
    };
}
