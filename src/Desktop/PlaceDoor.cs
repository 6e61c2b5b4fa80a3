using Lumavo.Engine;
using Lumavo.Simulation;
using Lumavo.Simulation.Places;

namespace Lumavo.Desktop;

/// <summary>Finds the place that the program is to be walked through in, and opens it.</summary>
public static class PlaceDoor
{
    private const string Folder = "places";
    private const string Usual = "town";

    /// <summary>Boards that an edition puts up beside those of the place.</summary>
    private const string BoardFile = "boards.json";

    public static SimulatedPlace Open(string? nameOrFolder, string editionFolder)
    {
        var boards = Path.Combine(editionFolder, BoardFile);
        try
        {
            var place = SimulatedPlace.Open(Find(nameOrFolder ?? Usual), File.Exists(boards) ? [boards] : []);
            OfflineMap.File = place.Data.PlanFile;
            return place;
        }
        catch (PlaceException problem)
        {
            throw new UsageException(problem.Message);
        }
    }

    private static string Find(string nameOrFolder)
    {
        if (Directory.Exists(nameOrFolder)) return nameOrFolder;
        for (var at = AppContext.BaseDirectory; at != null; at = Path.GetDirectoryName(at))
        {
            var folder = Path.Combine(at, Folder, nameOrFolder);
            if (Directory.Exists(folder)) return folder;
        }
        throw new UsageException($"There is no place \"{nameOrFolder}\": neither a folder nor a name in {Folder}/.");
    }
}
