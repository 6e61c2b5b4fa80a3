/*
 * Sends an error and an exception through Log while Console.Error points at a StringWriter, then
 * checks the text line by line. The console belongs to the whole process, so the finally block
 * gives it back even after a failure.
 */
namespace Lumavo.Engine.Tests;

public sealed class LogTests
{
    [Fact]
    public void The_terminal_hears_an_error_in_one_line_and_an_exception_with_its_stack()
    {
        Host.Reset();
        var before = Console.Error;
        using var said = new StringWriter();
        Console.SetError(said);
        try
        {
            Log.Error("The file is no picture.");
            // The exception is really thrown and caught, because only then does it carry a stack;
            // its first frame names this class.
            Log.Exception(Assert.Throws<IOException>((Action)(static () => throw new IOException("The disk is full."))));
        }
        finally
        {
            Console.SetError(before);
        }
        string[] lines = said.ToString().Split('\n');
        Assert.Equal(["The file is no picture.", "System.IO.IOException: The disk is full."], lines[..2]);
        Assert.Contains(nameof(LogTests), lines[2]);
    }
}
