/*
 * Checks what the map does when the database takes over another tour, and what becomes of a new,
 * empty tour when its author's position turns up. Take hands the database two stations with the
 * usual numbers, so the owner and the distance are all that tell one tour from the next.
 * IsNextInView then says whether the camera has turned to the next marker.
 */
using Lumavo.General.Database;

namespace Lumavo.Tests.Map;

/// <summary>Another tour takes the place of the one on the map, or the visitor is somewhere else than it was thought.</summary>
public sealed class OtherTourTests : MapTest
{
    /// <summary>
    /// In metres, like the other distances to the north.
    /// </summary>
    private const double FarAway = 400_000;

    private static DatabaseManager Database => Found.databaseManager;

    private static GeoLocation PlaceOf(StationRecord station) => new(station.latitude, station.longitude);

    /// <summary>Beside its card.</summary>
    private static bool IsNextInView => new Rectangle(0.3f * Screen.Width, 0, 0.7f * Screen.Width, Screen.Height).Contains(OnScreen(Map.NextMarker!.Node));

    /// <summary>Two places with the numbers of all others, so far to the north.</summary>
    private static DataRoot Tour(double north) => new()
    {
        stations =
        {
            new() { stationID = "001", stationIDInt = 1, latitude = Away(north, 0).latitude, longitude = Start.longitude, tags = [Tag.OnSite] },
            new() { stationID = "002", stationIDInt = 2, latitude = Away(north + 80, 0).latitude, longitude = Start.longitude, tags = [Tag.OnSite] },
        },
    };

    /// <summary>
    /// Waits until the database has finished. The last argument is different for each pair of owner
    /// and distance.
    /// </summary>
    private static void Take(string owner, double north) => Await(Database.TakeOver(new("{}", Tour(north), owner, $"{owner} {north}")));

    /// <summary>
    /// Another owner is enough, even at the same place, and so is a great distance with the same
    /// owner. The same owner 200 metres on counts as a newer copy.
    /// </summary>
    [Theory]
    [InlineData("", "", FarAway, true)]
    [InlineData("ada", "bea", FarAway, true)]
    [InlineData("ada", "bea", 0, true)]
    [InlineData("ada", "ada", 200, false)]
    [InlineData("", "", 0, false)]
    public void The_map_turns_to_another_tour_but_not_to_a_newer_copy(string before, string now, double north, bool turns)
    {
        Stand(0, 0);
        Take(before, 0);
        Host.Run(3);
        Map.ReleaseView();
        // Five kilometres off, so the next marker is out of view and a turn of the map can't be
        // missed.
        View.SetView(Away(5000, 0), 17);
        var centre = View.Centre;

        Take(now, north);
        Host.Run(3);
        Assert.Equal(turns, IsNextInView);
        Assert.Equal(turns, View.Centre != centre);
    }

    [Fact]
    public void It_waits_until_the_camera_is_closed()
    {
        Stand(0, 0);
        Take("ada", 0);
        Host.Run(3);
        var centre = View.Centre;
        Found.arCalibrationManager.IsAREnabled = true;
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        Take("bea", FarAway);
        Host.Run(3);
        // The new tour is already loaded, but the large map must not move until the camera is
        // closed.
        Assert.Equal(centre, View.Centre);

        Messages.Get<CloseARMsg>().Send();
        Host.Run(3);
        Assert.True(IsNextInView);
    }

    /// <summary>
    /// The actions run inside the test, after the database was emptied. Each but the first makes
    /// something of the tour, which then has to stay where it is.
    /// </summary>
    public static TheoryData<string, Action, bool> Beginnings => new()
    {
        { "untouched", () => { }, true },
        { "edited", () => Database.KeepTourEdit(), false },
        { "worded", () => Database.KeepTerm("tower", null), false },
        { "sent", () => Await(Database.StoreToSend()), false },
        { "from a server", () => Take("ada", 0), false },
    };

    [Theory]
    [MemberData(nameof(Beginnings))]
    public void A_new_tour_goes_where_its_author_turns_out_to_be_unless_something_was_made_of_it(string what, Action happens, bool moves)
    {
        _ = Found;
        UserManager.CurrentPersona = new Creator();
        Database.ResetToEmptyDatabase();
        happens();
        // PlaceOf copies the coordinates, as the station itself may be moved below.
        var (station, begun) = (Station(1), PlaceOf(Station(1)));

        Stand(FarAway, 0);
        var there = moves ? Away(FarAway, 0) : begun;
        Assert.True((there.latitude, there.longitude) == (station.latitude, station.longitude), what);
        // The station is moved, not replaced, so the current one stays the same object.
        Assert.Same(station, Content.currentStation);
        Host.Run(3);
        Assert.True(IsNextInView);
        // Moving an untouched tour doesn't count as an edit and writes no file.
        if (moves) Assert.False(Database.dataChanged || File.Exists(DatabaseManager.persistentFilePath));
    }
}
