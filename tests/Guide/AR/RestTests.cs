/*
 * Checks that the camera view sets full brightness, goes dark once the phone has hung down for a
 * while, and gives back the earlier brightness on leaving.
 */
namespace Lumavo.Tests.AR;

public sealed class RestTests() : ArTest(seesCamera: true)
{
    [Fact]
    public void The_screen_shines_in_the_camera_view_goes_dark_while_the_phone_hangs_and_is_as_before_afterwards()
    {
        Sensors.Brightness = 0.4f;
        SwitchOn();
        Assert.Equal(1, Sensors.Brightness);
        Sensors.Acceleration = new(0, 1, -0.3f);
        Host.Run(0.9);
        Assert.Equal(1, Sensors.Brightness);
        Host.Run(2.1);
        Assert.Equal(0, Sensors.Brightness);
        Sensors.Acceleration = new(0, -1, 0);
        Host.Run(1.1);
        Assert.Equal(1, Sensors.Brightness);

        // A brightness changed during the visit replaces the 0.4 from before it.
        Sensors.Brightness = 0.5f;
        Sensors.Acceleration = new(0, 1, -0.3f);
        Host.Run(3);
        InFrame(() => Global.stationVisit.Leave());
        Assert.Equal(0.5f, Sensors.Brightness);
    }
}
