namespace Lumavo.Engine;

/// <summary>What a film hears, in step with its pictures: where nothing came, there is silence.</summary>
internal sealed class FilmSound(Microphone microphone) : IDisposable
{
    /// <summary>Sound comes in blocks, and the first takes a while; only a longer silence is a gap.</summary>
    private const double LongestGap = 0.5, LongestStart = 2;

    private static readonly float[] Silence = new float[2 * Mixer.Frequency / 10];

    private readonly float[] block = new float[2 * Mixer.Frequency / 10];
    private long written;

    public bool HasLostMicrophone { get; private set; }

    private double Length => (double)written / Mixer.Frequency;

    /// <summary>Writes all that was heard up to now.</summary>
    public void WriteTo(MatroskaWriter film, double now)
    {
        for (int samples; (samples = microphone.Read(block)) > 0;)
        {
            // The device needed a moment to open its ear.
            if (written == 0) Fill(film, now - samples / 2.0 / Mixer.Frequency);
            Write(film, block.AsSpan(0, samples));
        }
        if (now - Length < (written == 0 ? LongestStart : LongestGap)) return;
        if (microphone.HearsRoom)
        {
            microphone.LoseRoom();
            HasLostMicrophone = true;
        }
        Fill(film, now);
    }

    /// <summary>The rest, so that the sound ends with the pictures.</summary>
    public void Finish(MatroskaWriter film, double end)
    {
        WriteTo(film, end);
        Fill(film, end);
    }

    public void Dispose() => microphone.Dispose();

    private void Fill(MatroskaWriter film, double until)
    {
        for (long left; (left = (long)(until * Mixer.Frequency) - written) > 0;)
            Write(film, Silence.AsSpan(0, (int)Math.Min(Silence.Length, 2 * left)));
    }

    private void Write(MatroskaWriter film, ReadOnlySpan<float> stereo)
    {
        film.AddSound(Length, stereo);
        written += stereo.Length / 2;
    }
}
