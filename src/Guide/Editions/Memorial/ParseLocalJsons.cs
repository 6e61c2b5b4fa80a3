using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

/// <summary>Reads the three files that the host leaves about a stone, and what they name, into a new <see cref="DataConfig"/>.</summary>
public sealed partial class ParseLocalJsons : Component
{
    public static ParseLocalJsons? main { get; private set; }

    private DataConfig? record;

    private DataConfig Record => record.OrNull() ?? (record = Node.Add(new DataConfig()));

    /// <summary>The stone's data are complete, as far as they could be had.</summary>
    public event Action? OnParsed;

    /// <summary>Nothing is being read.</summary>
    public bool IsDone { get; private set; } = true;

    /// <summary>Reads in the background.</summary>
    public void StartParsing() => ParseJsons().Forget();

    /// <summary>Ends with the last picture. A newer reading takes the place of an older one, which ends unheard.</summary>
    public Task ParseJsons() => ParseJsons(ReadStone);

    /// <summary>The same for who puts up the old façade, and needs no other picture and no voice.</summary>
    public Task ParseForFacade() => ParseJsons(ReadFacade);

    public Task ParseJsonTempSettings(string path) => Read(path, Record, ReadSettings);

    public Task ParseJsonTempStone(string path) => Read(path, Record, ReadStone);

    public Task ParseJsonTempFirebase(string path) => Read(path, Record, ReadVisit);

    protected override void OnCreated()
    {
        main = this;
        if (Global.isInstantiated) FollowVisit();
    }

    protected override void OnDestroyed()
    {
        if (Global.isInstantiated) LeaveVisit();
        if (main == this) main = null;
    }

    private async Task ParseJsons(Func<StoneText, DataConfig, Task> readStone)
    {
        string folder = Files.DataFolder;
        Logger.LogToConsole($"Reading about the stone in {folder}");
        if (record.Exists()) record.Destroy();
        var stone = record = Node.Add(new DataConfig());
        IsDone = false;
        try
        {
            await Read(Path.Combine(folder, "tmp_settings.json"), stone, ReadSettings);
            await Read(Path.Combine(folder, "tmp_stone.json"), stone, readStone);
            await Read(Path.Combine(folder, "tmp_firebase.json"), stone, ReadVisit);
        }
        catch (OperationCanceledException) when (stone != record || IsDestroyed)
        {
            return;
        }
        IsDone = true;
        OnParsed.Raise();
    }

    private static Task ReadSettings(StoneText settings, DataConfig stone)
    {
        stone.myglobalvariables.language = settings["language"].Text == "de" ? "de" : "en";
        return Task.CompletedTask;
    }

    private static Task ReadStone(StoneText file, DataConfig stone) => new StoneReader(stone).Read(file);

    private static Task ReadFacade(StoneText file, DataConfig stone) => new StoneReader(stone).ReadFacade(file);

    private static Task ReadVisit(StoneText file, DataConfig stone)
    {
        ReadPlace(file, stone.myfassadeImage);
        var about = stone.myglobalvariables;
        if (file["counter_condulences"] is { IsPresent: true } count) about.candlecounter = count.Whole;
        if (file["stone_id"] is { IsPresent: true } id) about.stoneID = id.Whole;
        if (file["candleLighted"] is not { IsPresent: true } lit) return Task.CompletedTask;
        about.candlestatus = lit.IsTrue;
        Logger.LogToConsole($"candle status, {(lit.IsTrue ? "true" : "false")} detected");
        return Task.CompletedTask;
    }

    /// <summary>Only a stone that speaks of an anchor has a place for its façade.</summary>
    private static void ReadPlace(StoneText file, DataConfig.FassadeImage facade)
    {
        if (file["spatial_anchor_id"] is not { HasValue: true } anchor) return;
        facade.spatialanchorid = anchor.Text;
        if (file["overlays"][0] is not { IsPresent: true } overlay) return;
        facade.position = overlay["position"].Numbers(3);
        facade.rotation = overlay["quaternion"].Numbers(4);
        facade.scale = overlay["scale"].Numbers(3);
    }

    /// <summary>What was read before a file broke off is kept, and the next file is read all the same.</summary>
    private static async Task Read(string path, DataConfig stone, Func<StoneText, DataConfig, Task> apply)
    {
        stone.Alive.ThrowIfCancellationRequested();
        var answer = await Http.Get(new Uri(path).AbsoluteUri, stone.Alive);
        if (!answer.IsSuccess)
        {
            Log.Warning($"{Path.GetFileName(path)}: {answer.Error}");
            return;
        }
        try
        {
            await apply(new(JToken.Parse(answer.Text)), stone);
        }
        catch (JsonException error)
        {
            Log.Warning($"{Path.GetFileName(path)} is broken: {error.Message}, {error.StackTrace}");
        }
    }
}
