using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;
using Lumavo.Simulation.Panel;
using Lumavo.Simulation.Places;

namespace Lumavo.Desktop;

/// <summary>An edition of the guide in the hand of a visitor who walks through a place.</summary>
public sealed class Tour : IDisposable
{
    private const string DefaultPlace = "town", BoardsFile = "boards.json";

    private readonly SimulatedPlace place;

    /// <summary>The place is a folder of <c>places/</c> or any folder; none takes the town.</summary>
    public Tour(Edition edition, string? placeName = null)
    {
        var boards = Path.Combine(edition.Folder, BoardsFile);
        place = SimulatedPlace.Open(FindPlace(placeName ?? DefaultPlace), File.Exists(boards) ? [boards] : []);
        place.Goal = () => Global.Instance?.contentManager?.currentStation is { } station ? (station.latitude, station.longitude) : null;
        place.Lesson = () => AppStatus.Instance?.appUIState switch
        {
            AppStatus.AppUIState.map => Lesson.Walking,
            AppStatus.AppUIState.AR => Lesson.Looking,
            _ => null,
        };
        Device.MapFile = place.Data.PlanFile;
        MainScene.Define(edition);
    }

    public void AddCommands(ScriptPlayer player)
    {
        GuideStates.AddTo(player);
        new VisitorCommands(player, place);
    }

    public void Dispose() => place.Dispose();

    private static string FindPlace(string nameOrFolder)
    {
        var root = Path.Combine(Path.GetDirectoryName(Path.GetDirectoryName(Edition.Shared))!, "places");
        foreach (var folder in (string[])[Path.Combine(root, nameOrFolder), Path.GetFullPath(nameOrFolder)])
            if (File.Exists(Path.Combine(folder, PlaceFile.FileName))) return folder;
        var known = Directory.Exists(root) ? Directory.EnumerateDirectories(root).Select(Path.GetFileName) : [];
        throw new UsageException($"There is no place {nameOrFolder}; known ones are: {string.Join(", ", known)}.");
    }
}
