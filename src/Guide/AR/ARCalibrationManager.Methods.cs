/*
 * Chooses how a station's content is aligned and applies the result. ChooseMethod and Restart lead
 * to StartMethod, which picks by the station's mode; methods start through Begin, which ends the
 * others first and passes a success to TakeOrigin. That moves the shared objectsOrigin and raises
 * OnCalibrationSuccess. ResetARCalibration clears the state and schedules Restart, while
 * FakeARCalibration reports success without a method. Two fields guard against late callbacks:
 * attempt marks outdated answers, and whenPlaced holds the one action that waits for the scenes.
 */
namespace Lumavo.AR;

// Which way the station's content is aligned, and what comes of it.
public sealed partial class ARCalibrationManager
{
    private const double LookAgainForTutorial = 0.5;
    private const float LoadingPatience = 1.5f;

    private Timer? choice, restart;

    /// <summary>Goes on once the scenes are placed.</summary>
    private Action? whenPlaced;

    /// <summary>Answers to older attempts no longer count.</summary>
    private int attempt;

    public void DoMarkerCalibration()
    {
        Logger.LogToConsole("DoMarkerCalibration");
        Begin(marker);
    }

    public void DoCloudAnchorCalibration() => Begin(cloudAnchor);

    public void DoGeospatialCalibration() => Begin(geospatial);

    public void StartHomeModeCalibration() => Begin(freePlacement);

    /// <summary>Nobody need open the camera for a station whose content can't be put in its place.</summary>
    public static bool LacksMethodFor(StationRecord station) => station.calibrationMode switch
    {
        CalibrationMode.FreePlacement => false,
        CalibrationMode.CloudAnchor when !CloudAnchorCalibration.HasAnchors(station) && !CloudAnchorCalibration.MayLeaveAnchors => true,
        _ when UseCloudAnchorsForStation(station) => false,
        // No device here can match them.
        _ when Settings.useWorldmapsForCalibration => true,
        CalibrationMode.ImageMarker => false,
        _ => Settings.useMarkersForCalibration,
    };

    /// <summary>Looks for the station's code and print, or stops looking.</summary>
    public void ShowImageMarkerTutorial(bool show)
    {
        var tutorial = Global.markerTutorialController;
        if (!show)
        {
            // Hiding ends the marker method alone. Resetting _isCalibrating and outdating its
            // answer is left to EndMethods.
            tutorial.ShowScanTutorial(false);
            marker.EndCalibration();
            return;
        }
        // A running attempt or a print already found must not be started over.
        if (_isCalibrating || didInitWithMarker) return;
        tutorial.ShowScanTutorial(true);
        if (Settings.useQRMarkersForStationDetection) HintLater();
        // With codes in use, the print isn't searched until a code has been read.
        // HandleQRCodeDetected then sets didInitWithQR and calls this again, which gets through to
        // DoMarkerCalibration.
        if (Settings.useQRMarkersForStationDetection && !didInitWithQR)
        {
            QRCodeReader.Instance?.StartScanning();
            return;
        }
        DoMarkerCalibration();
    }

    /// <summary>Forgets the alignment and starts it again.</summary>
    public void ResetARCalibration(bool focusLost, bool deleteScenes, bool hideScene)
    {
        if (!IsAREnabled) return;
        Global.objectManipulation.DropAndDeselect();
        // Comes before the flags are cleared, so a late answer can't set _isCalibrated again.
        EndMethods();
        _isCalibrated = false;
        Global.audioManager.StopAllAudio();
        Global.guidingSplineManager.FadeOutSplineFromTargetToCamera(null);
        Global.guidingSplineManager.SetTarget(null, 0.75f, null);
        if (UserManager.CurrentPersona is Guide or Creator) Global.guideModeController.HideDynamicButtons();

        // Deleting wins if both are asked for.
        if (deleteScenes) Global.arSceneManager.DeleteAllScenes();
        else if (hideScene) Global.arSceneManager.HideAllScenes();
        if (Rig.OrNull() is { } rig) rig.arTrackedImageManager.Enabled = Station?.calibrationMode == CalibrationMode.ImageMarker;
        didInitWithMarker = didInitWithQR = false;
        Global.stationVisit.PlaceLost();
        DisableQRDetection();
        ShowImageMarkerTutorial(false);

        // Several resets in a row leave one restart pending. A lost focus waits for a new floor;
        // otherwise the next frame will do.
        restart?.Abort();
        if (focusLost) AwaitNewFloor();
        else restart = Timers.NextFrame(Restart);
    }

