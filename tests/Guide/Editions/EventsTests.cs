/*
 * Checks the card that an EventsXmlInfoWidget fills from a theatre's XML feed. The constructor
 * puts a handler in place of the network, which serves the feed field and counts the requests in
 * asked. Start sets the feed before it enters the edition, and LookAgain swaps it and switches the
 * widget's node off and on, so that the widget looks at its stored file again. Card then gives the
 * visible texts as one line to compare.
 */
using System.Text;

namespace Lumavo.Tests.Editions;

/// <summary>The opera's next evening on the map. The program's clock begins on 1 June 2026.</summary>
public sealed class EventsTests : GuideTest
{
    private readonly List<string> warnings = [];
    private string? feed;
    private int asked;

    public EventsTests()
    {
        Log.Written += line => { if (line.Kind == LogKind.Warning) warnings.Add(line.Text); };
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        Http.Handler = (call, _) =>
        {
            // Other addresses fail without being counted. A request for the feed counts even when
            // it fails: null means offline, while an empty string is a successful answer with an
            // empty file.
            if (!call.Address.Contains("events.xml")) return Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
            asked++;
            if (feed is null) return Task.FromResult(new HttpAnswer(HttpOutcome.ConnectionError, 0, [], "offline", null));
            File.WriteAllText(call.SaveTo!, feed);
            return Task.FromResult(new HttpAnswer(HttpOutcome.Success, 200, [], null, null));
        };
    }

    private static string Stored => Path.Combine(Files.DataFolder, "events.xml");

    private static string Event(string date, string title = "The Salt Bride", string venue = "Opernhaus Velmora", string time = "19:30:00") =>
        $"<event><date value=\"{date}\"><starttime value=\"{time}\"/></date><title><maintitle><content>{title}</content></maintitle></title>"
        + $"<venue><name><content>{venue}</content></name></venue></event>";

    /// <summary>
    /// The document type names a DTD that the tests don't supply, so the feed must be readable
    /// without it.
    /// </summary>
    private static string Feed(params string[] events) =>
        $"<?xml version=\"1.0\"?><!DOCTYPE events SYSTEM \"events.dtd\"><events><month>{string.Concat(events)}</month></events>";

    /// <summary>What the card says, line by line; none while it isn't there.</summary>
    private static string Card
    {
        get
        {
            var widget = Scenes.Find<EventsXmlInfoWidget>()!;
            return widget.dateText.Node.ActiveInTree ? $"{widget.titleText.Text}|{widget.productionTypeText.Text}|{widget.dateText.Text.Replace("\n", "|")}" : "";
        }
    }

    private void Start(string? withFeed)
    {
        feed = withFeed;
        Enter(Edition.Load("opera"));
        Host.Run(1.5);
    }

    /// <summary>The card's view comes and goes with the map.</summary>
    private void LookAgain(string? withFeed)
    {
        feed = withFeed;
        var node = Scenes.Find<EventsXmlInfoWidget>()!.Node;
        node.Active = false;
        node.Active = true;
        Host.Run(0.5);
    }

    /// <summary>
    /// The events are out of order on purpose. Today's is passed over, the 6th comes before the
    /// 14th, and of two on the same day the first listed wins.
    /// </summary>
    [Fact]
    public void The_next_performance_after_today_is_told_in_the_visitors_language()
    {
        Start(Feed(Event("01.06.2026", "Today"), Event("14.06.2026", "Later"), Event("06.06.2026"), Event("06.06.2026", "Second"), Event("02.06.2027", "Next year")));
        Assert.Equal("The Salt Bride|Velmora|Saturday, 6.6.|19:30 UHR", Card);
        Localisation.CurrentLanguage = "de";
        Host.Run(0.5);
        Assert.Equal("The Salt Bride|Velmora|Samstag, 6.6.|19:30 UHR", Card);
    }

    [Theory]
    [InlineData("Theater BRAKSTAD, Kleines Haus", "Brakstad"), InlineData("Merhythe", "Merhythe"), InlineData("", "")]
    public void Known_houses_go_by_their_towns(string venue, string city)
    {
        Start(Feed(Event("06.06.2026", venue: venue, time: "09:05:00")));
        Assert.Equal($"The Salt Bride|{city}|Saturday, 6.6.|9:05 UHR", Card);
    }

    /// <summary>
    /// One event was yesterday and the other is a year and a day ahead; neither counts as a next
    /// performance.
    /// </summary>
    [Fact]
    public void Without_any_performance_the_card_says_so()
    {
        Start(Feed(Event("31.05.2026"), Event("02.06.2027")));
        Assert.Equal("||(Keine Veranstaltungen)", Card);
    }

    /// <summary>
    /// At 23 hours the stored file still serves, at 25 it is fetched again. A file dated 25 hours
    /// in the future is fetched again too.
    /// </summary>
    [Theory]
    [InlineData(23, 1, "The Salt Bride"), InlineData(25, 2, "News"), InlineData(-25, 2, "News")]
    public void A_day_old_feed_is_asked_for_again(int hours, int times, string title)
    {
        Start(Feed(Event("06.06.2026")));
        File.SetLastWriteTimeUtc(Stored, Clock.UtcNow.AddHours(-hours));
        LookAgain(Feed(Event("06.06.2026", "News")));
        Assert.Equal((times, true), (asked, Card.StartsWith(title)));
    }

    [Fact]
    public void A_map_that_stays_open_for_days_goes_on_to_the_next_performance_also_without_a_newer_feed()
    {
        Start(Feed(Event("06.06.2026"), Event("14.06.2026", "Later")));
        // Seven days on it is 8 June, so the 6th is over and the 14th is next. The second request
        // fails, and the card must move on from the stored feed.
        feed = null;
        Clock.Offset = TimeSpan.FromDays(7);
        Host.Step(600);
        Host.Run(0.5);
        Assert.Equal((2, true), (asked, Card.StartsWith("Later")));
    }

    /// <summary>
    /// Cutting 40 characters removes just the last five closing tags, so that feed breaks off after
    /// a complete event.
    /// </summary>
    public static TheoryData<string?> Troubles => new(
        null, "", "Not found", Feed(Event("06.06.2026"))[..^40], Feed(Event("6 June")), Feed(Event("06.06.2026", time: "evening")),
        Feed("<event><date value=\"06.06.2026\"/></event>"), Encoding.UTF8.GetString([0, 1, 2, 3]));

    [Theory, MemberData(nameof(Troubles))]
    public void Trouble_keeps_what_the_card_says_and_the_good_feed(string? broken)
    {
        Start(Feed(Event("06.06.2026")));
        string good = File.ReadAllText(Stored);
        // Two days of age make the widget ask again; with a fresh file the broken answer would
        // never be fetched.
        File.SetLastWriteTimeUtc(Stored, Clock.UtcNow.AddDays(-2));
        LookAgain(broken);
        Assert.Equal("The Salt Bride|Velmora|Saturday, 6.6.|19:30 UHR", Card);
        Assert.Equal(good, File.ReadAllText(Stored));
        Assert.Contains(warnings, text => text.StartsWith("The theatre's events"));
    }
}
