using Lumavo.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Hosting;

/// <summary>What a host may start, by name; where there is no such scene it isn't offered.</summary>
/// <param name="Guide">The whole guide, with the bridge that answers.</param>
/// <param name="Facade">Puts up the old façade of a stone's house.</param>
/// <param name="Test">Answers by hand.</param>
public sealed record HostedScenes(string Guide, string Facade = "", string Test = "");

/// <summary>
/// A town's own app on the simulated phone. It tells of people who once lived there, and opens the guide for one of them. The
/// two know nothing of each other but the <see cref="HostChannel"/> and three files.
/// </summary>
public sealed class HostApp : IDisposable
{
    private readonly HostedScenes scenes;
    private readonly StonesPage page;
    private readonly Wire wire = new();
    private readonly WirePanel panel;
    private readonly Memory memory = Memory.Read();

    /// <summary>Of whom the guide tells now.</summary>
    private Stone? open;

    /// <summary>What runs behind the host.</summary>
    private string running;

    /// <summary>The same while it can't begin yet.</summary>
    private string? next;

    private HostApp(string folder, HostedScenes scenes)
    {
        this.scenes = scenes;
        running = scenes.Guide;
        Words = new(Path.Combine(folder, "texts.csv"), memory.Language);
        Stones = Stone.ReadAll(folder);
        HostLook.AddFonts(Path.Combine(folder, "fonts"));
        page = new StonesPage(this);
        panel = new WirePanel(this, wire);
        HostChannel.Sent += Hear;
        HostChannel.UnloadWanted += StartAnew;
    }

    /// <summary>All that the guide has said, word for word.</summary>
    public IEnumerable<string> Heard => wire.Said.Where(saying => saying.IsAnswer).Select(saying => saying.Text);

    /// <summary>The guide has said that it can open stations.</summary>
    internal bool IsReady { get; private set; }

    internal bool HasFacades => Scenes.IsDefined(scenes.Facade);

    internal bool CanTest => Scenes.IsDefined(scenes.Test);

    internal IReadOnlyList<Stone> Stones { get; }

    internal Words Words { get; }

    /// <summary>None for an edition without a host.</summary>
    public static HostApp? Open(string folder, HostedScenes scenes) => Directory.Exists(folder) ? new(folder, scenes) : null;

    public void Dispose()
    {
        HostChannel.Sent -= Hear;
        HostChannel.UnloadWanted -= StartAnew;
        wire.Dispose();
    }

    /// <summary>Each frame.</summary>
    internal void Step()
    {
        if (Keys.IsPressed(Key.F6)) panel.Toggle();
        panel.Step();
        BeginNext();
    }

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
        int candles = HandOver(stone);
        Call("SetLanguageCode", Words.Language);
        Call("SetCondolencesCount", candles.ToString(System.Globalization.CultureInfo.InvariantCulture));
        Call("UpdateStoneImageURL", stone.Image);
        Call("SelectDefaultStation");
    }

    /// <summary>Says it to the guide, and steps aside for what the guide then shows.</summary>
    internal void Call(string operation, string text = "")
    {
        if (HostChannel.Operations.Any(known => known.Name == operation && known.TakesScreen)) page.StepAside();
        HostChannel.Call(operation, text);
    }

    /// <summary>Starts the scenes that put up the old façade; they need nothing but the stone's files.</summary>
    internal void ShowFacade(Stone stone)
    {
        HandOver(stone);
        Run(scenes.Facade);
        page.StepAside();
    }

    internal void StartTest()
    {
        Run(scenes.Test);
        page.StepAside();
    }

    /// <summary>Answers how many candles burn there.</summary>
    private int HandOver(Stone stone)
    {
        open = stone;
        int candles = CandlesFor(stone);
        Handover.Write(stone, Words.Language, candles, memory.Lit.ContainsKey(stone.Id));
        return candles;
    }

    /// <summary>Ends what ran before. The guide says by itself when it is ready.</summary>
    private void Run(string scene)
    {
        running = next = scene;
        IsReady = false;
        BeginNext();
    }

    /// <summary>A scene that is still on its way, such as the guide at the start, would come later and take this one's place.</summary>
    private void BeginNext()
    {
        if (next is not { } scene || Scenes.IsAnyOnItsWay) return;
        next = null;
        Scenes.Load(scene);
    }

    private void StartAnew()
    {
        Run(scenes.Guide);
        page.ComeBack();
        page.Refresh();
    }

    private void Hear(string text)
    {
        switch (MethodIn(text))
        {
            case "readyToLoadStation":
                IsReady = true;
                Call("HideViews");
                break;
            case "addcounter" when open is not null:
                memory.Lit[open.Id] = memory.Lit.GetValueOrDefault(open.Id) + 1;
                memory.Keep();
                break;
            case "quit" when running != scenes.Guide:
                StartAnew();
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
