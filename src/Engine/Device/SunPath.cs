/*
 * Works out the sun's ecliptic longitude with a short series, turns it into right ascension and
 * declination, and from these and the hour angle gets height and heading for the observer.
 */
namespace Lumavo.Engine;

/// <summary>Where the sun stands.</summary>
public static class SunPath
{
    /// <returns>Degrees above the horizon and heading from true north.</returns>
    public static (double Height, double Heading) Of(DateTime utc, double latitude, double longitude)
    {
        const double toRadians = Math.PI / 180;
        // Negative before that noon. Subtraction ignores DateTime.Kind, so a local time passed as
        // utc would shift the result without an error.
        var days = (utc - new DateTime(2000, 1, 1, 12, 0, 0, DateTimeKind.Utc)).TotalDays;
        var anomaly = (357.529 + 0.98560028 * days) * toRadians;
        var ecliptic = (280.459 + 0.98564736 * days + 1.915 * Math.Sin(anomaly) + 0.02 * Math.Sin(2 * anomaly)) * toRadians;
        var tilt = 23.439 * toRadians;
        var ascension = Math.Atan2(Math.Cos(tilt) * Math.Sin(ecliptic), Math.Cos(ecliptic));
        var declination = Math.Asin(Math.Sin(tilt) * Math.Sin(ecliptic));
        var sidereal = (280.46062 + 360.98564737 * days + longitude) * toRadians;
        var hour = sidereal - ascension;
        var lat = latitude * toRadians;
        var height = Math.Asin(Math.Sin(lat) * Math.Sin(declination) + Math.Cos(lat) * Math.Cos(declination) * Math.Cos(hour));
        var heading = Math.Atan2(-Math.Sin(hour), Math.Tan(declination) * Math.Cos(lat) - Math.Sin(lat) * Math.Cos(hour));
        // Atan2 gives -180 to 180: due west comes as -90 and leaves as 270, while 90 stays 90.
        return (height / toRadians, (heading / toRadians + 360) % 360);
    }
}
