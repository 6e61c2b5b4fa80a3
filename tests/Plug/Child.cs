/*
 * Starts this same executable with other arguments and gathers its output, so that a test can wait
 * for a word, read the last number reported and kill the process at will. The output arrives on
 * another thread than the one that reads it, so both go through the lock on the list. Serve
 * belongs to the other side: it runs inside a child that was started as the server.
 */
using System.Diagnostics;
using System.Reflection;

namespace Lumavo.Plug;

/// <summary>This program once more, in another role, until somebody kills it.</summary>
internal sealed class Child : IDisposable
{
    private readonly Process process;
    private readonly List<string> lines = [];

    public Child(params string[] arguments)
    {
        process = new() { StartInfo = new(Environment.ProcessPath!, arguments) { RedirectStandardOutput = true } };
        process.OutputDataReceived += (_, line) => Add(line.Data);
        process.Start();
        process.BeginOutputReadLine();
    }

    /// <summary>
    /// Top-level statements compile to a private method, which only reflection reaches. The
    /// brackets around options pass the array as one argument instead of spreading it.
    /// </summary>
    public static async Task<int> Serve(string[] options) =>
        await (Task<int>)Assembly.Load("Lumavo.ContentServer").GetTypes().Single(type => type.Name == "Program")
            .GetMethod("<Main>$", BindingFlags.Static | BindingFlags.NonPublic)!.Invoke(null, [options])!;

    public string[] Lines
    {
        // A copy, so that a caller can go through it while more lines arrive.
        get { lock (lines) return [.. lines]; }
    }

    /// <summary>The number behind the last line that begins with the word; 0 when there is none.</summary>
    public int Last(string word) =>
        Lines.LastOrDefault(line => line.StartsWith(word + " ", StringComparison.Ordinal)) is { } line
            ? int.Parse(line.Split(' ')[1], System.Globalization.CultureInfo.InvariantCulture)
            : 0;

    public string WaitFor(string beginning)
    {
        // Looks through all lines from the start, so one that came before the call counts too.
        // Gives up after 60 seconds.
        for (var waiting = Stopwatch.StartNew(); waiting.Elapsed.TotalSeconds < 60; Thread.Sleep(5))
        {
            if (Lines.FirstOrDefault(line => line.StartsWith(beginning, StringComparison.Ordinal)) is { } line) return line;
            if (process.HasExited) break;
        }
        throw new InvalidOperationException($"\"{beginning}\" was never said, but: {string.Join(" | ", Lines.TakeLast(5))}");
    }

    /// <summary>At once, without a word of warning; all that was said before is heard.</summary>
    public void Kill()
    {
        process.Kill();
        // Without a time limit this also waits for the redirected output to end, so Last is final
        // afterwards.
        process.WaitForExit();
    }

    public void WaitForEnd() => process.WaitForExit();

    public void Dispose()
    {
        if (!process.HasExited) Kill();
        process.Dispose();
    }

    private void Add(string? line)
    {
        // Null marks the end of the output.
        if (line == null) return;
        lock (lines) lines.Add(line);
    }
}
