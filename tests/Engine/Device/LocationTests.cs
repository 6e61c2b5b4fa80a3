/*
 * Checks the location service with positions fed by hand. Permission is granted before each test,
 * Stand feeds a fix a given number of metres north of latitude 54, and the host's steps let the
 * service take it in.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class LocationTests : HostTest
{
    /// <summary>
    /// Degrees of latitude per metre, so 11 metres north are about 0.0000989 degrees.
    /// </summary>
    private const double Metre = 1 / 111_195.0;

    public LocationTests() => Permissions.Set(DevicePermission.Location, PermissionState.Granted);

    [Fact]
    public void Positions_come_after_the_least_distance_and_the_last_one_stays_without_signal()
    {
        Location.Start(distance: 10);
        Host.Run(1);
        Assert.Equal(LocationStatus.Initialising, Location.Status);
        Stand(0);
        Assert.Equal((LocationStatus.Running, 54.0), (Location.Status, Location.Fix.Latitude));
        Stand(9);
        Assert.Equal(54, Location.Fix.Latitude);
        // Only two metres from the last position fed, but 11 from the last one taken, which is
        // what counts against the least distance of 10.
        Stand(11);
        Assert.Equal(54 + 11 * Metre, Location.Fix.Latitude, 1e-9);
        // Without a position the heading is still taken, and 30 seconds of silence don't end the
        // running state.
        Location.Feed(null, 90);
        Host.Run(30);
        Assert.Equal((LocationStatus.Running, 54 + 11 * Metre, 90f), (Location.Status, Location.Fix.Latitude, Location.TrueHeading));
    }

    [Theory]
    [InlineData("no permission")]
    [InlineData("switched off")]
    [InlineData("no signal")]
    public void It_fails_without(string what)
    {
        if (what == "no permission") Permissions.Set(DevicePermission.Location, PermissionState.Denied);
        if (what == "switched off") Location.EnabledByUser = false;
        Location.Start();
        Host.Run(21);
        Assert.Equal(LocationStatus.Failed, Location.Status);
    }

    private static void Stand(double metresNorth)
    {
        Location.Feed(new(54 + metresNorth * Metre, 10, 3, 5, 5, Clock.UtcNow), 0);
        Host.Run(0.1);
    }
}
