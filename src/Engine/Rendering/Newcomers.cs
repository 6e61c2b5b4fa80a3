using System.Diagnostics;

namespace Lumavo.Engine.Rendering;

/// <summary>
/// What was never drawn before takes longer than all the rest: the driver makes room and compiles. When a crowd appears,
/// it may come over several pictures, so that none of them is late.
/// </summary>
internal sealed class Newcomers
{
    private const double MostMilliseconds = 3, LeastMilliseconds = 0.5;

    private double left = double.PositiveInfinity;
    private long started;

    /// <summary>Whether somebody has to come with the next picture.</summary>
    public bool AreWaiting { get; private set; }

    /// <summary>Call it before each picture. A frame that has already had much to do leaves them less time.</summary>
    public void Begin(bool mayWait)
    {
        left = mayWait ? Math.Max(MostMilliseconds - Host.TimeInFrame / 2, LeastMilliseconds) : double.PositiveInfinity;
        AreWaiting = false;
    }

    /// <summary>False when it isn't the next one's turn yet; after true, draw it and call <see cref="Leave"/>.</summary>
    public bool Enter()
    {
        AreWaiting |= left <= 0;
        started = Stopwatch.GetTimestamp();
        return left > 0;
    }

    public void Leave() => left -= Stopwatch.GetElapsedTime(started).TotalMilliseconds;
}
