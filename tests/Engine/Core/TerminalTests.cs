/*
 * Checks that Terminal.Tell turns to Console.Error when Console.Out throws, and that neither it
 * nor Log throws when both refuse. Unwilling stands in for a stream that refuses. The console is
 * shared by the whole process, so the finally block restores both writers.
 */
using System.Text;

namespace Lumavo.Engine.Tests;

public sealed class TerminalTests
{
    /// <summary>On a full disk, and where the output is closed.</summary>
    [Fact]
    public void What_the_output_does_not_take_is_said_beside_it_and_without_both_the_program_goes_on()
    {
        Host.Reset();
        var (output, beside) = (Console.Out, Console.Error);
        try
        {
            // Both kinds of exception have to be caught, as UnauthorizedAccessException is not an
            // IOException.
            foreach (var refusal in (Exception[])[new IOException("No space left"), new UnauthorizedAccessException()])
            {
                using var said = new StringWriter();
                Console.SetOut(new Unwilling(refusal));
                Console.SetError(said);
                Terminal.Tell("The address");
                Assert.Equal("The address\n", said.ToString());

                // Nothing is asserted from here on: the calls pass by returning without an
                // exception.
                Console.SetError(new Unwilling(refusal));
                Terminal.Tell("The address");
                Log.Error("The file is no picture.");
                Log.Exception(refusal);
            }
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(beside);
        }
    }

    private sealed class Unwilling(Exception refusal) : TextWriter
    {
        public override Encoding Encoding => Encoding.UTF8;

        /// <summary>
        /// Only this overload refuses; it is the one a call with a string reaches.
        /// </summary>
        public override void WriteLine(string? value) => throw refusal;
    }
}
