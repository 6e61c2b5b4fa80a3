using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>Carries out script lines, each by the command that bears its first word.</summary>
public sealed class ScriptPlayer : IDisposable
{
    private readonly Dictionary<string, Func<ScriptLine, JToken?>> commands = [];
    private readonly Dictionary<string, Func<JToken?>> states = [];
    private readonly List<string> errors = [];
    private readonly EarCommands listener;

    public ScriptPlayer(Pace pace)
    {
        Pace = pace;
        Log.Written += Watch;
        new HandCommands(this);
        new WatchCommands(this);
        listener = new EarCommands(this);
    }

    public Pace Pace { get; }

    /// <summary>Somebody was told how things stand: news begins anew.</summary>
    public Action? TellsState { get; set; }

    public void Add(string command, Func<ScriptLine, JToken?> action) => commands.Add(command, action);

    public void Add(string command, Action<ScriptLine> action) => commands.Add(command, line =>
    {
        action(line);
        return null;
    });

    /// <summary>Something that the command "state" tells and that can be waited for.</summary>
    public void AddState(string key, Func<JToken?> value) => states.Add(key, value);

    /// <summary>Answers what the command tells, if anything. Throws a <see cref="ScriptException"/> when it can't be done.</summary>
    public JToken? Do(string text)
    {
        if (ScriptLine.Parse(text) is not { } line) return null;
        if (!commands.TryGetValue(line.Command, out var action))
            throw new UsageException($"There is no command {line.Command}. Known are: {string.Join(", ", commands.Keys)}.");
        var answer = action(line);
        if (errors.Count == 0) return answer;
        var logged = string.Join("\n", errors);
        errors.Clear();
        throw new ScriptException($"The program logged an error: {logged}");
    }

    public JObject State() => new(states.Select(state => new JProperty(state.Key, state.Value())));

    public JToken? State(string key) =>
        states.TryGetValue(key, out var value) ? value()
        : throw new UsageException($"There is no state {key}. Known are: {string.Join(", ", states.Keys)}.");

    public void Dispose()
    {
        Log.Written -= Watch;
        listener.Dispose();
    }

    private void Watch(LogLine line)
    {
        if (line.Kind is not (LogKind.Error or LogKind.Exception)) return;
        lock (errors) errors.Add(line.Text);
    }
}
