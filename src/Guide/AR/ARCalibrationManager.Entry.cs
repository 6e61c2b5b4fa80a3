/*
 * Carries the visitor into AR and out again. StartAR lets one start through and shows the
 * onboarding where it is needed; OnCameraOnboardingFinished gets the scenes under way and sets
 * IsAREnabled. EnableAR readies the rig and goes on to LookAround, if need be after the lobby, to
 * ask for the floor. The coaching overlay then sets the pace: while it shows, planes are searched,
 * and when it hides, ChooseMethod is queued until the scenes are placed. DisableAR stops what is
 * pending before it takes scenes and rig away.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR;

// The way in, from the camera's permission to the floor, and the way out.
public sealed partial class ARCalibrationManager
{
    /// <summary>Camera onboarding and permission first, then AR; once per camera start. Whoever enters a station asks <see cref="StationVisit"/>.</summary>
    public void StartAR()
    {
        var location = Global.currentLocationManager;
        if (location.isCameraUIStarted) return;
        // Set before the onboarding, so a second call during it returns above. LeaveLocation
        // clears it, and without that AR couldn't be started again.
        location.isCameraUIStarted = true;
        location.arWasClosedManually = false;

        var onboarding = Global.cameraOnboardingViewController;
        if (onboarding.CheckIfCameraOnboardingNeedsToBeShown()) onboarding.Show();
        else onboarding.OnCameraOnboardingDone();
    }

    /// <summary>Content starts loading while the visitor still looks for the floor.</summary>
    public void OnCameraOnboardingFinished()
    {
        if (Station is not null) PlaceScenes();
        IsAREnabled = true;
        if (Station is not { } station) return;
        Global.firebaseHandler.EnteredARForStationAnalytics(station.stationID);
        Global.firebaseHandler.LocationAnalytics();
    }

    /// <summary>A group that still gathers has time; nobody looks for the floor meanwhile.</summary>
    private static bool IsHeldByLobby => Global.multiUserViewController is { HoldsEntry: true } && Station is { useMultiUser: true } && !IsFreePlacement;

    /// <summary>Runs while <see cref="IsAREnabled"/> still reads false.</summary>
    private void EnableAR()
    {
        Global.infoOverlay.RemoveAllToasts();
        if (Global.uiAudioListener.Exists()) Global.uiAudioListener.Enabled = false;

        // A rig that is still there is used again. A new one is created inactive and stored in
        // Global before its root wakes, so what starts with it can already find it there.
        var rig = Global.arSetupManager.OrNull() ?? (Settings.ARSetupTemplate ?? ArRig.Template).Create<ARSetupManager>(active: false);
        Global.arSetupManager = rig;
        rig.Node.Root.Active = true;
        ShowBackground(false);
        if (IsHeldByLobby) StartRoutine(LookAroundAfterLobby());
        else LookAround();
    }

    /// <summary>
    /// Looks once per frame. DisableAR stops the routine, so a visitor who leaves during the wait
    /// doesn't get the camera view afterwards.
    /// </summary>
    private IEnumerator LookAroundAfterLobby()
    {
        while (IsHeldByLobby) yield return null;
        LookAround();
    }

    private void LookAround()
    {
        Global.multiUserViewController?.Close();
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        // Must be paired with the removal in DisableAR, or the next entry would be subscribed
        // twice.
        OnTrackingStabilized += RememberStableTracking;
        AskForFloor();
        Global.cameraViewController.Show();
    }

    private void DisableAR()
    {
        // Routines and pending callbacks go first, so none of them can begin a method while the
        // scenes are being deleted.
        StopAllRoutines();
        DropLeftOvers();
        Global.arSceneManager.DeleteAllScenes();
        Global.imageManager.ClearFullImageCaches();
        isARTrackingStable = false;
        LeaveLocation();
        Global.guidingSplineManager.FadeOutSplineFromTargetToCamera(null);

        ForgetPlanes();
        (Global.objectsOrigin.Position, Global.objectsOrigin.Rotation) = (Vector3.Zero, Quaternion.Identity);
        DisableQRDetection();
        EndMethods();
        Global.arCoachingOverlay.ShowARCoachingOverlay(showOverlay: false, triggerEvents: false);
        ShowImageMarkerTutorial(false);
        _isCalibrated = false;
        Global.cameraViewController.Hide();
        Global.loadingScreen.HideOrAbortTimeout();
        OnTrackingStabilized -= RememberStableTracking;

        // The rig goes only after the methods have ended. With the reference cleared, the next
        // EnableAR creates a new one.
        if (Rig.Exists()) Rig.Node.Root.Destroy();
        Global.arSetupManager = null;
        ShowBackground(true);
        if (Global.uiAudioListener.Exists()) Global.uiAudioListener.Enabled = !Settings.IsHosted;

        Global.guideModeController.EndTour();
        UploadDownloadManager.GetCMSHandler()?.Bundles.CloseAll();
        Resources.FreeUnused().Forget();
    }

    private static void LeaveLocation()
    {
        var location = Global.currentLocationManager;
        location.isCameraUIStarted = location.updateLocationUsingAR = false;
        location.didApplyWorldmap = location.didTryDownloadingWorldmapForCurrentScene = false;
    }

    private static void AskForFloor()
    {
        var coaching = Global.arCoachingOverlay;
        coaching.Goal = CoachingGoal.HorizontalPlane;
        coaching.ScheduleCheckForActivation();
    }

    private static void ShowBackground(bool show)
    {
        if (Global.stationVisit.backgroundCamera.OrNull() is { } background) background.Node.Active = show;
    }

    private void OnCoachingShown()
    {
        // The floor is being sought again, so an unfinished attempt is dropped. An alignment that
        // already holds stays as it is.
        DropDetectionEnd();
        EnablePlaneDetection();
        if (IsCalibrated()) return;
        EndMethods();
        ShowImageMarkerTutorial(false);
    }

    private void OnCoachingHidden()
    {
        // Free placement keeps its plane detection running.
        if (!IsFreePlacement) DisablePlaneDetection(keepInited: true);
        WhenPlaced(ChooseMethod);
    }

    /// <summary>What an entry has left pending must not touch the next one.</summary>
    private void DropLeftOvers()
    {
        restart?.Abort();
        choice?.Abort();
        hint?.Abort();
        DropDetectionEnd();
        OnLowestGroundPlaneUpdated -= Restart;
        // The loading screen is put away here only if an action was waiting, since WhenPlaced is
        // what schedules it for one.
        if (whenPlaced is not null) Global.loadingScreen.HideOrAbortTimeout();
        whenPlaced = null;
    }
}
