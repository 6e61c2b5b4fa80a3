/*
 * Drives a mode selector and a debugging aid inside a started guide. Both tests enter the
 * self-guided edition and let the host run first, because they then work on the managers reached
 * through Global.Instance.
 */
namespace Lumavo.Tests.Foundation;

public class ModeTests : GuideTest
{
    [Theory]
    [InlineData("001", true)]
    [InlineData("002", false)]
    public void The_choice_opens_only_for_a_station_that_has_both_ways(string stationID, bool opens)
    {
        Enter("self-guided");
        Host.Run(0.5);
        var node = new Node("Choice");
        var group = node.Add(new CanvasGroup { Alpha = 0 });
        var selector = node.Add(new ModeSelector());
        Host.Run(0.1);
        var content = Global.Instance.contentManager;
        content.SetCurrentStation(Global.Instance.databaseManager.stations.Find(station => station.stationID == stationID), true);

        selector.ShowModeSwitcherOrEnterAR();
        Host.Run(0.5);
        Assert.Equal(opens ? 1 : 0, group.Alpha);
        // The second call takes the choice back: station 001 goes from alpha 1 to 0, while 002 is
        // still at 0.
        selector.ShowModeSwitcherOrEnterAR();
        Host.Run(0.5);
        // Interactable is checked only where the choice opened, as "&& opens" turns it into false
        // for 002.
        Assert.Equal((0, false), (group.Alpha, group.Interactable && opens));
    }

    [Fact]
    public void A_developer_fills_the_map_around_its_start()
    {
        Enter("self-guided");
        Host.Run(0.5);
        var database = Global.Instance.databaseManager;
        int before = database.stations.Count, changes = 0;
        database.OnDatabaseChanged += () => changes++;
        new Node("Aids").Add(new EditorArDebuggingManager()).CreateRandomStations(5);
        Assert.Equal((before + 5, 1), (database.stations.Count, changes));
        Assert.All(database.stations[before..], station => Assert.InRange(station.latitude, 54.602, 54.622));
    }
}
