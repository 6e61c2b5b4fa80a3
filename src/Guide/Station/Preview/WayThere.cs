namespace Lumavo.UI.Panels;

/// <summary>How far a station is, as people say it: "180 m · 3 min".</summary>
public static class WayThere
{
    /// <summary>Metres. Farther away, nobody asks how long it takes on foot.</summary>
    private const double LongestWalk = 10_000;

    /// <summary>From the visitor to a station; nothing while nobody knows, and for what stands at home.</summary>
    public static string To(StationRecord station, Func<double, string> describe) =>
        !station.isHomeStation && Global.Instance.currentLocationManager is { IsLocationFresh: true } location ? describe(location.DistanceTo(station)) : "";

    public static double Between(StationRecord from, StationRecord to) =>
        CurrentLocationManager.GeoDistance(from.latitude, from.longitude, to.latitude, to.longitude);

    public static string Describe(double metres)
    {
        if (metres < CurrentLocationManager.Arrived) return Global.Instance.GetTermTranslationOrTerm("Station.Here");
        return metres < LongestWalk ? $"{Length(metres)} · {Minutes(metres)}" : Length(metres);
    }

    /// <summary>Nobody walks to the metre: tens, and beyond a kilometre tenths.</summary>
    public static string Length(double metres) => metres < 995 ? Metres(Math.Round(metres / 10) * 10) : Say(metres / 1000, "0.0", "Distance.Kilometres");

    public static string Metres(double metres) => Say(metres, "0", "Distance.Metres");

    /// <summary>Within reach, half a metre matters.</summary>
    public static string Steps(double metres) => Say(metres, "0.#", "Distance.Metres");

    public static string Minutes(double metres) =>
        Say(Math.Max(1, Math.Round(metres / CurrentLocationManager.MetresPerMinute, MidpointRounding.ToEven)), "0", "Time.ShortMinute");

    private static string Say(double number, string format, string unit) =>
        number.ToString(format, Localisation.Culture) + " " + Global.Instance.GetTermTranslationOrTerm(unit);
}
