namespace Lumavo.UI.Panels;

/// <summary>Stands on the map in the place of a station's card when none of them can be visited, and says when that changes.</summary>
internal static class ClosedTour
{
    private const float IconSize = 90;

    private static Global Global => Global.Instance;

    public static Node Build(Node under, IReadOnlyCollection<StationRecord> stations)
    {
        var card = under.Card("Closed Tour", 24, 60);
        card.Row("Sign").Picture(stations.Count > 0 ? "calendar-clock" : "map", IconSize, Theme.Colour("AccentColor"));
        card.Say("Title", stations.Count > 0 ? "Tour.Closed.Title" : "Tour.Empty.Title");
        card.Say("Body", Words(stations), "SecondInkColor");
        return card;
    }

    private static string Words(IReadOnlyCollection<StationRecord> stations)
    {
        if (stations.Count == 0) return "Tour.Empty.Text";
        if (stations.Min(static station => station.OpensNext(Clock.Now)) is not { } moment) return "Tour.Closed.Text";
        // A day without an hour begins at midnight.
        string date = moment.ToString(moment.TimeOfDay == TimeSpan.Zero ? "D" : "f", Localisation.Culture);
        return Global.GetTermTranslationOrTerm("Tour.Closed.Opens").Replace("{date}", date, StringComparison.Ordinal);
    }
}
