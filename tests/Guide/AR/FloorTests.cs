/*
 * Tests how the guide finds the floor from the planes it is told of, and how the coaching overlay
 * leads visitors through that. Planes are fed in by SeePlane, each a square of two by two metres
 * centred at the given distance ahead. One part checks heights through ForceToGroundPlane, FloorAt
 * and lowestGroundPlane; the other runs time and watches the overlay's events, the toasts and
 * whether plane detection is still on. Detection has to be enabled, by a call or by the time that
 * passes after SwitchOn, before planes are reported.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

public sealed class FloorTests : ArTest
{
    [Fact]
    public void The_floor_is_the_lowest_plane_seen_even_when_it_has_grown_into_another()
    {
        SwitchOn();
        // With no floor known the point comes back unchanged; later only its height is replaced.
        Assert.Equal(new Vector3(1, 2, 3), Calibration.ForceToGroundPlane(new(1, 2, 3)));
        Calibration.EnablePlaneDetection();
        int lower = 0;
        Calibration.OnLowestGroundPlaneUpdated += () => lower++;
        SeePlane(1, -1.2f);
        SeePlane(2, -1.5f);
        SeePlane(3, -1.3f);
        SeePlane(2, -1.5f);
        // Plane 2 is reported as gone, yet three planes stay known and the floor stays at -1.5.
        // Only -1.2 and then -1.5 were new lowest heights, hence two updates.
        ArDevice.TellPlanes([], [2]);
        Host.Run(0.1);

        Assert.Equal((2, 3), (lower, Calibration.detectedPlanes.Count));
        Assert.Equal(new Vector3(1, -1.5f, 3), Calibration.ForceToGroundPlane(new(1, 2, 3)));
    }

    /// <summary>A table stands on the first floor; beyond, the ground rises.</summary>
    [Theory]
    [InlineData(0.5f, -1.4f)]
    [InlineData(1.9f, -1.4f)]
    [InlineData(2.4f, -1.4f)]
    [InlineData(2.6f, -0.9f)]
    [InlineData(40, -0.2f)]
    public void The_floor_has_its_height_at_each_place(float ahead, float height)
    {
        SwitchOn();
        Assert.Null(Calibration.FloorAt(Vector3.Zero));
        Calibration.EnablePlaneDetection();
        // Planes 1 and 2 cover 0 to 2 m ahead, plane 3 covers 3 to 5 and plane 4 covers 8 to 10.
        // Where two overlap the lower one counts, so the table is passed over. In a gap the
        // nearest edge decides: 2.4 is 0.4 from plane 2 and 0.6 from plane 3, at 2.6 it is the
        // other way round. At 40 the upright plane is ignored and plane 4 is nearest.
        SeePlane(1, -0.7f);
        SeePlane(2, -1.4f);
        SeePlane(3, -0.9f, at: 4);
        SeePlane(4, -0.2f, at: 9);
        SeePlane(5, 1, ArPlaneAlignment.Vertical, at: 40);
        Assert.Equal(height, Calibration.FloorAt(new(0, 1.4f, ahead)));
    }

    [Fact]
    public void On_a_hill_the_floor_is_no_longer_the_one_at_its_foot()
    {
        SwitchOn();
        Calibration.EnablePlaneDetection();
        SeePlane(1, -1.4f);
        ArDevice.TellPose(new(new(0, 9, 60), Quaternion.Identity));
        InFrame(() => Calibration.EnablePlaneDetectionTemporarily(1));
        Host.Run(1.5);
        // The one second is over, but no floor has been found near the device up here, so
        // detection goes on.
        Assert.True(Calibration.isPlaneDetectionEnabled);
        SeePlane(2, 7.9f, at: 58);
        SeePlane(3, 7.6f, at: 61);
        // The foot of the hill is reported again and is still the lowest plane of all; it must not
        // win over 7.6, which lies close to the device.
        SeePlane(1, -1.4f);
        Host.Run(1);
        Assert.Equal((7.6f, false), (Calibration.lowestGroundPlane!.Node.Position.Y, Calibration.isPlaneDetectionEnabled));
    }

    [Fact]
    public void Coaching_stays_until_a_level_plane_is_found_and_helps_after_a_while()
    {
        SwitchOn();
        List<string> told = [];
        Coaching.OnShowOverlay += () => told.Add("shown");
        Coaching.OnHideOverlay += () => told.Add("hidden");
        Host.Run(1.9);
        Assert.False(Coaching.coachingIsActive);
        Host.Run(10.5);
        // An upright plane is no floor, so the coaching goes on and the advice still comes.
        SeePlane(1, 0.3f, ArPlaneAlignment.Vertical);
        Host.Run(3);
        Assert.Equal("Vardu.Error.FloorScan.Description", Assert.Single(Global.infoOverlay.Toasts).currentTerm);

        SeePlane(2, -1.4f);
        Host.Run(2.4);
        // The overlay stays for a moment after the floor is found: still there after 2.4 s, gone
        // after 2.9 s.
        Assert.Equal(["shown"], told);
        Host.Run(0.5);
        Assert.Equal(["shown", "hidden"], told);
        Assert.Empty(Global.infoOverlay.Toasts);
        Assert.False(Calibration.isPlaneDetectionEnabled);
    }

    [Fact]
    public void Who_watches_the_places_film_gets_no_advice_about_the_floor_until_it_is_over()
    {
        SwitchOn();
        Global.fullscreenMediaViewController.Show();
        Host.Run(16);
        Assert.Empty(Global.infoOverlay.Toasts);
        Global.fullscreenMediaViewController.Hide();
        // 16 s have passed under the film and 9 s since. The wait for the advice starts afresh
        // when the film ends, or the toast would be here by now.
        Host.Run(9);
        Assert.Empty(Global.infoOverlay.Toasts);
        Host.Run(3);
        Assert.Equal("Vardu.Error.FloorScan.Description", Assert.Single(Global.infoOverlay.Toasts).currentTerm);
    }

    [Fact]
    public void Coaching_that_is_not_needed_or_not_there_ends_quietly()
    {
        int hidden = 0;
        Coaching.OnHideOverlay += () => hidden++;
        // No station is switched on yet, so the request is ignored and raises no event.
        Coaching.ShowARCoachingOverlay(showOverlay: true, triggerEvents: true);
        Assert.False(Coaching.coachingIsActive);
        SwitchOn();
        Coaching.ShowARCoachingOverlay(showOverlay: false, triggerEvents: true);
        Assert.Equal(0, hidden);
        Calibration.EnablePlaneDetection();
        SeePlane(1, -1.4f);
        // The floor is already known: nothing is shown, but the hidden event still comes, so that
        // whoever waits for the end of the coaching can go on.
        Coaching.ShowARCoachingOverlay(showOverlay: true, triggerEvents: true);
        Assert.Equal((1, false), (hidden, Coaching.coachingIsActive));
    }

    [Fact]
    public void What_an_earlier_visit_has_left_pending_does_not_disturb_the_next_one()
    {
        SwitchOn();
        FindFloor();
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        Host.Run(0.5);
        Assert.True(Calibration.isPlaneDetectionEnabled);
        // Left while detection is still on after the print. A switch-off still pending from this
        // visit would strike in the next one, which needs detection to find its own floor.
        Global.stationVisit.Leave();

        SwitchOn("105");
        Host.Run(2.2);
        Assert.True(Calibration.isPlaneDetectionEnabled);
        Host.Run(6);
        Assert.True(Calibration.isPlaneDetectionEnabled && Coaching.coachingIsActive);
        SeePlane(5, -1.4f);
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrating(), 5));
    }

    [Fact]
    public void A_shadow_is_darker_than_the_ground_by_day_and_by_night()
    {
        SwitchOn();
        var shadows = Scenes.FindNode("Ground Shadows")!.Get<MeshRenderer>()!.SharedMaterial!;
        List<Colour> shades = [];
        foreach (float brightness in (float[])[0.8f, 0.1f])
        {
            ArDevice.TellFrame(new ArFrame { Time = Clock.Time, Light = new() { Brightness = brightness } });
            // The shade is read 2.6 s after the light has changed, from the one shared material,
            // so both values come from the same object.
            Host.Run(2.6);
            shades.Add(shadows.MainColour);
        }
        Assert.Equal((1, true, true), (shades[0].A, shades[1].A < 0.2f, shades[1].B < 0.1f));
    }
}
