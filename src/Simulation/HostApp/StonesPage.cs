/*
 * Builds the host's page once, on a canvas of its own: a head with title and language switch, and
 * below it a scrolling column of stone rows. HostApp must have its words and stones ready before
 * it creates the page, as the constructor reads both. Later changes of language, candles or
 * readiness come in through Refresh, which passes them on to each row. The page is never taken
 * down here; StepAside and ComeBack fade it and switch its input.
 */
using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.Hosting;

/// <summary>The host's one page: the people of the town, each with a way to see their stone.</summary>
internal sealed class StonesPage
{
    private const float Margin = 60, HeadHeight = 216, WidestColumn = 1320, TabletScale = 0.92f, Seconds = 0.25f;

    /// <summary>Above the app, below the device's own questions and what belongs to the desk.</summary>
    private const int Order = -100;

    private readonly HostApp host;
    private readonly Node root;
    private readonly CanvasGroup group;
    private readonly Label title, language, waiting;
    private readonly List<StoneRow> rows = [];

    public StonesPage(HostApp host)
    {
        this.host = host;
        root = DeviceLayer.AddCanvas("Host", Order);
        var canvas = root.Get<Canvas>()!;
        canvas.IsForDesk = true;
        if (Screen.Device.Class == DeviceClass.Tablet) canvas.ScaleFactor = TabletScale;
        group = root.Add(new CanvasGroup());
        var ground = root.Child("Ground");
        ground.Rect.Fill();
        ground.Add(new Image { Colour = HostLook.Paper });

        // Turns the device's margin into canvas units, so the scale has to be set first: a margin
        // of 46 at 0.92 becomes 50.
        float top = Screen.Device.SafeMargins.Top / canvas.ScaleFactor;
        var head = ground.Child("Head");
        head.Rect.Anchor(new(0, 1), Vector2.One);
        head.Rect.Pivot = new(0.5f, 1);
        // The head grows by the safe margin, while its line of words keeps to the lower 216 units,
        // clear of a notch or status bar.
        head.Rect.SizeDelta = new(0, HeadHeight + top);
        head.Add(new Image { Colour = HostLook.Night });
        var line = Column(head);
        line.Rect.Pivot = new(0.5f, 0);
        line.Rect.Anchor(new(0.5f, 0), new(0.5f, 0));
        line.Rect.SizeDelta = line.Rect.SizeDelta with { Y = HeadHeight };
        line.Add(new HorizontalLayout { Spacing = 36, Alignment = Alignment.MiddleLeft });
        title = line.Text("", HostLook.Title, Colour.White);
        title.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        (language, _) = Press(line, "Language", Colour.White, host.SpeakNext);

        var window = ground.Child("Window");
        // Starts the list where the head ends, by the same sum as the head's height. It has to be
        // filled before Column reads its width.
        window.Rect.Fill(0, 0, HeadHeight + top, 0);
        window.Add(new TouchSurface());
        window.Add(new Mask());
        var column = Column(window);
        column.Rect.Anchor(new(0.5f, 1), new(0.5f, 1));
        // Hung from its upper edge, the column grows downwards as the fitter below sets its height
        // from the rows.
        column.Rect.Pivot = new(0.5f, 1);
        window.Add(new ScrollView { Content = column.Rect, Viewport = window.Rect });
        column.Add(new VerticalLayout { Padding = new(0, 0, 36, 36), ExpandsWidth = true });
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        waiting = column.Text("", HostLook.Small, HostLook.Second);
        foreach (var stone in host.Stones) rows.Add(new(host, column, stone));
        // The labels were made empty; this first call gives them their words, and shows the
        // waiting line while the guide isn't ready.
        Refresh();
    }

    /// <summary>Says all anew: another language, another count, or the guide is ready.</summary>
    public void Refresh()
    {
        title.Text = host.Words.Say("Title");
        language.Text = host.Words.LanguageName;
        waiting.Text = host.Words.Say("Waiting");
        waiting.Node.Active = !host.IsReady;
        foreach (var row in rows) row.Refresh();
    }

    public void StepAside() => Turn(isInFront: false);

    public void ComeBack() => Turn(isInFront: true);

    /// <summary>Words that can be pressed, with room round them for a finger.</summary>
    internal static (Label Words, Button Button) Press(Node parent, string name, Colour colour, Action act)
    {
        var node = parent.Field(name, float.NaN, 108);
        node.Add(new HorizontalLayout { Alignment = Alignment.MiddleLeft });
        var surface = node.Add(new TouchSurface());
        var button = node.Add(new Button { Face = surface });
        button.Click += act;
        // The label starts empty and goes back to the caller, who sets its text on each Refresh
        // and so can change the language without building the button again.
        return (node.Text("", HostLook.Link, colour), button);
    }

    private static Node Column(Node parent)
    {
        var column = parent.Child("Column");
        // Leaves 60 on either side up to the widest column: a parent of 1080 gives 960, one of
        // 1500 gives 1320 instead of 1380. The parent must have its size by now, as the width
        // isn't worked out again.
        column.Rect.SetSize(new(Math.Min(parent.Rect.Width - 2 * Margin, WidestColumn), 100));
        return column;
    }

    private void Turn(bool isInFront)
    {
        // Input changes at once and doesn't wait for the fade, so a page on its way out no longer
        // takes presses during that quarter of a second.
        group.Interactable = group.BlocksInput = isInFront;
        group.FadeTo(isInFront ? 1 : 0, Seconds);
    }
}
