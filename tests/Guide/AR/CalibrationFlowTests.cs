/*
 * Follows a station from switching the camera on, through finding the floor, to aligning its
 * content by a printed board. SwitchOn, FindFloor, SeePlane and SeePrint feed the device in that
 * order, and a test breaks off or disturbs the sequence at the point it is about. Calibration,
 * AppStatus and Global hold the state that is checked. Besides the plain path, the tests cover
 * cancelling, tools opened midway, unsupported modes, changed data, occlusion, late scenes and
 * loss of focus.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

public sealed class CalibrationFlowTests : ArTest
{
    /// <summary>A print faces along its +y; its top is +z.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(130, 0)]
    [InlineData(-40, 12)]
    public void The_origin_takes_the_prints_place_and_heading_but_stands_upright(float heading, float tilt)
    {
        SwitchOn();
        FindFloor();
        var facing = Angles.ToRotation(0, heading, 0);
        // A pitch of -90° stands the print up like a poster; with a tilt of 12 it becomes -78°, a
        // print that leans. The heading is applied around that, so it stays a turn about the
        // vertical.
        SeePrint(new(1, 0.2f, 3), facing * Angles.ToRotation(tilt - 90, 0, 0));

        Assert.True(Calibration.IsCalibrated());
        Assert.NotEqual(AppStatus.ARState.init, AppStatus.Instance!.arState);
        Assert.Equal(1, Preferences.GetInt("visited_101"));
        var origin = Global.objectsOrigin;
        Assert.Equal(new Vector3(1, 0.2f, 3), origin.Position);
        // An up axis with Y near 1 shows that the lean was dropped, and a dot product near 1 below
        // shows that the heading was kept.
        Assert.InRange(origin.Up.Y, 0.9999f, 1.0001f);
        Assert.InRange(Vector3.Dot(origin.Forward, Vector3.Transform(Vector3.UnitZ, facing)), 0.9999f, 1.0001f);
    }

    [Fact]
    public void A_method_answers_once_and_only_while_it_runs()
    {
        SwitchOn();
        List<CalibrationData> answers = [];
        var method = Scenes.Find<MarkerCalibration>()!;
        // Ending before anything has begun must give no answer, and neither must the second of the
        // two ends below. Only one Canceled may be in the list.
        method.EndCalibration();
        method.BeginCalibration(answers.Add);
        method.EndCalibration();
        method.EndCalibration();
        Assert.Equal([new(CalibrationResults.Canceled, Vector3.Zero, Quaternion.Identity)], answers);

        method.BeginCalibration(answers.Add);
        SeePrint(Vector3.One, Quaternion.Identity);
        // The method has already answered with Success, so ending it now must not add a Canceled.
        method.EndCalibration();
        Assert.Equal([CalibrationResults.Canceled, CalibrationResults.Success], answers.Select(answer => answer.results));
    }

    [Fact]
    public void An_author_who_looks_for_the_place_anew_is_not_told_that_its_scene_is_there()
    {
        ArriveAtStation();
        Host.Run(1);
        Assert.Equal(AppStatus.ARState.directingToScene, AppStatus.Instance!.arState);
        // The scene is hidden but not deleted, so it still exists when the tools open. Their
        // opening must not pass for an arrival and move the state on from init.
        InFrame(() => Calibration.ResetARCalibration(focusLost: true, deleteScenes: false, hideScene: true));
        Global.editToolbar.Show(true);
        Host.Run(0.5);
        Assert.Equal((false, AppStatus.ARState.init), (Calibration.IsCalibrated(), AppStatus.Instance.arState));
    }

    [Fact]
    public void An_author_who_puts_the_tools_away_while_the_floor_is_sought_still_finds_it()
    {
        SwitchOn();
        Host.Run(2.5);
        // Both happen in separate frames before any plane is seen, so that the tools really come
        // and go while the search is running.
        InFrame(() => Global.editToolbar.Show(true));
        InFrame(() => Global.editToolbar.Show(false));
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrating(), 10), "No board is looked for.");
    }

    [Theory]
    [InlineData(CalibrationMode.CloudAnchor)]
    [InlineData(CalibrationMode.Geospatial)]
    public void A_station_that_needs_another_way_of_aligning_says_so_and_leads_back(CalibrationMode mode)
    {
        SwitchOn(change: station => station.calibrationMode = mode);
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        Host.Run(4);
        Assert.Equal(AppStatus.AppUIState.AR, AppStatus.Instance!.appUIState);
        // The last button of the popup is the one that leads back to the map.
        var button = Global.genericPopup.Node.FindAll<Button>().Last();
        Pointer.Click(button.Node);
        Host.Run(1);
        Assert.Equal((AppStatus.AppUIState.map, false), (AppStatus.Instance.appUIState, Calibration.IsAREnabled));
    }

    [Fact]
    public void A_new_tour_is_placed_and_aligned_without_leaving_the_camera()
    {
        SwitchOn();
        FindFloor();
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        Host.Run(6);
        // The event must drop the alignment at once, as the next line checks without running a
        // frame. The scenes are then set up again and the board is looked for anew.
        Global.databaseManager.TriggerDatabaseChangedEvent();
        Assert.False(Calibration.IsCalibrated());
        Assert.True(Host.RunUntil(() => Global.arSceneManager.areARscenesInitialized && Calibration.IsCalibrating(), 10));
        // The board has moved from z = 1 to z = 2, so an origin left over from the first alignment
        // would be noticed.
        SeePrint(new(0, 0, 2), Quaternion.Identity);
        Assert.Equal((true, 2), (Calibration.IsCalibrated(), Global.objectsOrigin.Position.Z));
    }

    [Fact]
    public void Walls_hide_content_once_it_stands_unless_the_edition_forbids_it()
    {
        SwitchOn();
        FindFloor();
        var occlusion = Global.arSetupManager!.arCameraOcclusion;
        // Depth isn't asked of the device until the content has been aligned.
        Assert.False(ArDevice.Wishes.Depth);
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        Host.Run(0.1);
        Assert.True(occlusion.isEnvOcclusionEnabled && ArDevice.Wishes.Depth);
        // The setting stops an unforced request only; with force the occlusion comes on in spite
        // of it.
        Global.settings.allowEnvironmentOcclusion = false;
        occlusion.EnableEnvironmentOcclusion(force: false);
        Assert.False(occlusion.isEnvOcclusionEnabled || ArDevice.Wishes.Depth);
        occlusion.EnableEnvironmentOcclusion(force: true);
        // Under this project name, disabling must leave the wish for depth in place.
        Global.settings.projectName = "Mavren";
        occlusion.DisableEnvironmentOcclusion();
        Assert.True(ArDevice.Wishes.Depth);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void A_scene_still_on_its_way_when_the_floor_is_found_is_waited_for_in_silence(bool givesUp)
    {
        SwitchOn();
        Host.Run(2.5);
        // Taking the flag back before the floor appears imitates a scene that isn't ready, which
        // brings up the loading screen with the sound off.
        Global.arSceneManager.areARscenesInitialized = false;
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => Global.loadingScreen.isVisible, 10));
        Assert.Equal(0, Engine.Audio.MasterVolume);

        if (givesUp) Touch("Button.x");
        else Timers.NextFrame(Global.arSceneManager.InitializeContentForCurrentScene);
        // Calibrating must differ from givesUp: who waits goes on to look for the board, who
        // closes the loading screen doesn't. The sound comes back in both cases, but the camera
        // stays on only for the one who waits.
        Assert.True(Host.RunUntil(() => !Global.loadingScreen.isVisible && Calibration.IsCalibrating() != givesUp, 10));
        Assert.Equal((1, !givesUp), (Engine.Audio.MasterVolume, Calibration.IsAREnabled));
    }

    [Fact]
    public void In_the_background_the_camera_is_off()
    {
        SwitchOn();
        Host.Run(1);
        App.SetFocus(false);
        Host.Run(0.1);
        Assert.False(Calibration.IsAREnabled);
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance!.appUIState);
    }
}
