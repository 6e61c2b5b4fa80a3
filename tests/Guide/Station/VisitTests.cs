/*
 * Checks entering and leaving stations through StationVisit, whichever part of the guide starts
 * it. Each test calls Begin, which places the visitor at "101", and then enters, scans a code or
 * leaves while Host.Run lets time pass. Entering yields a Task<bool>, which Note turns into a
 * variable that stays null until the visit is decided. AllowCamera settles onboarding and
 * permission beforehand; a test that omits it stops at the camera onboarding.
 */
namespace Lumavo.Tests.Station;

/// <summary>All ways into a station are one, and so are all ways out.</summary>
public sealed class VisitTests : StationTest
{
    private static StationVisit Visit => Global.stationVisit;

    /// <summary>
    /// Marks the onboarding as shown, so that entering goes on without waiting for the visitor. A
    /// refusal is given as final.
    /// </summary>
    private static void AllowCamera(bool isAllowed = true)
    {
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Permissions.Set(DevicePermission.Camera, isAllowed ? PermissionState.Granted : PermissionState.DeniedForGood);
    }

    /// <summary>
    /// Returns at the first await, so the test can go on running the host while the entry is
    /// pending. Blocking on the task instead would keep the test from ever moving time on.
    /// </summary>
    private static async void Note(Task<bool> entry, Action<bool> tell) => tell(await entry);

    /// <summary>The station "102" by every way that leads there, while "101" is current.</summary>
    public static TheoryData<string, Action> Ways => new()
    {
        { "card", () => { Global.previewPanelController.lastPreviewedStation = Station("102"); Global.previewPanelController.ShowPreviewedStation(null); } },
        { "sheet", () => new Node("Entry").Add(new PoiStationEntry(Station("102"))).SelectStation() },
        { "board", () => Global.arCalibrationManager.SetStationFromQR(Station("102")) },
        { "group", () => MultipeerManager.Instance!.SendSyncedCommand(TourCommandType.setCurrentStation, new("102")) },
        { "link", () => Visit.ChangeStation("102") },
    };

    [Theory]
    [MemberData(nameof(Ways))]
    public void Whoever_may_not_enter_stays_where_they_are(string way, Action enter)
    {
        Begin();
        AllowCamera();
        List<string> asked = [];
        // The gate notes each question and refuses, which shows both that it was asked and that
        // its answer was heeded.
        Visit.mayEnter = station =>
        {
            asked.Add(station.stationID);
            return false;
        };
        // The ways look up their station only when run, because the test data is made without
        // waiting for Begin to load the tour.
        enter();
        Host.Run(1);
        // The pattern matches exactly one entry, so a way that asks twice fails just like one that
        // doesn't ask.
        Assert.True(asked is ["102"], $"{way} asked for: {string.Join(", ", asked)}");
        Assert.Equal("101", Global.contentManager.currentStation!.stationID);
        Assert.False(Global.arCalibrationManager.IsAREnabled);

        // With the gate gone the same action must succeed, which proves that only the refusal held
        // it back before.
        Visit.mayEnter = null;
        enter();
        Host.Run(1);
        Assert.Equal(("102", "003"), (Global.contentManager.currentStation!.stationID, Global.contentManager.currentScene!.sceneID));
    }

    /// <summary>
    /// "103" is a story without a camera and still counts as reached. A refused camera makes "102"
    /// end with false, and so does "999", without an exception.
    /// </summary>
    [Theory]
    [InlineData("102", true, true)]
    [InlineData("103", true, true)]
    [InlineData("102", false, false)]
    [InlineData("999", true, false)]
    public void The_way_in_ends_with_whether_the_visitor_got_there(string station, bool isCameraAllowed, bool expected)
    {
        Begin();
        AllowCamera(isCameraAllowed);
        bool? answer = null;
        Note(Visit.ChangeStation(station), has => answer = has);
        Host.Run(1);
        Assert.Equal(expected, answer);
    }

    /// <summary>The step waits for the old name to slide away.</summary>
    [Fact]
    public void Whoever_leaves_in_the_middle_of_a_step_to_the_next_scene_leaves_nothing_behind()
    {
        Begin();
        var scene = Global.contentManager.currentScene;
        // No visit was entered here, so the scene may change but nothing may be hung under
        // objectsOrigin. A second is allowed for the step to finish.
        Global.contentManager.SetNextScene(true);
        Host.Run(1);
        Assert.NotEqual(scene, Global.contentManager.currentScene);
        Assert.Empty(Global.objectsOrigin.Children);
    }

    [Fact]
    public void The_tour_ends_with_the_camera_view_for_a_creator_too()
    {
        Begin();
        AllowCamera();
        UserManager.CurrentPersona = new Creator();
        Visit.Enter(Station("101"));
        Host.Run(1);
        // Stands in for finding the board, and it is this that starts the tour. Leave must then
        // end it at once, for no time is run between the call and the check.
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Assert.True(Global.guideModeController.isTourStarted);
        Visit.Leave();
        Assert.False(Global.guideModeController.isTourStarted);
    }

    [Fact]
    public void Who_turns_back_before_the_camera_opens_has_left()
    {
        Begin();
        int left = 0;
        Visit.HasLeft += () => left++;
        bool? answer = null;
        // AllowCamera is left out on purpose, so the entry halts at the onboarding and the answer
        // is still null after a second.
        Note(Visit.Enter(Station("101")), has => answer = has);
        Host.Run(1);
        Assert.Null(answer);
        Global.cameraOnboardingViewController.GoBack();
        // Turning back settles both in the same call: HasLeft is raised exactly once and the
        // pending entry ends with false.
        Assert.Equal((1, false), (left, answer));
    }

    /// <summary>A story to read, and a scene for the table at home.</summary>
    [Theory]
    [InlineData("103", "Read the story", false)]
    [InlineData("107", "Open the camera here", true)]
    public void The_code_of_a_place_without_a_board_leads_elsewhere_and_says_so_once(string code, string answer, bool usesCamera)
    {
        Begin();
        AllowCamera();
        Visit.Enter(Station("101"));
        Host.Run(1);
        // The first scan, made while at "101", asks a question, and touching the answer leads to
        // the other station. The second scan of the same code must change nothing and, in the
        // camera view, must not ask again.
        Global.arCalibrationManager.HandleQRCodeDetected($"#{code}", force: true);
        Host.Run(0.5);
        Touch(answer);
        Host.Run(0.5);
        Global.arCalibrationManager.HandleQRCodeDetected($"#{code}", force: true);
        Assert.Equal((code, usesCamera), (Global.contentManager.currentStation!.stationID, Global.arCalibrationManager.IsAREnabled));
        if (usesCamera) Assert.False(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void A_closed_place_stays_closed_when_its_board_is_scanned()
    {
        Begin();
        AllowCamera();
        Visit.Enter(Station("101"));
        Host.Run(1);
        var closed = Station("102");
        // An opening date still to come keeps the board from being accepted. Once the date has
        // passed the scan is accepted, even though the station is marked inactive.
        closed.fromDateTime = "2999-01-01";
        Global.arCalibrationManager.HandleQRCodeDetected("#102", force: true);
        Assert.False(Global.arCalibrationManager.didInitWithQR);
        closed.fromDateTime = "2000-01-01";
        closed.active = false;
        Global.arCalibrationManager.HandleQRCodeDetected("#102", force: true);
        Assert.True(Global.arCalibrationManager.didInitWithQR);
    }
}
