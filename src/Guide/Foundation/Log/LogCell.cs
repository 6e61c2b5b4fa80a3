/*
 * Binds one LogData at a time to a node built by the template, and lets a tap switch that line
 * between one row and its full text. SetData runs whenever the controller hands the cell a line,
 * so it sets all that differs between lines. ResizeCell stores the new height in the LogData and
 * has the list measure again.
 */
namespace Lumavo.General;

/// <summary>One line of the log; a tap unfolds it.</summary>
public sealed class LogCell : ListCell
{
    private static readonly Colour Even = new(100 / 255f, 100 / 255f, 100 / 255f, 0.25f);
    private static readonly Colour Odd = Colour.Black.WithAlpha(0.1f);

    public static readonly Template Template = Template.Of("Log line", root =>
    {
        var cell = root.Add(new LogCell { backgroundImage = root.Add(new Image()) });
        root.Add(new Button()).Click.Wire(cell.ResizeCell);
        var text = root.Child("Text");
        text.Rect.Fill(12, 12, 0, 0);
        cell.logText = text.Add(new Label { Size = 28, Colour = Colour.White, Place = TextPlace.Top, Wraps = false });
    });

    private LogData? data;
    private LogController? controller;

    public required Image backgroundImage;
    public TextGraphic? logText;

    public void SetData(LogData data, LogController controller)
    {
        this.data = data;
        this.controller = controller;
        SetBackground(Index % 2 == 0 ? Even : Odd);
        logText!.Text = data.log.TrimEnd();
        logText.Wraps = data.Height > LogController.lineHeight;
    }

    public void SetBackground(Colour colour) => backgroundImage.Colour = colour;

    public void ResizeCell()
    {
        if (data is null || controller?.enhancedScroller is not { } list) return;
        bool unfold = data.Height <= LogController.lineHeight;
        // Must come before LineCount is read, so that the wrapped rows are counted: three rows
        // give 3 × 40 = 120, and the next tap folds back to 40.
        logText!.Wraps = unfold;
        data.Height = LogController.lineHeight * (unfold ? Math.Max(1, logText.LineCount) : 1);
        list.Remeasure();
    }
}
