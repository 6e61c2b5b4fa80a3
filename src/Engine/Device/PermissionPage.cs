/*
 * Builds a full-screen page and passes each change the visitor makes straight on to Permissions.
 * Open makes the canvas, fades it in and gives Build to FitsScreen, which calls it for the
 * content; Build lays out a scrolling column and has AddRow add one row per permission. The back
 * button and Escape both end in the local Close. The field open keeps a second page from being put
 * on top of the first.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The device's settings page for the app: a switch for each permission.</summary>
internal static class PermissionPage
{
    private const float Seconds = 0.25f, WidestColumn = 1200;
    private const int Margin = 60;

    private static Node? open;

    static PermissionPage() => Host.OnReset(() => open = null);

    public static void Open()
    {
        if (open.Exists()) return;
        var root = open = DeviceLayer.AddCanvas("Settings");
        var group = root.Add(new CanvasGroup { Alpha = 0 });
        var ground = root.Child("Ground");
        ground.Rect.Fill();
        ground.Add(new Image { Colour = DeviceLook.Ground });
        ground.Add(new FitsScreen(() => Build(ground, Close)));
        root.Add(new ClosesByEscape(Close));
        group.FadeTo(1, Seconds);

        void Close()
        {
            group.Interactable = false;
            group.FadeTo(0, Seconds).WhenDone(root.Destroy);
            // Cleared before the fade ends, so a call to Open in that quarter of a second builds a
            // new page instead of returning early.
            open = null;
        }
    }

    private static Node Build(Node ground, Action close)
    {
        var window = ground.Child("Window");
        window.Rect.Fill();
        window.Add(new TouchSurface());
        var column = window.Child("Column");
        // A ground 1080 wide gives a column of 960; from 1320 on it stays at 1200.
        var width = Math.Min(ground.Rect.Width - 2 * Margin, WidestColumn);
        column.Rect.Pin(0.5f, 1, width, 100);
        // SafeArea counts from the bottom: on the upright phone it ends at 48 + 2196 = 2244, and
        // 2340 - 2244 leaves 96 to keep clear.
        var top = Screen.Height - (int)Screen.SafeArea.Top;
        column.Add(new VerticalLayout { Padding = new(0, 0, Margin + top, Margin), Spacing = 24, ExpandsWidth = true });
        column.Add(new SizeFitter { Vertical = Fit.Preferred });

        var back = column.Field("Back", float.NaN, 144);
        back.Add(new TouchSurface());
        back.Add(new Button()).Click += close;
        back.Add(new HorizontalLayout { Spacing = 24, Alignment = Alignment.MiddleLeft });
        back.Field("Arrow", 60, 60).Add(new IconImage { Name = "chevron-left", Colour = DeviceLook.Ink, FollowsLanguage = true, TakesTouches = false });
        back.Text(DeviceLayer.Say("Settings.Back"), DeviceLook.Strong, DeviceLook.Ink);

        column.Text(DeviceLayer.Say("Settings.Title"), DeviceLook.Display, DeviceLook.Ink);
        column.Text(DeviceLayer.Say("Settings.Text"), DeviceLook.Body, DeviceLook.Third);
        column.Field("Gap", float.NaN, 12);

        var card = column.Child("Card");
        card.Add(new RoundedImage { Colour = Colour.White, Radii = new(72) });
        card.Add(new VerticalLayout { Padding = new(60, 60, 24, 24), ExpandsWidth = true });
        foreach (var permission in Enum.GetValues<DevicePermission>()) AddRow(card, permission);
        window.Add(new ScrollView { Content = column.Rect, Viewport = window.Rect });
        window.Add(new DeviceLetters());
        return window;
    }

    private static void AddRow(Node card, DevicePermission permission)
    {
        var row = card.Child(permission.ToString());
        // Large letters may need more than one line.
        row.Add(new LayoutElement { MinimumHeight = 180 });
        row.Add(new HorizontalLayout { Padding = new(0, 24), Spacing = 42, Alignment = Alignment.MiddleLeft });
        row.Field("Icon", 66, 66).Add(new IconImage { Name = DeviceLook.IconOf(permission), Colour = DeviceLook.Second, TakesTouches = false });
        var name = row.Text(DeviceLayer.Say(permission.ToString()), DeviceLook.Body, DeviceLook.Ink);
        name.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        // NotAsked, Denied and DeniedForGood all show as off.
        var toggle = row.Switch(Permissions.StateOf(permission) == PermissionState.Granted);
        // Off is stored as Denied, even where DeniedForGood stood before the switch was turned on,
        // so the app may ask again and the next refusal in the prompt is for good.
        toggle.Changed += isOn => Permissions.Set(permission, isOn ? PermissionState.Granted : PermissionState.Denied);
        row.Add(new TouchSurface());
        row.Add(new Button()).Click += () => toggle.IsOn = !toggle.IsOn;
    }
}
