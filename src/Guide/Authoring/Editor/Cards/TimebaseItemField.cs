using Lumavo.UI.Widgets;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A line of an editor for a value that may be missing: then it offers to add one, else it shows it and can clear it.</summary>
public sealed class TimebaseItemField : Component, IUiComponent
{
    private TextGraphic valueLabel = null!;
    private Node assignButton = null!, clearButton = null!;

    /// <summary>Somebody wants to choose a value.</summary>
    public Action? onSelect;

    /// <summary>Somebody wants none.</summary>
    public Action? onClear;

    public static TimebaseItemField Build(Node under, string icon, string term)
    {
        var row = under.ListRow(icon, term);
        var field = new TimebaseItemField { valueLabel = row.Value("") };
        (field.valueLabel.Shortens, field.valueLabel.Align) = (true, TextAlign.End);
        field.valueLabel.Node.Add(new LayoutElement { MinimumWidth = 0 });
        field.assignButton = Sign(row, "plus", () => field.Press(field.onSelect));
        field.clearButton = Sign(row, "x", () => field.Press(field.onClear));
        row.Add(new Button { Face = row.Get<Image>() }).Click += () => field.Press(field.onSelect);
        row.Add(field).SetValue(null);
        return field;
    }

    /// <summary>None or an empty text for a missing value.</summary>
    public void SetValue(string? text)
    {
        bool isAssigned = !string.IsNullOrWhiteSpace(text);
        valueLabel.SetTerm(text);
        valueLabel.Node.Active = clearButton.Active = isAssigned;
        assignButton.Active = !isAssigned;
    }

    private void Press(Action? action)
    {
        if (Node.Above<ScrollView>() is not { IsHeld: true }) action.Raise();
    }

    private static Node Sign(Node row, string icon, Action act)
    {
        var button = row.Sized("Button." + icon, 84, 126);
        button.Add(new TouchSurface());
        button.Picture(icon, 54, Theme.Colour("ThirdInkColor")).Node.Rect.Pin(1, 0.5f, 54, 54);
        button.Add(new Button()).Click += act;
        return button;
    }
}
