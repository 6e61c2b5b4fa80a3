using System.Globalization;

namespace Lumavo.General.Database.Records;

// When a station can be visited. The answer is never stored: a window that has closed may open again.
public sealed partial class StationRecord
{
    /// <summary>Whether it lies anywhere on earth; a damaged number leads nobody there.</summary>
    internal bool HasPlace => GeoLocation.IsOnEarth(latitude, longitude);

    /// <summary>With a first day the days alone decide, the last one included; without one the station's own flag does.</summary>
    public bool IsOpen() => IsOpen(Clock.Now);

    public bool IsOpen(DateTime now)
    {
        if (!HasPlace) return false;
        if (string.IsNullOrEmpty(fromDateTime)) return active;
        return (Read(fromDateTime) is not { } from || from <= now) && (Read(toDateTime) is not { } to || now < EndOf(to));
    }

    /// <summary>When it opens next, as far as it says so.</summary>
    public DateTime? OpensNext(DateTime now) => Read(fromDateTime) is { } from && from > now ? from : null;

    /// <summary>A day without an hour ends at midnight.</summary>
    private static DateTime EndOf(DateTime to) => to.TimeOfDay == TimeSpan.Zero ? to.AddDays(1) : to;

    private static DateTime? Read(string text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date) || DateTime.TryParse(text, CultureInfo.CurrentCulture, out date) ? date : null;
}
