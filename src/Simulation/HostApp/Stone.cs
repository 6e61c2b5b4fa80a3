using Lumavo.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Hosting;

/// <summary>One person whom the town remembers: what the host's list shows, and the folder with all that it hands over.</summary>
/// <param name="HasFacade">Somebody has kept a picture of the house.</param>
internal sealed record Stone(string Folder, string Name, JToken Line, string? Portrait, string Image, int Candles, bool HasFacade)
{
    private const string FileName = "stone.json";

    /// <summary>Also its name in the host's memory.</summary>
    public string Id => Path.GetFileName(Folder);

    /// <summary>The folders of a host in their order; what can't be read is named and left out.</summary>
    public static IReadOnlyList<Stone> ReadAll(string folder) =>
        [.. Directory.EnumerateDirectories(folder).Where(stone => File.Exists(Path.Combine(stone, FileName))).Order(StringComparer.Ordinal).Select(Read).OfType<Stone>()];

    private static Stone? Read(string folder)
    {
        try
        {
            var stone = JObject.Parse(File.ReadAllText(Path.Combine(folder, FileName)));
            string name = (string?)stone["name"] ?? throw new JsonException("it has no \"name\".");
            var portrait = Files.Inside(folder, (string?)stone["portrait"] ?? "");
            string image = Handover.Complete(folder, (string?)stone["image"] ?? "");
            return new(folder, name, stone["line"] ?? "", portrait, image, (int?)stone["candles"] ?? 0, KnowsHouse(folder));
        }
        catch (Exception fault) when (fault is JsonException or IOException or FormatException or ArgumentException or OverflowException)
        {
            Log.Warning($"The stone in {folder} is left out: {fault.Message}");
            return null;
        }
    }

    /// <summary>Whether a picture on the web still exists only shows when it is fetched.</summary>
    private static bool KnowsHouse(string folder)
    {
        string file = Path.Combine(folder, Handover.Person);
        if (!File.Exists(file)) return false;
        try
        {
            string address = Handover.In("", JObject.Parse(File.ReadAllText(file)).SelectToken("adresse.adresse.fassaden_bilder[0].url") ?? "");
            return Uri.TryCreate(Handover.Complete(folder, address), UriKind.Absolute, out var picture) && (!picture.IsFile || File.Exists(picture.LocalPath));
        }
        catch (Exception fault) when (fault is JsonException or ArgumentException)
        {
            // Whoever hands the file over says that it is broken.
            return false;
        }
    }
}
