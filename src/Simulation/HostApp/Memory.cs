using Lumavo.Engine;
using Newtonsoft.Json;

namespace Lumavo.Simulation.Hosting;

/// <summary>What the host keeps on the device: the language, and the candles that this visitor has lit.</summary>
internal sealed class Memory
{
    public string Language = "";

    /// <summary>By the stone's folder.</summary>
    public Dictionary<string, int> Lit = [];

    private static string FileName => Path.Combine(Files.DataFolder, "host", "memory.json");

    public static Memory Read()
    {
        try
        {
            if (File.Exists(FileName) && JsonConvert.DeserializeObject<Memory>(File.ReadAllText(FileName)) is { } kept) return kept;
        }
        catch (JsonException fault)
        {
            Log.Warning($"The host has forgotten its candles: {fault.Message}");
        }
        return new();
    }

    public void Keep() => Files.Write(FileName, JsonConvert.SerializeObject(this, Formatting.Indented));
}
