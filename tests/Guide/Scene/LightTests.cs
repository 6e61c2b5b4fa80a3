/*
 * Checks where a scene's light comes from: the sun, a fixed direction from above, or the host of a
 * group. It also checks how shadows, the tint of pictures and the warning about darkness follow.
 * Outside feeds place, heading and moment, then the clock runs on until the light has followed.
 * Tests that change the scene record by hand call UpdateLightFromCurrentShadowType themselves to
 * have it applied.
 */
using System.Numerics;

namespace Lumavo.Tests.Scene;

public sealed class LightTests() : ArTest(seesCamera: true)
{
    private static readonly DateTime Noon = new(2026, 6, 21, 11, 15, 0, DateTimeKind.Utc), Evening = Noon.AddHours(8), Midnight = Noon.AddHours(12);

    /// <summary>
    /// The way the light shines, not where it stands: Y is negative when it comes from above.
    /// </summary>
    private static Vector3 Light => Global.sceneLightManager.GetLight().Node.Forward;

    /// <summary>The compass says where the camera looks; its own axes begin anywhere.</summary>
    [Theory]
    [InlineData(0), InlineData(75), InlineData(300)]
    public void At_noon_shadows_fall_to_the_north_wherever_the_visitor_looked_first(float heading)
    {
        Outside(Noon, heading);
        ArriveAtStation();
        Host.Run(12);
        // The axes begin with the camera's first look, so at a heading of 75 north lies at -75.
        // Angles.Difference takes care of full turns, since -300 and 60 are the same way.
        float shadow = MathF.Atan2(Light.X, Light.Z) * 180 / MathF.PI;
        Assert.InRange(Angles.Difference(-heading, shadow), -5, 5);
        // The sun stands about 59° high at this place and moment, and sin 59° ≈ 0.86 is the
        // downward part.
        Assert.InRange(-Light.Y, 0.8f, 0.9f);
    }

    [Fact]
    public void Light_comes_from_above_indoors_and_while_the_sun_is_low()
    {
        Outside(Noon, 0);
        ArriveAtStation();
        Host.Run(1);
        var sun = Light;
        Global.contentManager.currentScene!.indoorShadows = true;
        Global.sceneLightManager.UpdateLightFromCurrentShadowType();
        var above = Light;
        // About 15° from straight down, as cos 15° ≈ 0.966.
        Assert.InRange(-above.Y, 0.96f, 0.97f);
        Global.contentManager.currentScene.indoorShadows = false;
        Global.sceneLightManager.UpdateLightFromCurrentShadowType();
        Assert.InRange(Vector3.Distance(sun, Light), 0, 0.05f);
        Outside(Evening, 0);
        Host.Run(11);
        // Eight hours after noon the sun is only about 3° high. Exact equality shows that the
        // indoor light is used again, not a similar one.
        Assert.Equal(above, Light);
    }

    [Fact]
    public void Its_author_says_whether_a_scene_throws_shadows()
    {
        Outside(Noon, 0);
        ArriveAtStation();
        var scene = Global.contentManager.currentScene!;
        Throw(false);
        // The strength must still be 0 after the light has been kept up to date for a while;
        // switching shadows on counts at once.
        Host.Run(11);
        Assert.Equal(0, Global.sceneLightManager.GetLight().ShadowStrength);
        Throw(true);
        Assert.True(Global.sceneLightManager.GetLight().ShadowStrength > 0);

        void Throw(bool shadows)
        {
            scene.shadowsEnabled = shadows;
            Global.sceneLightManager.UpdateLightFromCurrentShadowType();
        }
    }

    [Fact]
    public void A_picture_that_its_author_adds_at_night_is_no_brighter_than_the_others()
    {
        ArriveAtStation();
        Assert.True(Host.RunUntil(() => Global.arSceneManager.areARscenesInitialized, 20), "The scene was not placed.");
        ArDevice.TellFrame(new ArFrame { Time = Clock.Time, Light = new() { Brightness = 0.1f } });
        var added = Await(Global.arSceneManager.PlaceSceneObject(new() { objectID = "new", imagePath = "pictures/herring" }))!;
        Assert.Equal(LightEstimation.OnPictures, added.Find<SpriteRenderer>()!.Material!.GetColour("_TintColor").R);
        // Without this the test would also pass if nothing had been dimmed at all.
        Assert.InRange(LightEstimation.OnPictures, 0, 0.6f);
    }

    [Fact]
    public void Who_follows_a_host_has_the_hosts_light()
    {
        Outside(Noon, 0);
        ArriveAtStation();
        var group = new PlayedGroup();
        Global.networkManager = new Node("Group").Add(group);
        group.StartService().Forget();
        Host.Run(0.1);
        group.ChooseHost("anna");
        Shine("anna", new(0, -1, 1));
        // The host sends the direction in the axes of the objects origin, so it is turned into
        // world axes before comparing.
        var hosts = Vector3.Transform(Vector3.Normalize(new Vector3(0, -1, 1)), Global.objectsOrigin.Rotation);
        Assert.InRange(Vector3.Distance(hosts, Light), 0, 0.001f);
        // Ben is not the host, and the noon sun goes on being fed: neither may move the light in
        // these 11 s.
        Shine("ben", new(1, -1, 0));
        Host.Run(11);
        Assert.InRange(Vector3.Distance(hosts, Light), 0, 0.001f);

        void Shine(string user, Vector3 way)
        {
            group.Tell(user, NetTypes.State, more =>
            {
                more.Add(NetTypes.MainLightSync);
                more.Add(way.X);
                more.Add(way.Y);
                more.Add(way.Z);
            });
            Host.Run(0.5);
        }
    }

    [Fact]
    public void A_word_says_when_it_gets_dark_but_only_once_the_place_is_found()
    {
        Outside(Midnight, 0);
        Host.Run(4);
        SwitchOn();
        Host.Run(5);
        Assert.False(IsWarned());
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrating(), 10));
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        Assert.True(Host.RunUntil(IsWarned, 5));

        static bool IsWarned() => Global.infoOverlay.Toasts.Any(toast => toast.currentTerm == "Popup.TooDark");
    }

    /// <summary>
    /// The last case gives 360 and not 0, so do not count on a result below 360.
    /// </summary>
    [Theory]
    [InlineData(-30, 330), InlineData(370, 10), InlineData(-360, 360)]
    public void Angles_come_round(float angle, float normal) => Assert.Equal(normal, SunController.NormalizeAngle(angle));

    private static void Outside(DateTime moment, float heading)
    {
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        Engine.Location.Start();
        Engine.Location.Feed(new(54.61, 10.95, 3, 4, 4, Clock.UtcNow), heading, moment);
    }
}
