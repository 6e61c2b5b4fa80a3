/*
 * Builds the view's nodes, a header with label and close button above the list, and fills the two
 * fields that Initialize then uses; type and logLogic are not set here.
 */
namespace Lumavo.General;

public sealed partial class LogController
{
    private const float HeaderHeight = 72;

    public static readonly Template Template = Template.Of("Log view", root =>
    {
        var view = root.Add(new LogController());
        root.Add(new LayoutElement { FlexibleWidth = 1, FlexibleHeight = 1 });

        var header = root.Child("Header");
        header.Rect.Anchor(new(0, 1), new(1, 1));
        // With the pivot at its top, the header hangs down from the upper edge.
        header.Rect.Pivot = new(0.5f, 1);
        header.Rect.SizeDelta = new(0, HeaderHeight);
        view.logLabel = header.Add(new Label { Size = 33, Weight = 600, Colour = Colour.White });

        var close = header.Child("Close log");
        close.Rect.Pin(1, 0.5f, 120, HeaderHeight);
        close.Add(new Label { Text = "Close", Size = 30, Colour = Colour.White.WithAlpha(0.7f), Align = TextAlign.End });
        close.Add(new Button()).Click.Wire(view.Remove);

        var lines = root.Child("Lines");
        // Leaves the header's 72 free, so the lines don't run under it.
        lines.Rect.Fill(0, 0, HeaderHeight, 0);
        view.enhancedScroller = lines.Add(new RecyclingList());
    });
}
