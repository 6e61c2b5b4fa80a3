namespace Lumavo.Network;

/// <summary>What this device has sent lately. The relay lets go of those who send without end; this keeps well below what it bears.</summary>
internal sealed class Outflow
{
    private const int MostMessagesPerSecond = 200;
    private const double MostBytes = 8 << 20, BytesPerSecond = 200 << 10;

    private double bytes, lastSent, second;
    private int messages;

    /// <summary>What can wait should.</summary>
    public bool IsFull
    {
        get
        {
            PassTime();
            return messages >= MostMessagesPerSecond || bytes >= MostBytes;
        }
    }

    public void Note(int size)
    {
        PassTime();
        messages++;
        bytes += size;
    }

    private void PassTime()
    {
        double now = Clock.RealTime;
        bytes = Math.Max(0, bytes - (now - lastSent) * BytesPerSecond);
        lastSent = now;
        if (now - second < 1) return;
        (second, messages) = (now, 0);
    }
}