    /// <summary>Counts as calibrated without a method.</summary>
    public void FakeARCalibration(bool setObjectsOriginToLowestGroundPlane)
    {
        // Without AR there is nothing to align, so the visit just resumes and the calibration
        // state stays untouched.
        if (!IsAREnabled)
        {
            Global.stationVisit.Resume();
            return;
        }
        if (UseCloudAnchors || IsFreePlacement) EndMethods();
        // Moved before success is raised, so listeners find the origin on the floor.
        if (setObjectsOriginToLowestGroundPlane) Global.objectsOrigin.Position = ForceToGroundPlane(Global.objectsOrigin.Position);
        if (UseCloudAnchors || IsFreePlacement)
        {
            _isCalibrated = true;
            OnCalibrationSuccess.Raise();
            return;
        }
        if (!Settings.useMarkersForCalibration && !Settings.useQRMarkersForStationDetection) return;
        DisableQRDetection();
        ShowImageMarkerTutorial(false);
        EndMethods();
        // With these flags set, ReadCode ignores further codes and ShowImageMarkerTutorial(true)
        // returns at once, so no search begins behind the pretended success.
        _isCalibrated = didInitWithMarker = didInitWithQR = true;
        OnCalibrationSuccess.Raise();
        if (Settings.useQRMarkersForStationDetection && Station is { } station) SetStationFromQR(station);
    }

    private static void PlaceScenes()
    {
        var location = Global.currentLocationManager;
        Global.arSceneManager.InitializeARContentForCurrentStation(location.lastGlobalLatitude, location.lastGlobalLongitude, Settings.ignoreMemoryChecks);
    }

    /// <summary>Once there is nothing left for the visitor to do, the loading screen tells how far the scene is, unless a film is shown meanwhile.</summary>
    private void WhenPlaced(Action next)
    {
        // There is one slot, so a later action replaces an earlier one. It is filled even if the
        // scenes are ready, because OnScenesPlaced takes the action from there.
        whenPlaced = next;
        if (Global.arSceneManager.areARscenesInitialized) OnScenesPlaced();
        else if (!Global.fullscreenMediaViewController.isVisible) Global.loadingScreen.ShowAfterTimeout(LoadingPatience);
    }

    private void OnScenesPlaced()
    {
        var next = whenPlaced;
        if (next is not null) Global.loadingScreen.HideOrAbortTimeout();
        // Emptied before the action runs, since the action may itself call WhenPlaced and its
        // entry would be lost. If AR is off by now, the action is dropped.
        whenPlaced = null;
        if (IsAREnabled) next?.Invoke();
    }

    /// <summary>A visitor who still reads how to put content down is not disturbed.</summary>
    private void ChooseMethod()
    {
        // Keeps a single chain of retries, however often this is called. While the tutorial is
        // open it looks again every half second.
        choice?.Abort();
        if (IsFreePlacement && CalibrationTutorial.IsCalibrationTutorialActive)
        {
            choice = Timers.After(LookAgainForTutorial, ChooseMethod);
            return;
        }
        // An alignment that holds survives the coaching overlay coming and going; free placement
        // begins anew each time.
        if (!IsCalibrated() || IsFreePlacement) StartMethod();
    }

    private void StartMethod()
    {
        // The order of the cases matters: LacksMethodFor has to be asked before the modes, or a
        // station that can't be aligned would start a search. An ImageMarker station that passes
        // it while useMarkersForCalibration is off falls through to the geospatial method.
        switch (Station?.calibrationMode)
        {
            case null:
                break;
            case not null when LacksMethodFor(Station):
                Begin(missing);
                break;
            // No scene gives null and an empty scene gives 0. Either way there is nothing to put
            // down, so the station counts as calibrated at once.
            case CalibrationMode.FreePlacement when Global.contentManager.currentScene?.objects.Count is null or 0:
                if (UserManager.CurrentPersona is Creator or Guide) Global.infoOverlay.ShowTerm("Toast.HomeMode.Creator.NoObjectsInScene", timeout: 5);
                FakeARCalibration(setObjectsOriginToLowestGroundPlane: true);
                break;
            case CalibrationMode.FreePlacement:
                StartHomeModeCalibration();
                break;
            case CalibrationMode.ImageMarker when Settings.useMarkersForCalibration:
                ShowImageMarkerTutorial(true);
                break;
            case CalibrationMode.CloudAnchor:
                DoCloudAnchorCalibration();
                break;
            default:
                DoGeospatialCalibration();
                break;
        }
    }

