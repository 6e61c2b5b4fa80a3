/*
 * Tests the layers shown over the camera's picture until the station is calibrated: the paged
 * tutorial, the scan overlay for the board, and the toasts about a blind camera or a missing
 * floor. The tests drive them by time, by planes and prints, and by direct calls to the tutorial.
 * Much depends on order, since the scan overlay waits for the floor and the toasts give way to the
 * tutorial.
 */
using System.Numerics;

namespace Lumavo.Tests.AR;

/// <summary>What lies over the camera's picture while floor and board are looked for.</summary>
public sealed class OverlayTests : ArTest
{
    /// <summary>
    /// Searched among inactive nodes too, as the tutorial may be hidden when a test asks for it.
    /// </summary>
    private static CalibrationTutorial Tutorial => Scenes.Find<CalibrationTutorial>(includeInactive: true)!;

    [Theory]
    [InlineData(CalibrationMode.ImageMarker, 2)]
    [InlineData(CalibrationMode.FreePlacement, 1)]
    public void The_tutorial_counts_as_read_a_moment_after_its_last_page(CalibrationMode mode, int pages)
    {
        SwitchOn(change: station => station.calibrationMode = mode);
        InFrame(Tutorial.FadeIn);
        for (int page = 1; page <= pages; page++)
        {
            Host.Run(0.6);
            Assert.True(CalibrationTutorial.IsCalibrationTutorialActive);
            InFrame(Tutorial.GoToNextOrHide);
        }
        // The tutorial still counts as active 1.4 s after the last page and no longer after 1.6 s.
        // Leaving the station, further down, ends it without that delay.
        Host.Run(1.4);
        Assert.True(CalibrationTutorial.IsCalibrationTutorialActive);
        Host.Run(0.2);
        Assert.False(CalibrationTutorial.IsCalibrationTutorialActive);

        InFrame(Tutorial.FadeIn);
        InFrame(() => Global.stationVisit.Leave());
        Assert.False(CalibrationTutorial.IsCalibrationTutorialActive);
    }

    [Fact]
    public void The_scan_overlay_waits_for_the_floor_and_goes_with_the_found_print()
    {
        SwitchOn();
        var overlay = Global.markerTutorialController;
        int shown = 0;
        MarkerTutorialController.OnShowScanTutorial += () => shown++;
        Host.Run(2.1);
        overlay.ShowScanTutorial(true);
        overlay.ShowScanTutorial(true);
        // Both requests come before a floor is known. They are remembered, not added up: once the
        // floor is there the overlay is shown once.
        Assert.False(overlay.isShown);

        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrating(), 10));
        Assert.Equal((true, 1), (overlay.isShown, shown));
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        // The event is raised on hiding as well, so the count is 2 while the overlay is gone.
        Assert.Equal((false, 2), (overlay.isShown, shown));
    }

    [Fact]
    public void A_covered_camera_is_told_of_until_it_sees_again()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        SwitchOn();
        Host.Run(5);
        Assert.False(IsTold());
        InFrame(() => ArDevice.TellState(ArRunState.Initialising, ArTrackingState.Limited));
        Host.Run(2);
        // A short loss of tracking is passed over; the toast comes between 2 and 4 s after it.
        Assert.False(IsTold());
        Host.Run(2);
        Assert.True(IsTold());
        InFrame(() => ArDevice.TellState(ArRunState.Tracking, ArTrackingState.Tracking));
        Host.Run(1);
        Assert.False(IsTold());

        static bool IsTold() => Global.infoOverlay.Toasts.Any(toast => toast.currentTerm == "Toast.CameraBlind");
    }

    [Fact]
    public void A_board_found_before_the_floor_scan_has_ended_needs_no_scan_overlay()
    {
        SwitchOn();
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        // Makes the guide look for the board while the coaching over the floor is still up, so
        // both are active at once.
        InFrame(Global.databaseManager.TriggerDatabaseChangedEvent);
        Host.Run(0.1);
        Assert.True(Coaching.coachingIsActive && Calibration.IsCalibrating());
        SeePrint(new(0, 0, 1), Quaternion.Identity);
        Host.Run(4);
        Assert.Equal((true, false, false), (Calibration.IsCalibrated(), Coaching.coachingIsActive, Global.markerTutorialController.isShown));
    }

    [Fact]
    public void No_hint_lies_on_the_help()
    {
        SwitchOn();
        Host.Run(2.1);
        InFrame(Tutorial.FadeIn);
        // Over 12 s without a floor would bring the advice, but the open tutorial holds it back;
        // opened again later, it also removes a toast already there.
        Host.Run(10.2);
        Assert.Empty(Global.infoOverlay.Toasts);
        InFrame(Tutorial.Reset);
        Host.Run(10);
        Assert.Contains(Global.infoOverlay.Toasts, toast => toast.currentTerm == "Vardu.Error.FloorScan.Description");
        InFrame(Tutorial.FadeIn);
        Host.Run(1);
        Assert.Empty(Global.infoOverlay.Toasts);
    }
}
