using Newtonsoft.Json.Linq;

namespace Lumavo.Group;

/// <summary>A running copy of the program, told command by command what its visitor does.</summary>
internal sealed class Copy(string name, string program, params IEnumerable<string> arguments) : Child(program, arguments)
{
    public string Name => name;

    /// <summary>Every scene that came, with the time on the guide's clock.</summary>
    public List<(string Scene, long Time)> Scenes { get; } = [];

    /// <summary>What the copy said of itself last.</summary>
    public JObject Latest { get; private set; } = [];

    public JObject Do(string command)
    {
        Tell(command);
        var answer = JObject.Parse(Hear() ?? throw new InvalidOperationException($"{name} has ended at: {command}"));
        if (!(bool)answer["ok"]!) throw new InvalidOperationException($"{name}, {command}: {answer["error"]}\n{answer["state"]}");
        return answer;
    }

    public void Play(string script)
    {
        foreach (string line in File.ReadLines(script).Select(line => line.Trim()).Where(line => line.Length > 0 && line[0] != '#')) Do(line);
    }

    public JObject Look()
    {
        var state = Latest = (JObject)Do("state")["answer"]!;
        if (state["group"] is JObject group && (string?)state["scene"] is { } scene && (long)group["scene since"]! is var time
            && (Scenes.Count == 0 || Scenes[^1].Scene != scene || time - Scenes[^1].Time > 500)) Scenes.Add((scene, time));
        return state;
    }
}
