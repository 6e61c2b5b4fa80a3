using System.Globalization;
using System.Numerics;
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Tests;

/// <summary>
/// A whole visit to the simulated town, headless and as fast as it can. It sends the commands of the scripts, so what it
/// does a person's hands could do; an error in the log fails the step in which it happens.
/// </summary>
public sealed class Visit : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-visit-").FullName;
    private readonly Session session;

    private Visit(Options options)
    {
        Host.Reset();
        session = new Session(options with { Data = folder, Showing = options.Showing == Showing.Pictures ? Showing.Pictures : Showing.Nothing }, Open);
    }

    public static Visit Start(string edition = "demo", string device = "tablet") => Start(new Options { Edition = edition, Device = device });

    /// <summary>As the command line would, but without a window and with a new device.</summary>
    public static Visit Start(Options options) => new(options);

    /// <summary>The last toast that is shown, by its term; "" for none.</summary>
    public string Toast => (Player.State("toasts") as JArray)?.LastOrDefault()?.ToString() ?? "";

    public IReadOnlyList<string> Texts => [.. Sight.Texts];

    /// <summary>Metres east and north in the place.</summary>
    public Vector2 Position => Player.State("position") is { } at ? new((float)at["x"]!, (float)at["z"]!) : default;

    public string State(string key) => Player.State(key)?.ToString() ?? "";

    public void Tap(string textOrTerm) => Player.Do($"tap {Quote(textOrTerm)}");

    public void Type(string text) => Player.Do($"type {Quote(text)}");

    public void WalkTo(string station, float stopAt = 0) => Player.Do($"walk-to station {Quote(station)} {Number(stopAt)}");

    public void LookAt(string thing) => Player.Do($"look-at {Quote(thing)}");

    /// <summary>The visitor has allowed camera and location before, and knows what the camera is for.</summary>
    public static void AllowEverything()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
    }

    /// <summary>With the camera open, as the coaching asks for.</summary>
    public void SweepFloor()
    {
        Wait(1);
        Do("look 160 45");
        Do("look 200 45");
        Wait(1);
    }

    /// <summary>With the camera open at station 101: over the floor, then at the board, until the way to the scene is known.</summary>
    public void FindBoard()
    {
        SweepFloor();
        LookAt("101");
        WaitForState("ar", "directingToScene", 20);
    }

    public void Wait(double seconds) => Player.Do($"wait {Number(seconds)}");

    public void WaitFor(string textOrTerm, double seconds = 10) => Player.Do($"wait-for {Quote(textOrTerm)} {Number(seconds)}");

    public void WaitForState(string key, string value, double seconds = 10) => Player.Do($"wait-for state {key} {Quote(value)} {Number(seconds)}");

    /// <summary>Any line of a script.</summary>
    public void Do(string command) => Player.Do(command);

    public void Dispose()
    {
        session.Dispose();
        Host.Reset();
        Directory.Delete(folder, recursive: true);
    }

    private ScriptPlayer Player => session.Player;

    private static Tour Open(Options options)
    {
        if (options.Server is { } server) Network.ContentServer.TryUse(server);
        return new(Edition.Load(options.Edition), options.Place);
    }

    private static string Quote(string text) => $"\"{text.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("\n", "\\n")}\"";

    private static string Number(double value) => value.ToString(CultureInfo.InvariantCulture);
}
