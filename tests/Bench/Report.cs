/*
 * Prints both 99th percentiles, our garbage and the ratio of the times; the limit stands beside it
 * for the reader and stops nothing.
 */
namespace Lumavo.Bench;

/// <summary>Prints each measurement beside its yardstick.</summary>
public static class Report
{
    public static void Compare(string what, double limit, Cost ours, string yardstick, Cost theirs) =>
        Console.WriteLine($"{what}: {ours.Milliseconds:0.000} ms, {ours.BytesPerFrame} B a frame; {yardstick}: {theirs.Milliseconds:0.000} ms; "
            + $"{ours.Milliseconds / theirs.Milliseconds:0.00} times (at most {limit:0.0#})");
}
