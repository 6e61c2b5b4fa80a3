/*
 * Adds the commands that let time pass, test what is shown or reported, and take measurements or
 * pictures, together with the states "texts", "album" and "fps". wait-for and expect share
 * ReadCondition, which turns words into a test that can be asked repeatedly and a phrase for the
 * error. wait-for repeats that test frame by frame through Pace, while expect asks it once. State
 * values are compared as text by Is.
 */
using System.Diagnostics;
using System.Globalization;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>Waiting, checking and looking.</summary>
internal sealed class WatchCommands
{
    /// <summary>
    /// Seconds that wait-for allows when the line names no limit.
    /// </summary>
    private const float Patience = 10;

    private readonly ScriptPlayer player;
    private readonly Pace pace;

    public WatchCommands(ScriptPlayer player)
    {
        this.player = player;
        pace = player.Pace;
        player.Add("wait", line => pace.Pass(line.Number("seconds")));
        player.Add("wait-for", WaitFor);
        player.Add("expect", line => Expect(line, wanted: true));
        player.Add("expect-not", line => Expect(line, wanted: false));
        player.Add("state", TellState);
        player.Add("resources", _ => Resources());
        player.Add("frames", _ => pace.Frames.Take());
        player.Add("screenshot", TakePicture);

        // States are functions, so each question gets the values of that moment.
        player.AddState("texts", () => new JArray(Sight.Texts));
        player.AddState("album", () => new JArray(Album.Entries.Select(Path.GetFileName)));
        // The floor of 0.001 s avoids a division by zero and caps the figure at 1000; a frame of
        // 0.05 s gives 20.
        player.AddState("fps", () => Math.Round(1 / Math.Max(Clock.RealDelta, 0.001f)));
    }

    private JToken? TellState(ScriptLine line)
    {
        var answer = line.HasMore ? player.State(line.Text("a key")) : player.State();
        line.End();
        // Called only after End has accepted the line, so a refused command doesn't make the news
        // begin anew.
        player.TellsState?.Invoke();
        return answer;
    }

    private void WaitFor(ScriptLine line)
    {
        // The condition takes its words first, leaving the limit as the next one: wait-for Ready
        // 30. Until tests before it looks at the clock, so a limit of 0 still succeeds if the
        // condition holds already.
        var (holds, wish) = ReadCondition(line);
        var limit = line.Number("seconds", Patience);
        if (!pace.Until(holds, limit)) throw new ScriptException($"{limit} s passed without {wish}.");
    }

    private void Expect(ScriptLine line, bool wanted)
    {
        var (holds, wish) = ReadCondition(line);
        // No frame passes here; what needs time to appear has to be waited for first.
        if (holds() != wanted) throw new ScriptException(wanted ? $"There is no {wish}." : $"There is {wish}.");
    }

    private (Func<bool> Holds, string Wish) ReadCondition(ScriptLine line)
    {
        if (!line.Takes("state"))
        {
            var text = line.Text("a text or term");
            return (() => Sight.Shows(text), $"\"{text}\" on the screen");
        }
        var (key, value) = (line.Text("a key"), line.Text("a value"));
        // Asked once for its exception alone: an unknown key is refused while the line is being
        // read. The returned test asks for the state afresh each time.
        _ = player.State(key);
        return (() => Is(player.State(key), value), $"{key} {value}");
    }

    /// <summary>What a leak would make grow. Sockets and threads are told by Linux only.</summary>
    private static JObject Resources()
    {
        // Objects with finalizers outlive the first collection; the second can free them once
        // their finalizers have run.
        for (var i = 0; i < 2; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        using var process = Process.GetCurrentProcess();
        return new JObject
        {
            ["managed MB"] = Math.Round(GC.GetTotalMemory(true) / 1e6, 1),
            ["resident MB"] = Math.Round(process.WorkingSet64 / 1e6),
            ["threads"] = process.Threads.Count,
            ["sockets"] = OpenFiles().Count(target => target.StartsWith("socket:", StringComparison.Ordinal)),
            ["files"] = OpenFiles().Count(),
            ["GPU objects"] = Graphics.CountObjects(),
            ["nodes"] = Scenes.FindNodes(includeInactive: true).Count(),
        };
    }

    /// <summary>
    /// Each entry in that directory is a link to what the process holds open, and a socket's target
    /// starts with "socket:". Elsewhere the list is empty, so both counts are 0.
    /// </summary>
    private static IEnumerable<string> OpenFiles() => !OperatingSystem.IsLinux() ? []
        : Directory.EnumerateFiles("/proc/self/fd").Select(file => new FileInfo(file).LinkTarget).OfType<string>();

    private static JToken TakePicture(ScriptLine line)
    {
        var path = Path.GetFullPath(line.Text("a file"));
        // Without a picture nothing is written, and the command answers with this sentence instead
        // of failing, so the script goes on.
        if (Host.Screenshot() is not { } picture) return "not drawn; --offscreen can take pictures";
        Files.Write(path, picture);
        return path;
    }

    /// <summary>
    /// A list or object matches if anything inside it does, at any depth, so an empty one matches
    /// nothing, not even "none". Numbers are written with a point whatever the system's language:
    /// 0.5 matches "0.5". True and false ignore case, other text doesn't, and a missing value
    /// matches "none".
    /// </summary>
    private static bool Is(JToken? state, string value) => state switch
    {
        JArray list => list.Any(entry => Is(entry, value)),
        JObject thing => thing.Properties().Any(property => Is(property.Value, value)),
        JValue { Value: IFormattable number } => number.ToString(null, CultureInfo.InvariantCulture) == value,
        JValue { Value: bool flag } => flag.ToString().Equals(value, StringComparison.OrdinalIgnoreCase),
        JValue { Value: { } other } => other.ToString() == value,
        _ => value == "none",
    };
}
