/*
 * Builds two cards of tappable entries that call on the device: one entry for each permission in
 * the enum, and a second card for settings, pickers, keyboard and speech. AddEntry draws the
 * entries alike and hooks the given action to a button, so the calls run on a tap and not while
 * the page is built.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>What the simulated device shows by itself: questions, settings, captions.</summary>
public static class DevicePage
{
    public static void Build(Node page, Look look)
    {
        var asking = page.Card(look, "May the app use this?");
        // Taken from the enum, so a new permission gets its entry without a change here.
        foreach (var permission in Enum.GetValues<DevicePermission>())
            AddEntry(asking, look, permission.ToString(), "shield-question-mark", () => Permissions.Ask(permission));

        var more = page.Card(look, "More from the device");
        AddEntry(more, look, "Settings page", "settings", Permissions.OpenSettings);
        AddEntry(more, look, "Album", "images", () => Picker.FromAlbum());
        AddEntry(more, look, "Files", "folder", () => Picker.FromFiles());
        AddEntry(more, look, "Keyboard on the screen", "keyboard", () => Engine.Device.ShowsKeyboard = !Engine.Device.ShowsKeyboard);
        AddEntry(more, look, "Speak", "volume-2", () => Speech.Speak("She came in on the evening tide, two days late, with salt, tar and eleven passengers."));
    }

    private static void AddEntry(Node card, Look look, string name, string icon, Action click)
    {
        var row = card.Field(name, float.NaN, 132);
        row.Add(new RoundedImage { Colour = look.Quiet, Radii = new(42) });
        row.Add(new Button()).Click += click;
        // The icon lies over the button and takes no touches, so it doesn't catch taps meant for
        // the button.
        row.Child("Icon").With(rect => rect.Pin(0, 0.5f, 60, 60, 42)).Add(new IconImage { Name = icon, Colour = look.Second, TakesTouches = false });
        row.Say(name, Look.Body, look.Ink).Node.Rect.Fill(138, 24, 0, 0);
    }
}
