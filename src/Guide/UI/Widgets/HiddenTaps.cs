namespace Lumavo.UI.Widgets;

/// <summary>Counts taps on a sign that hides a way in: the third of three quick ones opens it.</summary>
public sealed class HiddenTaps
{
    private const double TapWindow = 1.5;
    private const int TapsAfterFirst = 2;

    private int numberOfClicks;
    private double timeSinceLastClick = double.NegativeInfinity;

    /// <summary>Whether this tap opens it. The next series begins with the same tap.</summary>
    public bool Count()
    {
        bool isQuick = Clock.Time - timeSinceLastClick <= TapWindow;
        if (isQuick && ++numberOfClicks < TapsAfterFirst) return false;
        (numberOfClicks, timeSinceLastClick) = (0, Clock.Time);
        return isQuick;
    }
}
