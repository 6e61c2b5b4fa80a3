/*
 * Builds the developer canvas above the rest of the interface and lets keys open and close its
 * three windows: log, AR aids and frame rate. Build does nothing outside development; otherwise it
 * creates the windows, records two of them in Global and hands all three to a component on the
 * canvas. That component sits on the canvas and not in a window, so it still hears the keys while
 * the windows are closed. AddButton gives these windows and their pages buttons of one look.
 */
namespace Lumavo.Helpers;

/// <summary>The developer's windows, opened and closed by key. They exist only when the program runs for a developer.</summary>
public sealed class DeveloperTools(Node log, Node aids, Node frames) : Component
{
    public const Key LogKey = Key.F3;
    public const Key AidsKey = Key.F4;
    public const Key FramesKey = Key.F5;

    private const int AboveEverything = 1000;

    public static void Build(Node root, Global global)
    {
        if (!App.IsDevelopment) return;
        var canvas = root.Child("Developer Canvas");
        canvas.Add(new Canvas { SortOrder = AboveEverything });
        global.guideLog = LogLogic.Build(canvas, global.adminLogger);
        global.performanceGraph = BuildFrames(canvas);
        canvas.Add(new DeveloperTools(global.guideLog, EditorArDebuggingManager.Build(canvas), global.performanceGraph));
    }

    private static Node BuildFrames(Node canvas)
    {
        var node = canvas.Child("Frames");
        node.Active = false;
        node.Rect.Pin(0.5f, 1, 210, 84, 0, -24);
        node.Add(new RoundedImage { Colour = Colour.Black.WithAlpha(0.7f), Radii = new(24), TakesTouches = false });
        node.Add(new Label { Size = 42, Weight = 600, Colour = Colour.White, Align = TextAlign.Centre, Wraps = false, TakesTouches = false });
        node.Add(new UI.FPS_());
        return node;
    }

    /// <summary>A small dark button for rows and columns of developer's windows.</summary>
    public static Button AddButton(Node parent, string text, Action onClick)
    {
        var node = parent.Child(text);
        // The width is estimated from the number of characters, not measured: "List" gets 60 + 4 *
        // 20 = 140, "Load station" gets 300.
        node.Add(new LayoutElement { PreferredWidth = 60 + text.Length * 20, PreferredHeight = 84 });
        node.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0.12f), Radii = new(24) });
        var label = node.Child("Label");
        label.Rect.Fill();
        label.Add(new Label { Text = text, Size = 33, Weight = 600, Colour = Colour.White, Align = TextAlign.Centre, Wraps = false });
        var button = node.Add(new Button());
        button.Click.Wire(onClick);
        return button;
    }

    protected override void OnUpdate()
    {
        // The log opens and closes through its own panel handler, which is told the opposite of
        // the present state; the other two windows are simply switched.
        if (Keys.IsPressed(LogKey)) log.Get<UI.Panels.PanelHandler>()!.FoldOut(!log.Active);
        if (Keys.IsPressed(AidsKey)) aids.Active = !aids.Active;
        if (Keys.IsPressed(FramesKey)) frames.Active = !frames.Active;
    }
}
