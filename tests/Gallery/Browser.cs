/*
 * Builds the gallery's whole screen from the current page, look and screen size, and builds it
 * anew when one of them changes. Opening a page, switching the look and a new size noticed in
 * OnUpdate all lead to Show, which destroys the old nodes and has the content and either a menu or
 * a bar made again. Nothing is changed in place, so only the fields of this component carry over
 * from one build to the next.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>The frame round the pages: their names, the switch between day and night, and the page itself.</summary>
public sealed class Browser(Node root) : Component
{
    /// <summary>
    /// Lengths are canvas units, not pixels. A tablet 2010 pixels wide has 2010 / 0.67 = 3000
    /// units; lying on its side it leaves a page 3000 - 720 - 2 * 60 = 2160.
    /// </summary>
    private const float TabletScale = 0.67f, Margin = 60, MenuWidth = 720, BarHeight = 420;

    private Look look = Look.Light;
    private Page page = Page.All[0];
    private Node? shown;
    private Vector2 shownOn;

    /// <summary>Units between the margins of a page.</summary>
    public static float PageWidth => Screen.Width / Scale - (IsWide ? MenuWidth : 0) - 2 * Margin;

    /// <summary>
    /// A square screen counts as upright and gets the bar.
    /// </summary>
    private static bool IsWide => Screen.Width > Screen.Height;

    private static float Scale => Screen.Device.Class == DeviceClass.Tablet ? TabletScale : 1;

    /// <summary>Opens a page by its title, as a tap on its name does.</summary>
    public void Open(Page next)
    {
        page = next;
        Show();
    }

    protected override void OnCreated()
    {
        root.Add(new Canvas { ScaleFactor = Scale });
        Show();
    }

    /// <summary>A device that was turned needs another arrangement.</summary>
    protected override void OnUpdate()
    {
        if (shownOn != Screen.Size) Show();
    }

    private void Show()
    {
        // Noted at each build, whatever caused it; otherwise OnUpdate would build again in every
        // frame.
        shownOn = Screen.Size;
        shown?.Destroy();
        shown = root.Child(page.Title);
        shown.Rect.Fill();
        shown.Add(new Image { Colour = look.Ground });
        // Keeps the page clear of the menu at the left or of the bar at the top, which are added
        // afterwards.
        var content = shown.Child("Page").With(rect => rect.Fill(IsWide ? MenuWidth : 0, 0, IsWide ? 0 : BarHeight, 0));
        Fill(content);
        if (IsWide) AddMenu(shown);
        else AddBar(shown);
    }

    private void Fill(Node place)
    {
        place.Add(new TouchSurface());
        place.Add(new Mask());
        var column = place.Column("Content", 48, new Padding((int)Margin, (int)Margin, 72, 96));
        // The column hangs from the top edge, so it grows downwards when the SizeFitter takes its
        // height from the content. The 100 is only a height to begin with.
        column.Rect.Anchor(new(0, 1), new(1, 1));
        column.Rect.Pivot = new(0.5f, 1);
        column.Rect.SizeDelta = new(0, 100);
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        place.Add(new ScrollView { Content = column.Rect, Viewport = place.Rect });
        page.Build(column, look);
    }

    private void AddMenu(Node under)
    {
        var menu = under.Column("Menu", 0, new Padding(48, 48, 72, 48));
        menu.Rect.Anchor(new(0, 0), new(0, 1));
        menu.Rect.Pivot = new(0, 0.5f);
        menu.Rect.SizeDelta = new(MenuWidth, 0);
        menu.Add(new Image { Colour = look.Surface });
        menu.Say("Gallery", Look.Title, look.Ink);
        menu.Field("Gap", 24, 24);
        foreach (var other in Page.All) AddEntry(menu, other);
        menu.Field("Gap", 24, 24);
        // Names the look one would change to, not the present one, and is never marked as chosen.
        AddEntry(menu, look.IsDark ? "Day" : "Night", look.IsDark ? "sun" : "moon", isChosen: false, SwitchLook);
    }

    private void AddEntry(Node menu, Page other) => AddEntry(menu, other.Title, other.Icon, other == page, () => Open(other));

    private void AddEntry(Node menu, string title, string icon, bool isChosen, Action click)
    {
        var entry = menu.Field(title, 600, 126);
        entry.Add(new RoundedImage { Colour = isChosen ? look.Quiet : look.Surface, Radii = new(42) });
        entry.Add(new Button()).Click += click;
        entry.Child("Icon").With(rect => rect.Pin(0, 0.5f, 60, 60, 42))
            .Add(new IconImage { Name = icon, Colour = isChosen ? look.Accent : look.Second, TakesTouches = false });
        var label = entry.Say(title, Look.Body with { Weight = isChosen ? 600 : 500 }, isChosen ? look.Ink : look.Second);
        // The icon reaches from 42 to 102, so the text starts 36 units after it.
        label.Node.Rect.Fill(138, 24, 0, 0);
    }

    private void AddBar(Node under)
    {
        var bar = under.Row("Bar", 36);
        bar.Rect.Anchor(new(0, 1), new(1, 1));
        bar.Rect.Pivot = new(0.5f, 1);
        // The anchors span the full width, so the negative size leaves one margin free on each
        // side.
        bar.Rect.SizeDelta = new(-2 * Margin, BarHeight);
        bar.RoundButton(look, "chevron-left", () => Open(Neighbour(-1)));
        var title = bar.Say(page.Title, Look.Title, look.Ink);
        title.Align = TextAlign.Centre;
        // The title takes all the width left over, which pushes the buttons to the ends.
        title.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        bar.RoundButton(look, "chevron-right", () => Open(Neighbour(1)));
        bar.RoundButton(look, look.IsDark ? "sun" : "moon", SwitchLook);
    }

    /// <summary>
    /// Goes round at both ends. With five pages, -1 from the first gives (-1 + 5) % 5 = 4, the
    /// last, and +1 from the last gives (5 + 5) % 5 = 0. Without adding the count, the remainder
    /// would be negative at the first page.
    /// </summary>
    private Page Neighbour(int step)
    {
        int index = Page.All.ToList().IndexOf(page) + step;
        return Page.All[(index + Page.All.Count) % Page.All.Count];
    }

    private void SwitchLook()
    {
        look = look.IsDark ? Look.Light : Look.Dark;
        Show();
    }
}
