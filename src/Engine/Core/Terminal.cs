namespace Lumavo.Engine;

/// <summary>Lines for whoever runs the program. It goes on where nobody can read them: on a full disk, or where the output is closed.</summary>
public static class Terminal
{
    /// <summary>What the output doesn't take is said beside it: some of it is told only once.</summary>
    public static void Tell(string line)
    {
        if (!Takes(Console.Out, line)) Remark(line);
    }

    /// <summary>Beside the output, which may go to another program.</summary>
    public static void Remark(string? line) => Takes(Console.Error, line);

    private static bool Takes(TextWriter output, string? line)
    {
        try
        {
            output.WriteLine(line);
            return true;
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }
}
