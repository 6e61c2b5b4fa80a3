/*
 * Checks what the guide makes of the visitor's position: distances and how they are written,
 * permission and signal, the compass, and the hints that follow from them. Stand feeds a position
 * as metres north and east of the map's start, with an optional heading. Permissions and Location
 * stand in for the device. Services notice changes over time, so Host.Run has to follow before
 * hints, permission or a turned heading are asserted.
 */
using System.Globalization;

namespace Lumavo.Tests.Map;

public sealed class LocationTests : MapTest
{
    private static CurrentLocationManager Place => Found.currentLocationManager;
    private static MapLocationService Service => Found.mapLocationService;

    private static IEnumerable<string?> Toasts => Found.infoOverlay.Toasts.Select(toast => toast.currentTerm);

    /// <summary>
    /// One degree on a sphere with the equatorial radius of 6378137 metres is π / 180 × 6378137 =
    /// 111319.49 metres, along the equator as well as along a meridian.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 1, 111319.49079327357)]
    [InlineData(0, 0, 1, 0, 111319.49079327357)]
    [InlineData(54.612, 10.956, 54.612, 10.956, 0)]
    public void Distances_run_along_the_great_circle(double latitude, double longitude, double otherLatitude, double otherLongitude, double expected) =>
        Assert.Equal(expected, CurrentLocationManager.GeoDistance(latitude, longitude, otherLatitude, otherLongitude), 1e-6);

    [Fact]
    public void Signed_distances_tell_south_and_west()
    {
        // The latitude comes from one shifted point and the longitude from another, which together
        // make a place 30 metres south and 40 west. The result gives north first, then east.
        var (north, east) = CurrentLocationManager.GeoDistanceSignedVec(54.612, 10.956, Away(-30, 0).latitude, Away(0, -40).longitude);
        Assert.Equal((-30, -40), (Math.Round(north, 3), Math.Round(east, 3)));
    }

    /// <summary>
    /// The unit is chosen before rounding: 999.96 is below 1000 and stays in metres, although it is
    /// then written as 1000.0.
    /// </summary>
    [Theory]
    [InlineData(999.96, "en", "1000.0 m")]
    [InlineData(1000.04, "en", "1.0 km")]
    [InlineData(1500, "de", "1,5 km")]
    public void Distances_are_written_in_the_visitors_language(double metres, string language, string expected)
    {
        _ = Found;
        Localisation.CurrentLanguage = language;
        Assert.Equal(expected, CurrentLocationManager.FormatDistance(metres));
    }

    [Fact]
    public void The_position_is_the_maps_start_until_the_device_knows_better()
    {
        Assert.Equal((54.612, 10.956), (Math.Round(Place.currentLatitude, 4), Math.Round(Place.currentLongitude, 4)));
        Assert.False(Place.isGPSInitialized);
        Stand(100, 0);
        Assert.Equal(Away(100, 0).latitude, Place.currentLatitude);
        Assert.True(Place.isGPSInitialized);
    }

    [Fact]
    public void A_location_taken_away_and_given_back_is_followed_at_once()
    {
        Stand(100, 0);
        Permissions.Set(DevicePermission.Location, PermissionState.Denied);
        Host.Run(0.5);
        Assert.True(Place.IsLocationPermissionDenied);
        Assert.False(Found.centerOnUserButton.Active);
        Assert.Contains("Toast.GPSNotEnabled", Toasts);
        // While permission is denied the last known position is given up for the map's start.
        Assert.Equal(54.612, Place.currentLatitude, 4);

        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        // No new position is fed here, so the one from before the denial has to be picked up
        // again.
        Host.Run(6);
        Assert.False(Place.IsLocationPermissionDenied);
        Assert.True(Found.centerOnUserButton.Active);
        Assert.DoesNotContain("Toast.GPSNotEnabled", Toasts);
        Assert.Equal(Away(100, 0).latitude, Place.currentLatitude);
    }

    [Fact]
    public void A_receiver_without_signal_counts_as_denied_until_it_finds_one()
    {
        _ = Found;
        int told = 0;
        Lumavo.MessageBus.Messages.Get<Lumavo.MessageBus.LocationPermissionDeniedMsg>().AddListener(() => told++);
        // Permission is not touched; the device just reports no position. After 31 seconds this
        // counts as denied, and listeners are told once.
        Lumavo.Engine.Location.Feed(null, 0);
        Host.Run(31);
        Assert.Equal((true, 1), (Service.LocationServicePermissionDenied, told));
        Stand(0, 0);
        Host.Run(6);
        Assert.False(Service.LocationServicePermissionDenied);
    }

