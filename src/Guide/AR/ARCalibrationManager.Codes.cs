using System.Collections;
using System.Globalization;

namespace Lumavo.AR;

// A code on the board names the station where the visitor really stands; its print is searched next.
public sealed partial class ARCalibrationManager
{
    private const double PatienceAtBoard = 4;

    private Routine? stationChange;

    /// <summary>The station whose code was read last without leading there; once told, it isn't said again while the code is in view.</summary>
    private string? toldElsewhere;
    private Timer? hint;

    public void EnableQRDetection() => QRCodeReader.Instance?.StartScanning();

    public void DisableQRDetection()
    {
        if (Settings.useQRMarkersForStationDetection) QRCodeReader.Instance?.StopScanning();
    }

    /// <summary>The id of the station that a code would name: what stands after the first "#". None for a code that means something else.</summary>
    public static string? StationIn(string code)
    {
        string[] pieces = code.Split('#');
        string id = pieces.Length > 1 ? pieces[1] : code;
        return int.TryParse(id, NumberStyles.Integer, CultureInfo.InvariantCulture, out _) ? id : null;
    }

    public void HandleQRCodeDetected(string code, bool force)
    {
        if (!force && GroupRole.IsInGuidedGroup && IsCalibrated()) return;
        if (StationIn(code) is not { } id) return;
        if (Global.databaseManager.stations.Find(station => station.stationID == id && station.IsOpen()) is not { } named) return;

        if (named.calibrationMode != CalibrationMode.ImageMarker || !named.isARStation)
        {
            if (id != toldElsewhere && GroupRole.MaySteer) LeadElsewhere(named);
            toldElsewhere = id;
            return;
        }
        DisableQRDetection();
        didInitWithQR = true;
        if (!didInitWithMarker)
        {
            EndMethods();
            ShowImageMarkerTutorial(true);
        }
        stationChange?.Stop();
        stationChange = StartRoutine(SetStationAfterImageMarkerDetected(named));
    }

    /// <summary>A place that isn't found by its board has nothing to show here; its story waits on the map.</summary>
    private void LeadElsewhere(StationRecord station)
    {
        if (station.isARStation && LacksMethodFor(station))
        {
            MissingCalibration.Tell();
            return;
        }
        var go = new PromptButton(station.isARStation ? "Station.OpenCamera" : "Station.ReadStory", () => Global.stationVisit.ChangeStationTogether(station.stationID));
        Global.CreatePopup(
            station.GetTitleOrTerm(), station.isARStation ? "Popup.CodeElsewhere.Camera" : "Popup.CodeElsewhere.Story", [go, new("Button.NotNow")],
            station.isARStation ? Icon.ArStation : Icon.NoARStation);
    }

    /// <summary>Answers whether the visitor may be there.</summary>
    public bool SetStationFromQR(StationRecord station)
    {
        Logger.LogToUI(Logger.LogType.ARTracking, $"found station by its code ({station.stationID})");
        if (!Global.stationVisit.ArriveAt(station)) return false;
        if (UserManager.CurrentPersona is not Guide) return true;
        var guide = Global.guideModeController;
        guide.SyncedSetCurrentStation(station.stationID);
        if (GroupRole.IsInGuidedGroup) guide.ShowStartTourButton();
        return true;
    }

    private void ReadCode()
    {
        if (didInitWithQR || !Settings.useQRMarkersForStationDetection) return;
        if (QRCodeReader.Instance is not { isScanning: true, lastResult.Length: > 0 } reader) return;
        string code = reader.lastResult;
        reader.lastResult = "";
        HandleQRCodeDetected(code, force: false);
    }

    private IEnumerator SetStationAfterImageMarkerDetected(StationRecord station)
    {
        while (!didInitWithMarker)
        {
            if (!_isCalibrating) yield break;
            yield return null;
        }
        if (!Settings.useMultipeerGuideSync)
        {
            if (!SetStationFromQR(station))
            {
                // This board is no place for what the visitor is here for.
                ResetARCalibration(focusLost: false, deleteScenes: false, hideScene: true);
                yield break;
            }
        }
        else if (!station.Equals(Station))
        {
            // The guide leads there later, or elsewhere.
            whenPlaced = FinishStationChange;
            yield break;
        }
        WhenPlaced(FinishStationChange);
    }

    /// <summary>The print's own success was told for the station that was current then.</summary>
    private void FinishStationChange()
    {
        if (!didInitWithMarker)
        {
            HintLater();
            return;
        }
        ShowImageMarkerTutorial(false);
        _isCalibrated = true;
        OnCalibrationSuccess.Raise();
    }

    /// <summary>Whoever stands at the board and sees nothing happen learns what the camera still misses.</summary>
    private void HintLater()
    {
        Global.markerTutorialController.SetTutorialState(MarkerTutorialController.TutorialState.Neutral);
        hint?.Abort();
        hint = Timers.After(PatienceAtBoard, () =>
        {
            if (!didInitWithMarker)
            {
                Global.markerTutorialController.SetTutorialState(didInitWithQR
                    ? MarkerTutorialController.TutorialState.FocusMarker
                    : MarkerTutorialController.TutorialState.FocusQR);
            }
        });
    }
}
