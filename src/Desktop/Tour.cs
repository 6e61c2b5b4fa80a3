using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;
using Lumavo.Simulation.Hosting;
using Lumavo.Simulation.Panel;
using Lumavo.Simulation.Places;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop;

/// <summary>An edition of the guide in the hand of a visitor who walks through a place.</summary>
public sealed class Tour : IDisposable
{
    private const string DefaultPlace = "town", BoardsFile = "boards.json", HostFolder = "host";

    /// <summary>Who starts the program late finds the town by day all the same; the panel of the place turns its clock.</summary>
    private const float Morning = 9, Afternoon = 14, Evening = 17;

    private readonly SimulatedPlace place;
    private readonly PlaceAdvice advice;

    /// <summary>Holds editions, places and scripts.</summary>
    public static string Root => Path.GetDirectoryName(Path.GetDirectoryName(Edition.Shared))!;

    /// <summary>The place is a folder of <c>places/</c> or any folder; none takes the edition's own, or the town.</summary>
    public Tour(Edition edition, string? placeName = null, string? anchorFolder = null)
    {
        var boards = edition.PathOf(BoardsFile);
        place = SimulatedPlace.Open(FindPlace(placeName ?? PlaceFile.WantedBy(boards) ?? DefaultPlace, Path.GetDirectoryName(boards)!), File.Exists(boards) ? [boards] : []);
        if (place.IsDark || place.Hour is < Morning or > Evening) place.Settings.Hour = Afternoon;
        if (anchorFolder is not null) place.Settings.AnchorFolder = anchorFolder;
        place.Goal = FindGoal;
        place.Lesson = FindLesson;
        Device.MapFile = place.Data.PlanFile;
        MainScene.Define(edition);
        advice = new(() => place.Data, edition);
        advice.Begin();
        place.Travelled += Arrive;
        place.HostApp = HostApp.Open(
            edition.PathOf(HostFolder),
            new(Guide: SceneLoadingHelpers.sceneNameMain, Facade: FacadeScenes.Start, Test: HostMessageTestHarness.SceneName));
    }

    public void AddCommands(ScriptPlayer player)
    {
        GuideStates.AddTo(player);
        player.AddState("host", () => place.HostApp is { } host ? new JArray(host.Heard) : null);
        new VisitorCommands(player, place);
    }

    public void Dispose() => place.Dispose();

    /// <summary>What hung in the old place hangs nowhere in the new one.</summary>
    private void Arrive()
    {
        if (!Global.isInstantiated) return;
        advice.LookAgain();
        Global.Instance.arCalibrationManager.ResetARCalibration(focusLost: true, deleteScenes: false, hideScene: true);
    }

    /// <summary>Until its place was found the chosen station, then its scene.</summary>
    private Goal? FindGoal()
    {
        if (!Global.isInstantiated) return DataConfig.main.OrNull()?.myfassadeImage.spatialanchorid is { } anchor ? place.GoalBefore(anchor) : null;
        var global = Global.Instance;
        if (global?.arCalibrationManager?.IsCalibrated() == true && global.arSceneManager?.GetNavigationTarget(onlyIfMoved: false) is { } target)
        {
            var scene = global.contentManager.currentScene;
            var first = scene?.objects.FirstOrDefault()?.objectID;
            var thing = target.Parent?.Children.FirstOrDefault(child => child.Name == first);
            return place.GoalAt(target.Position, thing?.Position, seenFrom: scene?.showSceneDistance ?? 0);
        }
        // The place is found, and its scene is on its way: the board is no goal any more.
        if (global?.arCalibrationManager is { IsAREnabled: true } calibration && calibration.IsCalibrated()) return null;
        return global?.contentManager?.currentStation is { } station ? place.GoalAt(station.latitude, station.longitude) : null;
    }

    /// <summary>None during the splash; asking for a state then would make one beside the main scene's.</summary>
    private Lesson? FindLesson() => !Global.isInstantiated ? ArSession.Current is null ? null : Lesson.Looking : AppStatus.Instance?.appUIState switch
    {
        AppStatus.AppUIState.map => advice.IsTourElsewhere ? Lesson.Elsewhere : Lesson.Walking,
        AppStatus.AppUIState.AR => Lesson.Looking,
        _ => null,
    };

    /// <summary>One of the program's, or a path from where the person is. An edition's own may also lie in its folder or beside it.</summary>
    private static string FindPlace(string nameOrFolder, string edition)
    {
        var root = Path.Combine(Root, "places");
        foreach (var start in (string[])[root, Environment.CurrentDirectory, edition, Path.Combine(edition, "..")])
            if (Path.GetFullPath(nameOrFolder, start) is var folder && File.Exists(Path.Combine(folder, PlaceFile.FileName))) return folder;
        var known = Directory.Exists(root) ? Directory.EnumerateDirectories(root).Select(Path.GetFileName) : [];
        throw new UsageException($"There is no place {nameOrFolder}; known ones are: {string.Join(", ", known)}.");
    }
}
