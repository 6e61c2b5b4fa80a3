using Lumavo.AR;

namespace Lumavo.Network;

// What each command does on the device that runs it.
public sealed partial class MultipeerManager
{
    private static Global Global => Global.Instance!;

    private static ContentManager Content => Global.contentManager!;

    public void RunCommand(TourCommandData commandData)
    {
        if (Handle(commandData) == Handling.Ends) return;
        if (!_tourCommandHandlers.TryGetValue(commandData.command, out var listeners)) return;
        foreach (var listener in listeners.ToArray()) ((Action<TourCommandData>?)listener).Raise(commandData);
    }

    private enum Handling { GoesOn, Ends }

    private static Handling Handle(TourCommandData data)
    {
        switch (data.command)
        {
            case TourCommandType.startTour:
                if (Global.guideModeController is { isTourStarted: false } guide) guide.isTourStarted = true;
                break;
            case TourCommandType.stopStation:
                StopStation();
                break;
            case TourCommandType.nextScene:
            case TourCommandType.prevScene:
                StepScene(data);
                break;
            case TourCommandType.setCurrentStation:
                return ChangeStation(data.param.stringParam ?? "");
            case TourCommandType.setCurrentScene:
                Content.SetCurrentScene(FindScene(data.param.stringParam));
                break;
        }
        return Handling.GoesOn;
    }

    private static void StopStation()
    {
        if (Global.guideModeController is not { isTourStarted: true } guide) return;
        guide.isTourStarted = false;
        Global.arCalibrationManager?.ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);
    }

    private static void StepScene(TourCommandData data)
    {
        if (string.IsNullOrEmpty(data.param.stringParam)) return;
        if (data.param.stringParam != Content.currentScene?.sceneID) Content.SetCurrentScene(FindScene(data.param.stringParam));

        bool next = data.command == TourCommandType.nextScene;
        var scenes = Content.currentStation?.scenes.FindAll(scene => scene.active) ?? [];
        var boundary = next ? scenes.LastOrDefault() : scenes.FirstOrDefault();
        if (boundary is null || boundary.Equals(Content.currentScene))
        {
            Log.Warning($"Not changing to scene {data.param.stringParam}, we're already at the first/last scene of station.");
            return;
        }
        Content.SetNextScene(next);
        AppStatus.Instance!.arState = AppStatus.ARState.calibrated;
    }

    /// <summary>The main way into AR for everybody but guests.</summary>
    private static Handling ChangeStation(string id)
    {
        if (Global.databaseManager?.stations.Find(candidate => candidate.stationID == id) is not { } station)
        {
            Logger.LogToUI(Logger.LogType.Logic, "Error: can't change to station " + id);
            return Handling.GoesOn;
        }
        if (!station.isARStation) return Handling.Ends;

        Logger.LogToUI(Logger.LogType.Logic, $"Changing to station {id} from command");
        if (!station.Equals(Content.currentStation))
        {
            if (Global.guideModeController is { } guide) guide.isTourStarted = false;
            Global.arCalibrationManager?.ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);
            Content.SetCurrentStation(station, true);
        }
        Content.SetCurrentScene(station.scenes.Find(scene => scene.active));
        Global.arCalibrationManager?.StartAR();
        return Handling.GoesOn;
    }

    private static SceneRecord? FindScene(string? id) => Global.databaseManager?.scenes.Find(scene => scene.sceneID == id);
}
