/*
 * Puts a moment into words in the app's own time zone and culture, with the time of day in each
 * phrase.
 */
namespace Lumavo.UI;

/// <summary>Says when something was written, as people do.</summary>
internal static class WrittenWhen
{
    public static string Say(DateTimeOffset moment)
    {
        var then = TimeZoneInfo.ConvertTimeFromUtc(moment.UtcDateTime, Clock.TimeZone);
        string time = then.ToString("t", Localisation.Culture);
        // Dates are subtracted, not hours: 23:50 read at 00:10 gives 1, yesterday. A moment dated
        // tomorrow gives -1 and is written with its date.
        return (Clock.Now.Date - then.Date).Days switch
        {
            0 => Localisation.Translate("Support.Today").Replace("{time}", time, StringComparison.Ordinal),
            1 => Localisation.Translate("Support.Yesterday").Replace("{time}", time, StringComparison.Ordinal),
            _ => $"{then.ToString("M", Localisation.Culture)}, {time}",
        };
    }
}
