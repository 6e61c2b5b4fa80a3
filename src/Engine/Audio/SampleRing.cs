namespace Lumavo.Engine;

/// <summary>Stereo samples on their way from one thread to another. What isn't fetched within some seconds is lost, the oldest first.</summary>
internal sealed class SampleRing
{
    private const int Frames = 4 * Mixer.Frequency;

    private readonly float[] ring = new float[2 * Frames];
    private readonly Lock access = new();
    private int first, count;

    public void Write(ReadOnlySpan<float> stereo)
    {
        lock (access)
        {
            foreach (float sample in stereo)
            {
                ring[(first + count) % ring.Length] = sample;
                if (count < ring.Length) count++;
                else first = (first + 1) % ring.Length;
            }
        }
    }

    /// <summary>Answers how many samples it had.</summary>
    public int Read(Span<float> stereo)
    {
        lock (access)
        {
            int taken = Math.Min(stereo.Length, count);
            for (int i = 0; i < taken; i++) stereo[i] = ring[(first + i) % ring.Length];
            first = (first + taken) % ring.Length;
            count -= taken;
            return taken;
        }
    }
}
