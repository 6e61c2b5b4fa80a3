using System.Diagnostics;

namespace Lumavo.Group;

/// <summary>A program of this house, started for the group and ended with it.</summary>
internal class Child : IDisposable
{
    private readonly Process process;
    private bool isGone;

    public Child(string program, params IEnumerable<string> arguments)
    {
        process = new() { StartInfo = new(program, arguments) { RedirectStandardOutput = true, RedirectStandardInput = true } };
        process.Start();
        // What it needs to get going comes before any answer.
        process.StandardInput.AutoFlush = true;
    }

    public int Id => process.Id;

    public void Tell(string line) => process.StandardInput.WriteLine(line);

    /// <summary>The next line that it says; none when it has ended.</summary>
    public string? Hear() => process.StandardOutput.ReadLine();

    /// <summary>The exit status.</summary>
    public int WaitForEnd()
    {
        process.StandardInput.Close();
        process.WaitForExit();
        return process.ExitCode;
    }

    /// <summary>At once, without a word of warning.</summary>
    public void Dispose()
    {
        if (isGone) return;
        isGone = true;
        if (!process.HasExited) process.Kill();
        process.WaitForExit();
        process.Dispose();
    }
}
