/*
 * Turns the command line into the settings that Server starts with, beginning with the defaults
 * and replacing one for each argument understood; Program shows the help when Read gives none.
 */
namespace Lumavo.Relay;

internal sealed record RelayOptions
{
    public const string Help = """
        Joins the devices of groups, so that they can talk to each other.

          --port N    where it answers (9050); 0 takes any free port
          --network   answers other devices too, not only this machine; what they say isn't encrypted
          --data DIR  where it keeps its key (data/relay)

        Prints its address and key in one line, which ./run takes after --relay.
        """;

    public int Port { get; init; } = 9050;
    public bool AnswersNetwork { get; init; }
    public string Data { get; init; } = Path.Combine("data", "relay");

    /// <summary>None when the arguments make no sense.</summary>
    public static RelayOptions? Read(string[] arguments)
    {
        var options = new RelayOptions();
        var left = new Queue<string>(arguments);
        while (left.TryDequeue(out var name))
            switch (name)
            {
                // The guard already takes the value from the queue. When it is missing or outside
                // 0 to 65535, as in --port 70000, the case fails and default refuses the whole
                // line. An option given twice keeps its last value.
                case "--port" when left.TryDequeue(out var text) && ushort.TryParse(text, out ushort port): options = options with { Port = port }; break;
                case "--data" when left.TryDequeue(out var folder) && folder != "": options = options with { Data = folder }; break;
                case "--network": options = options with { AnswersNetwork = true }; break;
                default: return null;
            }
        return options;
    }
}

/// <summary>Why the relay can't start, said to whoever starts it.</summary>
internal sealed class RelayException(string message) : Exception(message);
