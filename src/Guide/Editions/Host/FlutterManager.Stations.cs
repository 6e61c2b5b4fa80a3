using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

// The way from the host to a station, and back.
public sealed partial class FlutterManager
{
    /// <summary>Written by the host before it opens a stone; read by nobody else in this class.</summary>
    private const string StoneFile = "tmp_firebase.json";

    /// <summary>Where the visitor goes when the host doesn't say where.</summary>
    private const string Fallback = "016";

    private const double BeforeHandingBack = 0.1;

    private Timer? handingBack;

    /// <summary>Counts ways into a station; what an older one has still begun no longer matters.</summary>
    private int way;

    /// <summary>Opens the camera view at a station, or goes on to it. Where there is none, a visitor in the camera view stays, and any other returns to the host.</summary>
    /// <param name="dontShowMultiUserUI">Goes there without asking whether others shall come along.</param>
    public void ChangeStation(string stationId, bool dontShowMultiUserUI)
    {
        BeginWay();
        Device.FullScreen = true;
        if (Global.databaseManager.stations.Find(station => station.stationID == stationId) is { isARStation: true } station)
        {
            if (IsTalkBackEnabled())
            {
                EnterInSilence(() => ChangeStation(stationId, dontShowMultiUserUI));
                return;
            }
            // The same one once more is a change, too.
            if (!Calibration.IsAREnabled && station.Equals(Global.contentManager.currentStation)) Global.contentManager.OnCurrentStationChanged.Raise();
            if (stationId == Memorial) ParseLocalJsons.main?.StartParsing();
            (IsShared(station) && !dontShowMultiUserUI ? EnterWithOthers(station) : Visit.Enter(station)).Forget();
            return;
        }
        Log.Warning("Station not found with ID: " + stationId);
        if (!Calibration.IsAREnabled) CloseAR();
    }

    /// <summary>Goes where the host's file says.</summary>
    public async Task SelectDefaultStation()
    {
        int own = BeginWay();
        var answer = await Http.Get(new Uri(Path.Combine(Files.DataFolder, StoneFile)).AbsoluteUri, Alive);
        if (own != way) return;
        if (!answer.IsSuccess) Log.Warning($"{answer.Error},{answer.Outcome}");
        string station = answer.IsSuccess ? StationIn(answer.Text) ?? Fallback : Fallback;
        ChangeStation(station, dontShowMultiUserUI: false);
    }

    /// <summary>Undoes all that an older way has begun: where the visitor was about to go, with whom, and to whom they were about to return.</summary>
    private int BeginWay()
    {
        // What was waited for may end within these calls.
        int own = ++way;
        LeaveOthers();
        handingBack?.Abort();
        waitingForReader?.Stop();
        HideWarning();
        return own;
    }

    private static string? StationIn(string text)
    {
        Log.Info(text);
        try
        {
            if (JToken.Parse(text) is JObject stone)
            {
                if (stone["ar_scene_id"] is { } address) return WithoutScheme(address.ToString()) is { Length: > 0 } id ? id : Memorial;
                if (stone.ContainsKey("stone_id")) return Memorial;
            }
            Log.Warning($"{StoneFile} names no station.");
        }
        catch (JsonException mistake)
        {
            Log.Warning($"{StoneFile} can't be read: {mistake.Message}");
        }
        return null;
    }

    /// <summary>However the visitor has left, the host takes over again.</summary>
    private void HandBack()
    {
        BeginWay();
        CurrentMemorivaImageURL = "";
        Device.FullScreen = false;
        HandBackLater();
        Log.Info("Flutter event: CloseAR, isAREnabled: " + Calibration.IsAREnabled);
    }

    /// <summary>Whoever has refused the camera first reads where to allow it.</summary>
    private void HandBackLater()
    {
        handingBack = Timers.After(BeforeHandingBack, () =>
        {
            if (Global.helpScreenViewController.currentlyActive) HandBackLater();
            else Send("""{"id": 0,   "methodname": "quit"}""");
        });
    }
}
