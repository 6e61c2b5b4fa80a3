using System.Numerics;

namespace Lumavo.General;

/// <summary>Helps authors: dresses many points at once, as a table tells.</summary>
[Content("WorldUIUpdater")]
public sealed class WorldUIUpdater : Component
{
    private const char Column = ';';
    private const string Yes = "x";

    /// <summary>One row of the table.</summary>
    public sealed record Settings(bool lookAtUser, bool hasLine, bool hasSphere, bool setAndKeepHoverState, bool videoFullscreenOnly);

    /// <summary>The points, by whose names the table knows them; without any, all that stand in the open scene.</summary>
    [Setting] public List<Node> templates = [];

    /// <summary>Name; turns to the visitor; has a line; has a ball; keeps its height; film only in full screen. An "x" means yes.</summary>
    [Setting] public string csvExport = "";

    public Dictionary<string, Settings> entries { get; } = [];

    [Operation]
    public void DoIt()
    {
        ReadTable();
        foreach (var template in templates.Count > 0 ? templates : [.. Scenes.FindAll<ARPOISceneObjectBehaviour>(includeInactive: true).Select(point => point.Node)])
        {
            if (entries.TryGetValue(template.Name, out var settings)) Dress(template, settings);
            else Log.Info("Did not find: " + template.Name);
        }
    }

    private void ReadTable()
    {
        entries.Clear();
        foreach (string line in csvExport.Replace("\r", "").Split('\n'))
        {
            string[] cells = line.Split(Column);
            if (cells[0].Length == 0) continue;
            if (cells.Length < 6) throw new InvalidDataException($"The table's line \"{line}\" has {cells.Length} columns instead of 6.");
            if (!entries.TryAdd(cells[0], new(cells[1] == Yes, cells[2] == Yes, cells[3] == Yes, cells[4] == Yes, cells[5] == Yes)))
                throw new InvalidDataException($"The table has \"{cells[0]}\" twice.");
        }
        Log.Info($"Finished entries read out, number of entries {entries.Count}");
    }

    private static void Dress(Node template, Settings settings)
    {
        if (template.Find<LookAtUser>(includeInactive: true) is { } turning) turning.Enabled = settings.lookAtUser;
        else Log.Info("No look at for " + template.Name);

        if (template.Find<ARPOIHoveringBehaviour>(includeInactive: true) is not { } hovering) Log.Info("No hovering behaviour for " + template.Name);
        else if (hovering.Node.Find<MeshRenderer>() is { } line) line.Node.LocalScale = line.Node.LocalScale with { Y = settings.hasLine ? 1 : 0 };

        if (template.Find<POIGlow>(includeInactive: true) is { } glow)
        {
            glow._objectRenderer ??= glow.Node.Get<MeshRenderer>();
            glow.Node.LocalScale = new Vector3(settings.hasSphere ? 0.5f : 0.001f);
        }
        else Log.Info("No glow for " + template.Name);

        if (template.Find<ContentLocalization>(includeInactive: true) is { } film) film.onlyFullscreen = settings.videoFullscreenOnly;
    }
}
