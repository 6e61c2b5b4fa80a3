/*
 * Feeds script lines one at a time to the session's player and prints a JSON object for each
 * command, stopping at the first failure. Lines come lazily from a file or from standard input, so
 * a command is finished before the next line is asked for. With live input, the same loop also
 * keeps frames playing while no line has arrived.
 */
using System.Collections.Concurrent;
using Lumavo.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>Plays a script from a file or from standard input and answers each command with a line of JSON.</summary>
public static class ScriptRun
{
    /// <summary>Whether every command could be carried out; the first that fails ends the run.</summary>
    public static bool Play(string source, Session session)
    {
        foreach (var line in source == "-" ? FromInput(session) : FromFile(source))
        {
            // A program that is quitting ends the run without a failure: Play still returns true.
            if (App.WantsToQuit) break;
            try
            {
                // Blank lines and comments get no answer. Parsing stands inside the try because an
                // unclosed quote throws and has to be answered like a failed command.
                if (ScriptLine.Parse(line) is null) continue;
                Answer(new JObject { ["ok"] = true, ["did"] = line.Trim(), ["answer"] = session.Player.Do(line) });
            }
            catch (Exception failure) when (failure is ScriptException or UsageException or IOException or UnauthorizedAccessException)
            {
                Answer(new JObject { ["ok"] = false, ["did"] = line.Trim(), ["error"] = failure.Message, ["state"] = session.Player.State() });
                return false;
            }
        }
        return true;
    }

    private static void Answer(JObject answer)
    {
        // A command that tells nothing leaves a JSON null here; the key is dropped so that
        // "answer" appears only with content.
        if (answer["answer"] is { Type: JTokenType.Null }) answer.Remove("answer");
        try
        {
            Console.WriteLine(answer.ToString(Formatting.None));
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            throw new UsageException($"The script's answers can't be written ({refusal.Message}).");
        }
    }

    /// <summary>
    /// No yield in here, so a missing script is refused at the call, outside Play's try: the
    /// exception reaches Play's caller instead of becoming an answer.
    /// </summary>
    private static IEnumerable<string> FromFile(string source)
    {
        if (!File.Exists(source)) throw new UsageException($"There is no script {source}.");
        try
        {
            return File.ReadLines(source);
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            throw new UsageException($"The script {source} can't be read: {refusal.Message}");
        }
    }

    // The window lives on while the next line is being written.
    private static IEnumerable<string> FromInput(Session session)
    {
        // Stepped, no frame is played while ReadLine waits, so a slow writer costs the script no
        // program time.
        if (Host.IsStepped)
        {
            while (Console.ReadLine() is { } line) yield return line;
            yield break;
        }
        // ReadLine blocks, so another thread does the reading and this one stays free to play
        // frames.
        var lines = new BlockingCollection<string>();
        _ = Task.Run(() =>
        {
            while (Console.ReadLine() is { } line) lines.Add(line);
            lines.CompleteAdding();
        });
        // IsCompleted turns true only when input has ended and the queue is empty, so lines
        // already read are still played.
        while (!lines.IsCompleted && !App.WantsToQuit)
        {
            // TryTake returns at once; with nothing queued, one frame passes before the next look.
            if (lines.TryTake(out var line)) yield return line;
            else session.Player.Pace.Step();
        }
    }
}
