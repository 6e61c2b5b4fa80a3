using System.Collections;

// The way from one room's story to the next.
public sealed partial class VisionMLManager
{
    private const float ToastSeconds = 6;

    private Routine? waitForTracking;

    /// <summary>Goes to the station of the room that is offered.</summary>
    public void SelectStation()
    {
        if (Global.arSceneManager.areARscenesInitializing)
        {
            Log.Warning("Station content is already initializing");
            return;
        }
        switch (mode)
        {
            case Mode.RoomTracking:
                SelectTrackedRoom();
                break;
            case Mode.MachineLearning:
                currentStationID = mainStationCandidate;
                Select(currentStationID, mlEnabled: true);
                break;
            default:
                Select(FirstHall, mlEnabled: false);
                break;
        }
    }

    public void TestStationSelection() => SelectStation();

    private void SelectTrackedRoom()
    {
        if (EntryOf(roomTrackingCandidateID) is not { } room)
        {
            Log.Warning($"No entry tells which story belongs to the room \"{roomTrackingCandidateID}\".");
            return;
        }
        if (!Select(room.value, mlEnabled: false)) return;
        roomTrackingLoadedID = roomTrackingCandidateID;
        waitingForCalibrationUntil = Clock.Time + waitingForCalibrationInterval;
    }

    /// <summary>False when there is no such station.</summary>
    private bool Select(string stationId, bool mlEnabled)
    {
        if (Find(stationId) is not { } station)
        {
            Log.Warning("Station not found");
            return false;
        }
        SetStationToDetectedMLStation(station, mlEnabled);
        return true;
    }

    private void SetStationToDetectedMLStation(StationRecord station, bool mlEnabled)
    {
        if (Station is { } current && !MayLeadTo(station))
        {
            Log.Info("Not allowed to switch to Cloud Anchor station before having calibrated for station 002");
            (station, mlEnabled) = (current, false);
        }
        waitForTracking?.Stop();
        Global.stationVisit.ChangeStation(station.stationID);
        if (mlEnabled) waitForTracking = StartRoutine(RecogniseOnceTracking());
    }

    /// <summary>Only the scene in the hall lays the plan on the house: until it was seen, no other room opens.</summary>
    private static bool MayLeadTo(StationRecord station) => Station?.stationID switch
    {
        Entrance => station.stationID == FirstHall,
        FirstHall => AppStatus.Instance!.arState == AppStatus.ARState.sceneVisible,
        _ => true,
    };

    /// <summary>The same for who scans another room's board; whoever has been in the hall once may go anywhere.</summary>
    private bool MayEnter(StationRecord station)
    {
        if (!Calibration.IsAREnabled || hasFoundHall || station.Equals(Station) || station.stationID == FirstHall || MayLeadTo(station)) return true;
        Global.infoOverlay.ShowTerm("Room.HallFirst", timeout: ToastSeconds);
        return false;
    }

    private IEnumerator RecogniseOnceTracking()
    {
        while (Global.arSetupManager.OrNull()?.arSessionComponent.TrackingState != ArTrackingState.Tracking) yield return null;
        UpdateMode(Mode.MachineLearning);
    }

    private static StationRecord? Find(string id) => Global.databaseManager.stations.Find(station => station.stationID == id);
}
