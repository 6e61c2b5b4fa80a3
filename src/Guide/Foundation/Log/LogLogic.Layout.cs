/*
 * Builds the log window: a rounded panel low on the canvas, with a header row above the area for
 * the log views. Build makes the LogLogic and gives it the dropdown and the views' node, while the
 * Logger gets the two labels it fills with ids. Choice and Value make controls of the header,
 * which lie in the row in the order of their calls.
 */
namespace Lumavo.General;

public sealed partial class LogLogic
{
    private const float HeaderHeight = 84;
    private const float Margin = 36;
    /// <summary>
    /// The window's top edge as a part of the canvas height: 900 on a canvas 2000 high.
    /// </summary>
    private const float Share = 0.45f;
    private const float LeastWidth = 900, LeastHeight = 360;

    /// <summary>The window starts closed, and lies over the lower part of the screen until somebody moves it.</summary>
    public static Node Build(Node canvas, Logger logger)
    {
        var window = canvas.Child("Guide log");
        window.Active = false;
        window.Rect.Anchor(new(0, 0), new(1, Share));
        window.Rect.OffsetMin = new(24, 24);
        window.Rect.OffsetMax = new(-24, 0);
        window.Add(new RoundedImage { Colour = Colour.Hex("#16232E").WithAlpha(0.94f), Radii = new(42) });

        var log = new LogLogic();
        var header = window.Child("Header");
        header.Rect.Anchor(new(0, 1), new(1, 1));
        header.Rect.Pivot = new(0.5f, 1);
        // The width is relative to the stretched anchors, so 36 stays free on both sides. Hung 18
        // below the top, the header ends at 102; the views begin at 84 + 36 = 120.
        header.Rect.SizeDelta = new(-2 * Margin, HeaderHeight);
        header.Rect.Anchored = new(0, -Margin / 2);
        var row = header.Add(new HorizontalLayout { Spacing = Margin, Alignment = Alignment.MiddleLeft });
        row.ControlsHeight = row.ExpandsHeight = true;

        log.logDropdown = Choice(header);
        DeveloperTools.AddButton(header, "Add", log.AddLogView);
        logger.SceneIDText = Value(header, "Scene");
        logger.StationIDText = Value(header, "Station");

        log.logWindowContent = window.Child("Views");
        log.logWindowContent.Rect.Fill(Margin, Margin, HeaderHeight + Margin, Margin);
        log.logWindowContent.Add(new HorizontalLayout { Spacing = Margin, ExpandsWidth = true, ExpandsHeight = true });
        // Added after both fields are set, because OnStarted reads the dropdown and opens views in
        // the content node.
        window.Add(log);
        var panel = window.Add(new PanelHandler { defaultPosition = (positionEnum.LowerCenter, default), minimumWidth = LeastWidth, minimumHeight = LeastHeight });
        header.Add(new TouchSurface());
        header.Add(new WindowTitle(panel));
        WindowCorner.Build(window, panel);
        return window;
    }

    private static Dropdown Choice(Node header)
    {
        var node = header.Child("Kind of log");
        node.Add(new LayoutElement { PreferredWidth = 330 });
        node.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0.12f), Radii = new(24) });
        var caption = node.Child("Caption");
        caption.Rect.Fill(Margin, Margin, 0, 0);
        var choice = new Dropdown { Caption = caption.Add(new Label { Size = 33, Colour = Colour.White }) };
        // GetNames sorts by value and the values run from 0 to 4 without a gap, so an option's
        // index can be cast back to its LogType.
        choice.Options.AddRange(Enum.GetNames<Logger.LogType>());
        return node.Add(choice);
    }

    private static Label Value(Node header, string name)
    {
        header.Child(name).Add(new Label { Text = name, Size = 30, Colour = Colour.White.WithAlpha(0.6f), Wraps = false });
        return header.Child(name + " value").Add(new Label { Text = "–", Size = 33, Weight = 600, Colour = Colour.White, Wraps = false });
    }
}