    [Fact]
    public void The_heading_turns_smoothly_the_short_way()
    {
        var told = new List<float>();
        Service.OnCompassChanged += told.Add;
        Stand(0, 0, heading: 178);
        Assert.Equal(178, Service.trueHeading, 0.1f);
        Stand(0, 0, heading: 182);
        Host.Run(3);
        // Headings run from -180 to 180, so 182 reads as -178. From 178 that is a turn of 4
        // degrees, not of 356.
        Assert.Equal(-178, Service.trueHeading, 0.1f);
        // One notice in all so far, so turns as small as this one do not each cause another.
        Assert.Single(told);
        Stand(0, 0, heading: 272);
        Host.Run(3);
        Assert.True(told.Count > 10, $"{told.Count} notices for a quarter turn.");
        // 272 reads as -88. Turning the short way from -178 stays between the two, while the long
        // way round would leave this range; the extra degree is tolerance.
        Assert.All(told.Skip(1), heading => Assert.InRange(heading, -178, -87));
    }

    /// <summary>
    /// The current station is at the start, so the visitor stands 1010 or 900 metres from it, on
    /// either side of the limit.
    /// </summary>
    [Theory]
    [InlineData(1010, "Toast.TooFarFromStation")]
    [InlineData(900, "Toast.SearchForStationMarker")]
    public void The_visitor_hears_whether_the_next_place_is_near(double metres, string expected)
    {
        Open((0, 0), (100, 0));
        Stand(metres, 0);
        Host.Run(4);
        Assert.Equal([expected], Toasts);
        // In the camera view the hint has nothing more to say and must go.
        Found.arCalibrationManager.IsAREnabled = true;
        Host.Run(1);
        Assert.Empty(Toasts);
    }

    [Theory]
    [InlineData(ScreenOrientation.Portrait, 1)]
    [InlineData(ScreenOrientation.Portrait, 1.8f)]
    [InlineData(ScreenOrientation.LandscapeLeft, 1)]
    [InlineData(ScreenOrientation.LandscapeLeft, 1.8f)]
    public void The_hint_never_hides_the_marker_that_it_speaks_of(ScreenOrientation held, float letters)
    {
        TakeUp(DeviceProfile.SmallPhone);
        Screen.Hold(held);
        Device.FontScale = letters;
        Open((0, 0), (100, 0));
        Stand(30, 0);
        Host.Run(4);
        var hint = Found.infoOverlay.Toasts.Single();
        // The hint has to be fully faded in, or its place would prove nothing about what it
        // covers.
        Assert.Equal(1, hint.Node.Get<CanvasGroup>()!.Alpha);
        var covered = UIPushAway.AreaOf(hint.Node.Rect);
        // Reading the value throws if the next marker is not on the screen, so the test also
        // demands that it is in view.
        Assert.False(covered.Overlaps(Map.NextOnScreen!.Value));
        Assert.Equal(0, StaysInView.SeenWithin(covered));
        Assert.Equal(0, StaysInView.SeenWithin(Map.NextOnScreen.Value));
    }

    [Fact]
    public void Who_is_far_from_the_whole_tour_may_begin_it_at_home()
    {
        Open((0, 0), (100, 0));
        var home = Found.databaseManager.stations[1];
        (home.isARStation, home.calibrationMode) = (true, CalibrationMode.FreePlacement);
        Stand(5000, 0);
        Host.Run(4);
        // At 5000 metres the first station is out of reach, so the one that can be placed at home
        // becomes current and no hint about distance appears.
        Assert.Equal(home, Found.contentManager.currentStation);
        Assert.Empty(Toasts);
    }

    /// <summary>
    /// The limit lies at about 200 metres from the station.
    /// </summary>
    [Theory]
    [InlineData(199.9, true)]
    [InlineData(200.1, false)]
    public void Content_anchored_in_the_place_needs_a_visitor_near_it(double metres, bool isClose)
    {
        Open((0, 0));
        Stand(metres, 0);
        Assert.Equal(isClose, Place.IsUserCloseEnoughForECA());
    }

    [Fact]
    public void A_place_moves_by_metres_and_reads_with_five_decimals()
    {
        var place = new GeoLocation(48, 11);
        place.AddMeters(100, 100);
        // 100 metres are 100 / 111319.49 = 0.0008983 degrees of latitude. Degrees of longitude are
        // shorter by the cosine of 48°, 0.669, so the same distance makes 0.0013425.
        Assert.Equal((48.0008983, 11.0013425), (Math.Round(place.latitude, 7), Math.Round(place.longitude, 7)));
        // Set before the text is made, so that the expected decimal points do not depend on the
        // machine's language.
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        Assert.Equal("48.00090, 11.00134", place.ToString());
    }
}
