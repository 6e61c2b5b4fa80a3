using System.Globalization;

namespace Lumavo.UI;

/// <summary>A day as day, month and year. What is no day is pointed out and never given on.</summary>
public sealed class DatePicker(TextField dayInput, Dropdown monthDropdown, TextField yearInput, Border outline) : Component, IUiComponent
{
    private const float HintSeconds = 1.5f;

    public int month => monthDropdown.Value + 1;

    /// <summary>0 for what is no number.</summary>
    public int day => Number(dayInput);

    public int year => Number(yearInput);

    public static DatePicker Build(Node under)
    {
        var row = under.Row("Date", 18, new Padding(12));
        row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius + 12), TakesTouches = false });
        var outline = row.Add(new Border { Colour = Theme.Colour("SurfaceColor"), Width = 6 });
        var day = Cell(row.Field("1", InputKind.Number), 1);
        var month = row.Choice();
        month.Node.Get<LayoutElement>()!.FlexibleWidth = 3;
        var year = Cell(row.Field("1742", InputKind.Number), 1.6f);
        return row.Add(new DatePicker(day, month, year, outline));
    }

    public void Show(DateOnly date)
    {
        (dayInput.Text, yearInput.Text) = (Number(date.Day), Number(date.Year));
        monthDropdown.SetQuietly(date.Month - 1);
    }

    public bool TryGet(out DateOnly date)
    {
        bool isDay = year is >= 1 and <= 9999 && month is >= 1 and <= 12 && day >= 1 && day <= DateTime.DaysInMonth(year, month);
        date = isDay ? new DateOnly(year, month, day) : default;
        return isDay;
    }

    public void PointOutMistake()
    {
        outline.Colour = Theme.Colour(ColorName.NotificationWarningColor);
        Timers.After(HintSeconds, () => outline.Colour = Theme.Colour("SurfaceColor"));
    }

    protected override void OnEnabled()
    {
        Localisation.Localised += NameMonths;
        NameMonths();
    }

    protected override void OnDisabled() => Localisation.Localised -= NameMonths;

    private void NameMonths()
    {
        int chosen = monthDropdown.Value;
        monthDropdown.Options.Clear();
        monthDropdown.Options.AddRange(Localisation.Culture.DateTimeFormat.MonthNames.Take(12));
        monthDropdown.SetQuietly(chosen);
    }

    private static TextField Cell(TextField field, float share)
    {
        field.Node.Add(new LayoutElement { MinimumHeight = Pieces.ButtonHeight, MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = share });
        return field;
    }

    private static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);

    private static int Number(TextField field) => int.TryParse(field.Text.Trim(), NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : 0;
}
