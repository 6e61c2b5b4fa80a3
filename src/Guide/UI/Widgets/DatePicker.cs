/*
 * Lets a visitor enter a date through two number fields and a list of months, and marks it when it
 * is no real day. Build makes the cells and hands them to the component. The owner fills them with
 * Show, reads them with TryGet and calls PointOutMistake on a failure; the next change of a cell
 * takes the mark away.
 */
using System.Globalization;

namespace Lumavo.UI;

/// <summary>A day as day, month and year. What is no day is pointed out and never given on.</summary>
public sealed class DatePicker(TextField dayInput, Dropdown monthDropdown, TextField yearInput, Border outline, Node mistake) : Component, IUiComponent
{
    private const float DigitWidth = 29, Inset = 36;

    /// <summary>
    /// The list counts from 0, so its first entry is month 1.
    /// </summary>
    public int month => monthDropdown.Value + 1;

    /// <summary>0 for what is no number.</summary>
    public int day => Number(dayInput);

    public int year => Number(yearInput);

    public static DatePicker Build(Node under)
    {
        var column = under.Column("Date", 18);
        var row = column.Row("Cells", 18, new Padding(12));
        row.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius + 12), TakesTouches = false });
        // In the colour of the row's background, so it stands out only once ShowMistake recolours
        // it.
        var outline = row.Add(new Border { Colour = Theme.Colour("SurfaceColor"), Width = 6 });
        var day = Cell(row, "1", digits: 2);
        var month = row.Choice();
        month.Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        month.Caption!.Node.Rect.Fill(Inset, 96, 0, 0);
        var year = Cell(row, "1742", digits: 4);
        day.Node.Called("Popup.AssignDate.Day");
        month.Node.Called("Popup.AssignDate.Month");
        year.Node.Called("Popup.AssignDate.Year");
        // Large letters leave no room for a long month between the two.
        row.Add(new LetterWatch(letters => row.Get<HorizontalLayout>()!.Wraps = letters > 1));
        var mistake = column.Say("Caption", "Popup.AssignDate.Never", nameof(ColorName.NotificationWarningColor)).Node;
        return column.Add(new DatePicker(day, month, year, outline, mistake));
    }

    /// <summary>
    /// The cells are set quietly, without their change handlers, so an older mistake has to be
    /// cleared here.
    /// </summary>
    public void Show(DateOnly date)
    {
        dayInput.SetQuietly(Number(date.Day));
        yearInput.SetQuietly(Number(date.Year));
        monthDropdown.SetQuietly(date.Month - 1);
        ShowMistake(false);
    }

    /// <summary>
    /// On false the date is 1 January of year 1, which is a valid day too: only the result tells
    /// them apart.
    /// </summary>
    public bool TryGet(out DateOnly date)
    {
        // Year and month are checked first because DaysInMonth throws outside these ranges. 29
        // February 1900 fails, as that month has 28 days; in 2000 it passes.
        bool isDay = year is >= 1 and <= 9999 && month is >= 1 and <= 12 && day >= 1 && day <= DateTime.DaysInMonth(year, month);
        date = isDay ? new DateOnly(year, month, day) : default;
        return isDay;
    }

    /// <summary>Until something else is chosen.</summary>
    public void PointOutMistake()
    {
        ShowMistake(true);
        dayInput.PointOut("Popup.AssignDate.Never");
    }

    protected override void OnCreated()
    {
        dayInput.ValueChanged += _ => ShowMistake(false);
        monthDropdown.Changed += _ => ShowMistake(false);
        yearInput.ValueChanged += _ => ShowMistake(false);
    }

    /// <summary>
    /// The names are also set here, since a change of language goes unheard while this is disabled.
    /// </summary>
    protected override void OnEnabled()
    {
        Localisation.Localised += NameMonths;
        NameMonths();
    }

    protected override void OnDisabled() => Localisation.Localised -= NameMonths;

    private void NameMonths()
    {
        // Kept over the refill and put back quietly, so that a new language neither changes the
        // month nor clears a mistake.
        int chosen = monthDropdown.Value;
        monthDropdown.Options.Clear();
        // MonthNames has 13 entries, for calendars with a 13th month.
        monthDropdown.Options.AddRange(Localisation.Culture.DateTimeFormat.MonthNames.Take(12));
        monthDropdown.SetQuietly(chosen);
    }

    private void ShowMistake(bool show)
    {
        outline.Colour = Theme.Colour(show ? ColorName.NotificationWarningColor.ToString() : "SurfaceColor");
        mistake.Active = show;
    }

    /// <summary>As wide as its digits are.</summary>
    private static TextField Cell(Node row, string placeholder, int digits)
    {
        var field = row.Field(placeholder, InputKind.Number);
        field.Label!.Node.Rect.Fill(Inset, Inset, 0, 0);
        var size = field.Node.Add(new LayoutElement { MinimumHeight = Pieces.ButtonHeight });
        // With normal letters two digits take 2 * 36 + 2 * 29 = 130 and four take 188; the inset
        // doesn't grow with the letters.
        field.Node.Add(new LetterWatch(letters => size.MinimumWidth = size.PreferredWidth = 2 * Inset + digits * DigitWidth * letters));
        return field;
    }

    private static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Signs, separators and spaces between digits aren't read, nor is a number too large for an
    /// int. The 0 they give fails in TryGet.
    /// </summary>
    private static int Number(TextField field) => int.TryParse(field.Text.Trim(), NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : 0;
}
