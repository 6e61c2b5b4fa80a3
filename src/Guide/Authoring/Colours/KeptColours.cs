/*
 * Keeps all presets as one JSON array in the device's preferences. Keep and Remove both start from
 * Load and write the whole list back. Load can write too: it stores a mended list when entries
 * were dropped or no undeletable preset was found.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

/// <summary>Colours that the author has kept under a name, on this device. The neutral ones are always among them.</summary>
internal static class KeptColours
{
    private const string Key = "CameraPresets", AsideKey = "CameraPresets.Unreadable";

    /// <summary>What can't be read is put aside, and the rest stays.</summary>
    public static List<CameraAdjustment> Load()
    {
        string text = Preferences.GetText(Key);
        var kept = Read(text, out bool isWhole);
        bool isComplete = kept.Exists(colours => !colours.canBeDeleted);
        // An empty text counts as whole but not as complete, so it leads to a stored list that
        // holds just the neutral preset.
        if (!isComplete) kept.Insert(0, CameraAdjustment.GetNeutralPreset());
        if (!isWhole)
        {
            // The whole raw text goes here, because Store then overwrites Key with the readable
            // entries alone. A later damaged text replaces this copy.
            Preferences.Set(AsideKey, text);
            Log.Warning($"Some of the colours kept on this device can't be read. All of them were put aside as \"{AsideKey}\".");
        }
        if (!isWhole || !isComplete) Store(kept);
        return kept;
    }

    public static void Keep(CameraAdjustment colours) => Store([.. Load(), colours]);

    public static void Remove(string name) => Store(Load().FindAll(colours => colours.name != name || !colours.canBeDeleted));

    private static void Store(List<CameraAdjustment> kept)
    {
        Preferences.Set(Key, Json.Write(kept));
        Preferences.Save();
    }

    private static List<CameraAdjustment> Read(string text, out bool isWhole)
    {
        isWhole = true;
        var kept = new List<CameraAdjustment>();
        if (text.Length == 0) return kept;
        try
        {
            // The first entry of a name wins; a second one is dropped and makes the text count as
            // damaged.
            foreach (var entry in JArray.Parse(text))
                if (ReadOne(entry) is { } colours && !kept.Exists(other => other.name == colours.name)) kept.Add(colours);
                else isWhole = false;
        }
        catch (JsonException)
        {
            // Text that isn't a JSON array ends here with nothing kept.
            isWhole = false;
        }
        return kept;
    }

    private static CameraAdjustment? ReadOne(JToken entry)
    {
        try
        {
            return Json.Read<CameraAdjustment>(entry.ToString()) is { name.Length: > 0, properties: not null } colours ? colours : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
