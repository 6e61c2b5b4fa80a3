using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Lumavo.Network;

/// <summary>One evening at the theatre, as its public feed tells of it.</summary>
internal sealed record Performance(string Title, string City, DateTime Date, TimeSpan Begin)
{
    /// <summary>Their houses are better known by their towns.</summary>
    private static readonly string[] KnownCities = ["Velmora", "Brakstad"];

    /// <summary>
    /// The next one after today, within a year; none when there is none. Throws an <see cref="XmlException"/> or a
    /// <see cref="FormatException"/> for a feed that makes no sense, even if only in one place.
    /// </summary>
    public static Performance? Next(string file, DateTime now)
    {
        // A feed may describe its own form; nothing of that is followed.
        using var reader = XmlReader.Create(file, new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });
        var coming = XDocument.Load(reader).Descendants("event")
            .Select(entry => (Entry: entry, Date: DateOf(entry)))
            .Where(entry => entry.Date > now && entry.Date < now.AddYears(1))
            .OrderBy(entry => entry.Date);
        return coming.Select(entry => Read(entry.Entry, entry.Date)).FirstOrDefault();
    }

    private static Performance Read(XElement entry, DateTime date) => new(
        Below(entry, "title", "maintitle", "content").Value, CityOf(Below(entry, "venue", "name", "content").Value), date,
        DateTime.ParseExact(ValueOf(Below(entry, "date", "starttime")), "HH:mm:ss", CultureInfo.InvariantCulture).TimeOfDay);

    private static string CityOf(string venue) => Array.Find(KnownCities, city => venue.Contains(city, StringComparison.OrdinalIgnoreCase)) ?? venue;

    private static DateTime DateOf(XElement entry) => DateTime.ParseExact(ValueOf(Below(entry, "date")), "dd.MM.yyyy", CultureInfo.InvariantCulture);

    /// <summary>The first of that name at each step, however deep.</summary>
    private static XElement Below(XElement element, params string[] path) => path.Aggregate(element, static (place, name) =>
        place.Descendants(name).FirstOrDefault() ?? throw new FormatException($"an event has no \"{name}\" in its \"{place.Name}\"."));

    private static string ValueOf(XElement element) => (string?)element.Attribute("value") ?? throw new FormatException($"a \"{element.Name}\" has no value.");
}
