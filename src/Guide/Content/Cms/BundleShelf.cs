namespace Lumavo.Network;

/// <summary>Opened content bundles. One is closed, with all that came from it, when its last user gives it back.</summary>
public sealed class BundleShelf
{
    private readonly Dictionary<string, Entry> open = [];

    public bool Holds(string id) => open.ContainsKey(id);

    /// <summary>False when the file is no bundle.</summary>
    internal async Task<bool> Open(string id, string path)
    {
        try
        {
            open[id] = new(await ContentBundle.Open(path));
            return true;
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            Logger.LogToConsole($"A bundle can't be opened: {error.Message}");
            return false;
        }
    }

    /// <summary>The bundle's object, one use more; none for an empty bundle.</summary>
    internal Template? Take(string id)
    {
        var entry = open[id];
        if (entry.Bundle.Templates.Count == 0)
        {
            Close(id);
            return null;
        }
        entry.Users++;
        return entry.Bundle.Templates[0];
    }

    internal void GiveBack(string id)
    {
        if (open.TryGetValue(id, out var entry) && --entry.Users == 0) Close(id);
    }

    /// <summary>Ends all of them, used or not: nothing that was placed in AR outlives it.</summary>
    public void CloseAll()
    {
        foreach (string id in open.Keys.ToArray()) Close(id);
    }

    private void Close(string id)
    {
        if (open.Remove(id, out var entry)) entry.Bundle.Unload(withObjects: true);
    }

    private sealed class Entry(ContentBundle bundle)
    {
        public readonly ContentBundle Bundle = bundle;
        public int Users;
    }
}
