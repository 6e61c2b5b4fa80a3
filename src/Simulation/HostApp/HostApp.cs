using Lumavo.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.HostApp;

/// <summary>What a host may start, by name; where there is no such scene it isn't offered.</summary>
public sealed record HostedScenes(string Guide);

/// <summary>
/// A town's own app on the simulated phone. It tells of people who once lived there, and opens the guide for one of them. The
/// two know nothing of each other but the <see cref="HostChannel"/> and three files.
/// </summary>
public sealed class HostApp : IDisposable
{
    private readonly HostedScenes scenes;
    private readonly StonesPage page;
    private readonly Memory memory = Memory.Read();

    /// <summary>Of whom the guide tells now.</summary>
    private Stone? open;

    private HostApp(string folder, HostedScenes scenes)
    {
        this.scenes = scenes;
        Words = new(Path.Combine(folder, "texts.csv"), memory.Language);
        Stones = Stone.ReadAll(folder);
        page = new StonesPage(this);
        HostChannel.Sent += Hear;
    }

    /// <summary>All that the guide has said, word for word.</summary>
    public List<string> Heard { get; } = [];

    /// <summary>The guide has said that it can open stations.</summary>
    internal bool IsReady { get; private set; }

    internal IReadOnlyList<Stone> Stones { get; }

    internal Words Words { get; }

    /// <summary>None for an edition without a host.</summary>
    public static HostApp? Open(string folder, HostedScenes scenes) => Directory.Exists(folder) ? new(folder, scenes) : null;

    public void Dispose() => HostChannel.Sent -= Hear;

    internal int CandlesFor(Stone stone) => stone.Candles + memory.Lit.GetValueOrDefault(stone.Id);

    internal void SpeakNext()
    {
        memory.Language = Words.Next();
        memory.Keep();
        page.Refresh();
    }

    /// <summary>Hands the stone over and steps aside.</summary>
    internal void Show(Stone stone)
    {
        open = stone;
        int candles = CandlesFor(stone);
        Handover.Write(stone, Words.Language, candles, memory.Lit.ContainsKey(stone.Id));
        HostChannel.Call("SetLanguageCode", Words.Language);
        HostChannel.Call("SetCondolencesCount", candles.ToString(System.Globalization.CultureInfo.InvariantCulture));
        HostChannel.Call("UpdateStoneImageURL", stone.Image);
        page.StepAside();
        HostChannel.Call("SelectDefaultStation");
    }

    private void Hear(string text)
    {
        Heard.Add(text);
        switch (MethodIn(text))
        {
            case "readyToLoadStation":
                IsReady = true;
                HostChannel.Call("HideViews");
                break;
            case "addcounter" when open is not null:
                memory.Lit[open.Id] = memory.Lit.GetValueOrDefault(open.Id) + 1;
                memory.Keep();
                break;
            case "quit":
                page.ComeBack();
                break;
            default:
                return;
        }
        page.Refresh();
    }

    private static string? MethodIn(string text)
    {
        try
        {
            return JToken.Parse(text) is JObject message ? (string?)message["methodname"] : null;
        }
        catch (JsonException)
        {
            // Plain words are for whoever reads the wire.
            return null;
        }
    }
}
