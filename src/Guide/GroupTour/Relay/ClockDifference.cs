namespace Lumavo.Network;

/// <summary>
/// By how much another device's clock is ahead of ours. Of the messages of the last seconds the quickest tells it best;
/// what remains is its way.
/// </summary>
internal sealed class ClockDifference
{
    private const long HalfOfMemory = 5000;

    private long since, best = long.MinValue, bestBefore = long.MinValue;

    /// <param name="theirs">Their clock when the message left, in milliseconds.</param>
    /// <param name="ours">Our clock now.</param>
    /// <param name="way">How long a quick message is under way.</param>
    public long Learn(long theirs, long ours, long way)
    {
        // Ours may have been set back.
        if (Math.Abs(ours - since) > HalfOfMemory) (since, bestBefore, best) = (ours, best, long.MinValue);
        best = Math.Max(best, theirs - ours);
        return Math.Max(best, bestBefore) + way;
    }
}
