/*
 * Checks the station panel: the order of its rebuilds, its navigation bar, its list of stations
 * close by, and the texts and bars of its player. Tests of the panel call Begin and then Populate
 * or change shared state, and the work is done while Host.Run lets frames pass. The station list
 * is built straight into the scroll content and can be read without a further frame. Times and
 * waveform levels come from plain functions and need no Begin.
 */
using System.Globalization;

namespace Lumavo.Tests.Station;

public sealed class PanelTests : StationTest
{
    private static PoiBehaviourBase Panel => Global.poiPanel;

    /// <summary>Requests that come during a rebuild run one after another; one that the next replaces at once hears of it first.</summary>
    [Fact]
    public void Rebuilds_wait_for_each_other()
    {
        Begin();
        List<string> ended = [];
        Panel.Populate(PoiBehaviourBase.Location.All, () => ended.Add("a"));
        Panel.Populate(PoiBehaviourBase.Location.ScrollList, () => ended.Add("b"));
        Panel.Populate(PoiBehaviourBase.Location.All, () => ended.Add("c"));
        // No callback may come from inside Populate, not even that of "b", which "c" has already
        // replaced. In the later frames "b" is told first, then "a" ends, and "c" runs last.
        Assert.Empty(ended);
        Host.Run(0.5);
        Assert.Equal(["b", "a", "c"], ended);
    }

    [Fact]
    public void An_element_that_fails_keeps_nothing_else_away()
    {
        Begin();
        bool isBuilt = false;
        // Both builders are queued ahead of Populate, the broken one in front, so the second runs
        // only if the exception is caught for each element.
        Panel.contentQueue.Enqueue(() => throw new InvalidOperationException("broken element"));
        Panel.contentQueue.Enqueue(() => isBuilt = true);
        Panel.Populate(PoiBehaviourBase.Location.All);
        Host.Run(0.2);
        Assert.True(isBuilt);
        Assert.Contains("broken element", TakeErrors(), StringComparison.Ordinal);
        bool isDone = false;
        // A further request has to end as well, which shows that the failure did not leave the
        // queue blocked.
        Panel.Populate(PoiBehaviourBase.Location.All, () => isDone = true);
        Host.Run(0.2);
        Assert.True(isDone);
    }

    [Fact]
    public void An_object_in_an_authors_hand_is_all_that_the_panel_names()
    {
        Begin();
        var bar = Panel.PanelLayoutController.navBarContent;
        // The node's name has parts divided by "==_", and the bar shows the last of them.
        Global.objectManipulation.selectedObject = new Node("104==_3==_Keeper's lantern");
        Host.Run(0.5);
        Assert.Equal("Keeper's lantern", Assert.Single(bar.FindAll<RichLabel>()).Text);
        Global.objectManipulation.selectedObject = null;
        Host.Run(0.5);
        Assert.Empty(bar.Children);
    }

    [Fact]
    public void On_the_map_the_panel_stays_away()
    {
        Begin();
        Panel.Show(false, false, 0);
        Host.Run(1);
        Assert.False(Panel.IsVisible());
    }

    /// <summary>The three nearest first, and of them only those within 50 of the map's metres, here 29 on the ground.</summary>
    [Theory]
    [InlineData("102:20 103:40 104:10 106:28", "104 102 106")]
    [InlineData("102:20 103:60 104:70", "102")]
    [InlineData("107:5 102:90", "")]
    public void Stations_close_by_come_nearest_first(string metres, string expected)
    {
        Begin();
        var here = Station("101");
        foreach (string place in metres.Split(' '))
        {
            // In "102:20" the first three characters are the station and the rest its metres.
            // Dividing by the earth's radius gives radians, which become degrees of latitude: 20
            // metres are about 0.00018. The longitude stays the same, so the distance runs due
            // north.
            var station = Station(place[..3]);
            (station.latitude, station.longitude) = (here.latitude + double.Parse(place[4..], CultureInfo.InvariantCulture) / 6378137 * 180 / Math.PI, here.longitude);
        }
        var list = PoiStationsListComponent.Build(Panel.PanelLayoutController.scrollContent);
        // Inactive entries are included because an empty list hides its own node. Station 107 is
        // left out even at 5 metres.
        Assert.Equal(expected, string.Join(" ", list.Node.FindAll<PoiStationEntry>(includeInactive: true).Select(entry => entry.Station.stationID)));
        Assert.Equal(expected != "", list.Node.Active);
    }

    /// <summary>Only the stones of a host app are special.</summary>
    [Fact]
    public void A_long_tour_s_thirty_first_place_is_one_like_the_others()
    {
        Begin();
        // The added 0.0001 degrees are about 11 metres, well within reach, so the id "031" would
        // be the one reason to leave the place out.
        var (here, next) = (Station("101"), Station("102"));
        (next.stationID, next.latitude, next.longitude) = ("031", here.latitude + 0.0001, here.longitude);
        var list = PoiStationsListComponent.Build(Panel.PanelLayoutController.scrollContent);
        Assert.Contains(list.Node.FindAll<PoiStationEntry>(includeInactive: true), entry => entry.Station == next);
    }

    /// <summary>
    /// 59.9996 has to be rounded before it is split, or it would read 0:60. 3723 is 3600 + 2 * 60 +
    /// 3, and from an hour on the form changes.
    /// </summary>
    [Theory]
    [InlineData(0, "0:00")]
    [InlineData(247, "4:07")]
    [InlineData(59.9996f, "1:00")]
    [InlineData(3723, "01h 02:03")]
    public void Times_read_as_players_write_them(float seconds, string text) => Assert.Equal(text, TimeText.Of(seconds));

    /// <summary>Quiet, loud and silent stretches of one clip.</summary>
    [Fact]
    public void The_waveform_shows_how_loud_each_stretch_is()
    {
        float[] samples = [.. Enumerable.Repeat(0.1f, 100), .. Enumerable.Repeat(-0.4f, 100), .. new float[100]];
        var clip = AudioClip.FromSamples("steps", samples, 1, 8000);
        // Three bars take 100 samples each. Levels are relative to the loudest stretch and ignore
        // the sign: 0.1 / 0.4 = 0.25, then 1, then 0 for silence.
        Assert.Equal([0.25f, 1, 0], WaveformVisualizer.Measure(clip, 3).Select(level => MathF.Round(level, 3)));
        Assert.Empty(WaveformVisualizer.Measure(clip, 0));
    }
}
