/*
 * Builds a card that lists the keys, one row per entry of the Rows table, with the key caps at the
 * left and the meaning beside them. Build first chooses among three forms: small at the left of
 * the desk, one column over the device, or two columns where the device's screen is low. It then
 * filters the rows, lets AddRows and AddRow lay them out, and shrinks the finished card if it is
 * still too high. All words are looked up at each Build, so an open card keeps its language until
 * it is built again.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.Panel;

/// <summary>Says what every key and mouse button does. F1 opens and closes it, Escape and a click beside it close it too.</summary>
internal sealed class KeyCard(Func<bool> hasHost) : Overlay("Keys")
{
    private const float Width = 1500, LowWidth = 2200, DeskWidth = 1095, KeysWidth = 450, LettersWidth = 230, CapHeight = 84;

    /// <summary>A lower screen has all in two columns.</summary>
    private const float LeastHeight = 1900;

    /// <summary>Only where another app opens the guide.</summary>
    private const string Wire = "Keys.Wire";

    /// <summary>Each row: what to press, and the term that says what it does. Words of more than one letter are terms as well.</summary>
    private static readonly (string[] Keys, string Meaning)[] Rows =
    [
        (["Keys.Left"], "Keys.Touch"),
        (["Ctrl", "Keys.Left"], "Keys.Pinch"),
        (["Keys.Wheel"], "Keys.Size"),
        (["Ctrl", "Z"], "Keys.Undo"),
        (["Keys.Right"], "Keys.Look"),
        (["W", "A", "S", "D"], "Keys.Walk"),
        (["G"], "Keys.Go"),
        (["Q", "E"], "Keys.Height"),
        (["O"], "Keys.Orbit"),
        (["R"], "Keys.Turn"),
        (["H"], "Keys.Hang"),
        (["C"], "Keys.Cover"),
        (["F2"], "Keys.Place"),
        (["F6"], Wire),
        (["F7"], "Keys.Reader"),
    ];

    /// <summary>A phone is too narrow for it, but leaves room at its side.</summary>
    protected override bool FitsOnDesk => DeviceLayer.RoomOnDesk > DeskWidth + 2 * Margin;

    protected override void Build(Node root)
    {
        // Only a card over the device can be low: a root height of 1800 gives two columns, 1900
        // gives one. Small type goes with the low form and with the desk.
        bool isLow = !FitsOnDesk && root.Rect.Height < LeastHeight, isSmall = isLow || FitsOnDesk;
        // Goes in before the card, so that the card lies over it. On the desk there is no shade,
        // and so nothing here that closes the card by a click beside it.
        if (!FitsOnDesk) AddShade(root);
        var card = root.Child("Card");
        // The height of 600 is only a start, as the SizeFitter below sets it by the content. The
        // desk's width needs no limit, since FitsOnDesk has already asked for that much room.
        if (FitsOnDesk) card.Rect.Pin(0, 0.5f, DeskWidth, 600, Margin);
        else card.Rect.Pin(0.5f, 0.5f, Math.Min(isLow ? LowWidth : Width, root.Rect.Width - 2 * Margin), 600);
        card.Add(new RoundedImage { Colour = Colour.White, Radii = new(72) });
        card.Add(new Shadow());
        card.Add(new VerticalLayout { Padding = new(60, 60, 60, 60), Spacing = isSmall ? 21 : 30, ExpandsWidth = true });
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Text(DeviceLayer.Say("Keys.Title"), DeviceLook.Title, DeviceLook.Ink);
        // The host is asked for at each Build, so the row for the wire can come and go between two
        // openings.
        var rows = Rows.Where(row => row.Meaning != Wire || hasHost()).ToArray();
        if (!isLow) AddRows(card, rows, isSmall);
        else
        {
            var columns = card.Child("Columns");
            columns.Add(new HorizontalLayout { Spacing = 60 });
            // Rounds up, so an odd row goes to the first column: 15 rows make 8 and 7, and 14
            // without the wire make 7 and 7.
            int half = (rows.Length + 1) / 2;
            AddRows(AddColumn(columns), rows[..half], isSmall);
            AddRows(AddColumn(columns), rows[half..], isSmall);
        }
        // The next line needs the true height, so the layout can't wait for its usual turn; the
        // card might still measure 600 here.
        Layout.Now(card.Rect);
        // Only ever shrinks. A card 2000 high on a root of 1800 gets 1752 / 2000 = 0.876, while
        // one that fits keeps 1.
        card.LocalScale = new Vector3(MathF.Min(1, (root.Rect.Height - Margin) / card.Rect.Height));
    }

    private static Node AddColumn(Node under)
    {
        var column = under.Child("Column");
        column.Add(new VerticalLayout { Spacing = 18, ExpandsWidth = true });
        // Both columns start from nothing and share the width evenly, however long their words
        // are.
        column.Add(new LayoutElement { PreferredWidth = 0, FlexibleWidth = 1 });
        return column;
    }

    private void AddShade(Node root)
    {
        var shade = root.Child("Shade");
        shade.Rect.Fill();
        var surface = shade.Add(new Image { Colour = DeviceLook.Ink.WithAlpha(0.45f) });
        shade.Add(new Button { Face = surface }).Click += Close;
    }

    /// <summary>What the keys do begins at one line, close to the longest of them.</summary>
    private static void AddRows(Node column, (string[] Keys, string Meaning)[] rows, bool isSmall)
    {
        // Looks at the raw entries, before terms are turned into words. "F2" passes, "Ctrl",
        // "Keys.Left" and the four keys for walking don't. So in two columns the second gets the
        // narrow 230 and the first keeps 450.
        bool hasOnlyLetters = rows.All(static row => row.Keys.Length <= 2 && row.Keys.All(static key => key.Length <= 2));
        foreach (var (keys, meaning) in rows) AddRow(column, keys, hasOnlyLetters ? LettersWidth : KeysWidth, DeviceLayer.Say(meaning), isSmall);
    }

    private static void AddRow(Node column, string[] keys, float keysWidth, string meaning, bool isSmall)
    {
        var row = column.Child("Row");
        row.Add(new HorizontalLayout { Spacing = 36, Alignment = Alignment.MiddleLeft });
        var caps = row.Field("Keys", keysWidth, CapHeight);
        caps.Add(new HorizontalLayout { Spacing = 12, Alignment = Alignment.MiddleLeft });
        // The prefix tells a term to be looked up from a cap that is shown as it stands, such as
        // "Ctrl" or "W".
        foreach (var key in keys) AddCap(caps, key.StartsWith("Keys.", StringComparison.Ordinal) ? DeviceLayer.Say(key) : key);
        row.Text(meaning, isSmall ? DeviceLook.Small : DeviceLook.Body, DeviceLook.Second).Node.Add(new LayoutElement { FlexibleWidth = 1, PreferredWidth = 0 });
    }

    private static void AddCap(Node caps, string key)
    {
        var cap = caps.Field(key, float.NaN, CapHeight);
        cap.Add(new RoundedImage { Colour = DeviceLook.Quiet, Radii = new(21) });
        cap.Add(new HorizontalLayout { Padding = new(27, 27, 0, 0), Alignment = Alignment.MiddleCentre });
        cap.Text(key, DeviceLook.Strong, DeviceLook.Ink, TextAlign.Centre);
    }
}
