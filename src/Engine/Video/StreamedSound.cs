namespace Lumavo.Engine;

/// <summary>The sound of a running video: a ring that the decoder fills and a take empties.</summary>
internal sealed class StreamedSound : ISamples
{
    private const int Frames = 1 << 18;

    /// <summary>So much must lie ahead before a take may go on, since it looks ahead itself.</summary>
    private const int Margin = 3072;

    private readonly short[] ring = new short[2 * Frames];
    private long written;
    private volatile bool complete;

    public int Frequency => Mixer.Frequency;
    public long Written => Volatile.Read(ref written);
    public long Length => complete ? Written : long.MaxValue;
    public long Ready => complete ? Length : Math.Max(0, Written - Margin);

    /// <summary>Whether samples that may still be heard would be overwritten by more.</summary>
    public bool IsFull(long heard) => written - heard > Frames * 3 / 4;

    public void Add(ReadOnlySpan<short> stereo)
    {
        for (var i = 0; i < stereo.Length; i++) ring[(2 * written + i) & (ring.Length - 1)] = stereo[i];
        Volatile.Write(ref written, written + stereo.Length / 2);
    }

    public void Complete() => complete = true;

    public void Read(long frame, Span<float> stereo, bool loop)
    {
        var end = Written;
        for (var i = 0; i < stereo.Length; i += 2, frame++)
        {
            var there = frame >= 0 && frame < end && frame > end - Frames;
            stereo[i] = there ? ring[2 * frame & (ring.Length - 1)] / 32768f : 0;
            stereo[i + 1] = there ? ring[(2 * frame & (ring.Length - 1)) + 1] / 32768f : 0;
        }
    }
}
