using System.Globalization;
using System.Numerics;
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using Newtonsoft.Json.Linq;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Lumavo.Desktop.Tests;

/// <summary>
/// A whole visit to the simulated town, headless and as fast as it can. It sends the commands of the scripts, so what it
/// does a person's hands could do; an error in the log fails the step in which it happens.
/// </summary>
public sealed class Visit : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-visit-").FullName;
    private readonly Tour tour;
    private readonly ScriptPlayer player;

    private Visit(string edition, DeviceProfile device)
    {
        Host.Reset();
        Host.Start(new() { DataFolder = folder, Device = device });
        tour = new Tour(Edition.Load(edition));
        player = new ScriptPlayer(new Pace(isReal: false));
        tour.AddCommands(player);
        Scenes.Load(0);
        Wait(0.1);
    }

    public static Visit Start(string edition, DeviceProfile? device = null) => new(edition, device ?? DeviceProfile.Tablet);

    /// <summary>The last toast that is shown, by its term; "" for none.</summary>
    public string Toast => (player.State("toasts") as JArray)?.LastOrDefault()?.ToString() ?? "";

    public IReadOnlyList<string> Texts => [.. Sight.Texts];

    /// <summary>Metres east and north in the place.</summary>
    public Vector2 Position => player.State("position") is { } at ? new((float)at["x"]!, (float)at["z"]!) : default;

    public string State(string key) => player.State(key)?.ToString() ?? "";

    public void Tap(string textOrTerm) => player.Do($"tap {Quote(textOrTerm)}");

    public void Type(string text) => player.Do($"type {Quote(text)}");

    public void WalkTo(string station, float stopAt = 0) => player.Do($"walk-to station {Quote(station)} {Number(stopAt)}");

    public void LookAt(string thing) => player.Do($"look-at {Quote(thing)}");

    public void Wait(double seconds) => player.Do($"wait {Number(seconds)}");

    public void WaitFor(string textOrTerm, double seconds = 10) => player.Do($"wait-for {Quote(textOrTerm)} {Number(seconds)}");

    public void WaitForState(string key, string value, double seconds = 10) => player.Do($"wait-for state {key} {Quote(value)} {Number(seconds)}");

    /// <summary>Any line of a script.</summary>
    public void Do(string command) => player.Do(command);

    public void Dispose()
    {
        player.Dispose();
        tour.Dispose();
        Host.Reset();
        Directory.Delete(folder, recursive: true);
    }

    private static string Quote(string text) => $"\"{text.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("\n", "\\n")}\"";

    private static string Number(double value) => value.ToString(CultureInfo.InvariantCulture);
}
