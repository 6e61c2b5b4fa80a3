/*
 * Turns the command line into the settings of one run. Read starts from the defaults and takes one
 * argument after another from a queue, where an option with a value takes the next one too. The
 * first argument that doesn't fit ends the reading with null, so a caller never gets half of the
 * options.
 */
using System.Globalization;

namespace Lumavo.Group;

internal sealed record GroupOptions
{
    public const string Help = """
        A guide and guests walk together on one desk, each with a device of its own.

          ./group [GUESTS] [OPTIONS]      opens their windows; ends when the guide's is closed

          --headless    plays a whole visit without windows and tells whether all saw the same
          --steps N     then lets the guide change the scene N times (20)
          --loss N      packets of a hundred that get lost on each device's way to the relay, each way
          --delay MS    what each packet takes on that way
          --trouble     then cuts lines, stops devices, and kills relay and guide
        """;

    public int Guests { get; init; } = 2;
    public bool IsHeadless { get; init; }
    public int Steps { get; init; } = 20;
    public int Loss { get; init; }
    public int Delay { get; init; }
    public bool HasTrouble { get; init; }

    /// <summary>None when the arguments make no sense.</summary>
    public static GroupOptions? Read(string[] arguments)
    {
        var options = new GroupOptions();
        var left = new Queue<string>(arguments);
        while (left.TryDequeue(out var name))
            switch (name)
            {
                case "--headless": options = options with { IsHeadless = true }; break;
                case "--trouble": options = options with { HasTrouble = true }; break;
                // When the number is missing or malformed, the case doesn't match and the name
                // falls through to the default, where "--steps" is no count of guests and the
                // answer is null.
                case "--steps" when Number() is { } steps: options = options with { Steps = steps }; break;
                // 99 is the most that is taken; 100 ends in the default and so in null.
                case "--loss" when Number() is { } loss and < 100: options = options with { Loss = loss }; break;
                case "--delay" when Number() is { } delay: options = options with { Delay = delay }; break;
                default:
                    // A bare number is the count of guests, from 1 to 30; given twice, the later
                    // one holds.
                    if (!TryRead(name, out int guests) || guests is < 1 or > 30) return null;
                    options = options with { Guests = guests };
                    break;
            }
        return options;

        int? Number() => left.TryDequeue(out var text) && TryRead(text, out int number) ? number : null;
    }

    /// <summary>
    /// Digits only: a sign, a space or a value too large for an int is refused, so no option can be
    /// negative.
    /// </summary>
    private static bool TryRead(string text, out int number) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out number);
}