    private void Begin(CalibrationMethodBase method)
    {
        EndMethods();
        // Taken after EndMethods has counted up. If attempt was 4, this one is number 5; another
        // Begin makes it 6, and a late answer to 5 is ignored.
        int number = attempt;
        // Set before the method begins, so that one which answers immediately isn't marked as
        // running afterwards.
        _isCalibrating = true;
        if (Rig.OrNull() is { } rig) rig.arCoreExtensions.Enabled = method == cloudAnchor || method == geospatial;
        method.BeginCalibration(result =>
        {
            if (number != attempt) return;
            _isCalibrating = false;
            if (result.results == CalibrationResults.Success) TakeOrigin(method, result);
            else _isCalibrated = false;
        });
    }

    private void EndMethods()
    {
        // Counted up first, so an answer given while a method is being ended is already outdated.
        // The loop also ends methods that never began, so EndCalibration has to bear that.
        attempt++;
        foreach (var method in methods) method.EndCalibration();
        _isCalibrating = false;
    }

    /// <summary>A print hangs where its content belongs; what only knows the place on the map puts it on the floor, upright.</summary>
    private void TakeOrigin(CalibrationMethodBase method, CalibrationData result)
    {
        // A print gives position and full rotation. For the others only the turn about the
        // vertical axis is kept: angles of (10, 90, 5) become (0, 90, 0), so content doesn't lean
        // with a tilted result.
        var origin = Global.objectsOrigin;
        if (method == marker)
        {
            (origin.Position, origin.Rotation) = (result.position, result.rotation);
            didInitWithMarker = true;
            Logger.LogToConsole("DoMarkerCalibration success");
        }
        else
        {
            (origin.Position, origin.Rotation) = (ForceToGroundPlane(result.position), Angles.ToRotation(0, Angles.From(result.rotation).Y, 0));
            Global.currentLocationManager.updateLocationUsingAR = true;
        }
        _isCalibrated = true;
        // This ends the marker method too, which is why the last line leaves it out. The other
        // methods end only after the listeners have heard of the success.
        ShowImageMarkerTutorial(false);
        OnCalibrationSuccess.Raise();
        if (method != marker) method.EndCalibration();
    }

    private void AwaitNewFloor()
    {
        // The old floor is forgotten so that Restart can't take it for the new one. Removing the
        // handler before adding it keeps it subscribed once, even after several lost floors.
        lowestGroundPlane = null;
        isARPlaneDetected = false;
        OnLowestGroundPlaneUpdated -= Restart;
        OnLowestGroundPlaneUpdated += Restart;
        AskForFloor();
    }

    /// <summary>By now whoever asked for the reset has set the new station.</summary>
    private void Restart()
    {
        // One new floor restarts once; later updates of the plane must not. When the timer calls,
        // there may be nothing to remove, which does no harm.
        OnLowestGroundPlaneUpdated -= Restart;
        if (!IsAREnabled) return;
        if (Global.arSceneManager is { areARscenesInitialized: false, areARscenesInitializing: false }) PlaceScenes();
        // Without a floor no method begins here, though the scenes may already be loading.
        // OnCoachingHidden can still lead to one.
        if (!isARPlaneDetected && !lowestGroundPlane.Exists()) return;
        // Also clears _isCalibrating, without which ShowImageMarkerTutorial(true) could return
        // without searching.
        EndMethods();
        // Whoever is led on to a board may use it, even if the edition wouldn't begin with one.
        if (Station?.calibrationMode == CalibrationMode.ImageMarker) ShowImageMarkerTutorial(true);
        else StartMethod();
    }
}
