namespace Lumavo.General;

/// <summary>One log: lines from any thread, numbered from the start of the program. The oldest ones go when it grows long.</summary>
internal sealed class LogLines
{
    private const int MostLines = 20_000;

    private readonly List<string> lines = [];
    private int dropped;

    /// <summary>Something was added since the last <see cref="Read"/>.</summary>
    public volatile bool IsDirty;

    public void Add(string line)
    {
        lock (lines)
        {
            if (lines.Count == MostLines)
            {
                lines.RemoveRange(0, MostLines / 2);
                dropped += MostLines / 2;
            }
            lines.Add(line);
        }
        IsDirty = true;
    }

    /// <summary>Hands over every line from a number on, and answers the number that comes next.</summary>
    public int Read(int from, Action<int, string> take)
    {
        IsDirty = false;
        lock (lines)
        {
            for (int i = Math.Max(from, dropped); i < dropped + lines.Count; i++) take(i, lines[i - dropped]);
            return dropped + lines.Count;
        }
    }

    public void Clear()
    {
        lock (lines) lines.Clear();
        dropped = 0;
        IsDirty = false;
    }
}
