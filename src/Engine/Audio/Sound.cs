/*
 * Holds a sound in memory and serves it as stereo floats from any frame on. The public Read splits
 * a looping request into runs that each stay inside the sound, and the private Read fills one run,
 * with silence wherever there are no frames. CopyTo and Write work on the interleaved samples as
 * they are stored, without spreading mono to two sides.
 */
namespace Lumavo.Engine;

/// <summary>A whole decoded sound: interleaved 16-bit samples of one or two channels.</summary>
internal sealed class Sound : ISamples
{
    /// <summary>
    /// At 48,000 Hz in stereo this is about 69 minutes.
    /// </summary>
    public const long MostSamples = 400_000_000;

    private const float Scale = 1f / 32768;

    private readonly short[] samples;

    public Sound(short[] samples, int channels, int frequency)
    {
        if (channels is < 1 or > 2) throw new InvalidDataException($"a sound of {channels} channels");
        if (frequency is < 1000 or > 384_000) throw new InvalidDataException($"a sound of {frequency} Hz");
        // The array is kept, not copied, so Write changes the caller's array too.
        this.samples = samples;
        Channels = channels;
        Frequency = frequency;
        Length = samples.Length / channels;
    }

    public int Channels { get; }
    public int Frequency { get; }
    public long Length { get; }
    public long Ready => Length;

    public double Seconds => (double)Length / Frequency;

    public void Read(long frame, Span<float> stereo, bool loop)
    {
        // An empty sound can't loop, since the modulo below would divide by zero; it reads as
        // silence.
        if (!loop || Length == 0)
        {
            Read(frame, stereo);
            return;
        }
        while (stereo.Length > 0)
        {
            // Adding Length brings negative frames into range: with 100 frames, -1 becomes 99, so
            // one frame is read before going on at 0.
            frame = (frame % Length + Length) % Length;
            var run = stereo[..(int)Math.Min(stereo.Length, 2 * (Length - frame))];
            Read(frame, run);
            stereo = stereo[run.Length..];
            frame = 0;
        }
    }

    private void Read(long frame, Span<float> stereo)
    {
        var frames = stereo.Length / 2;
        // Silent frames before the sound, then those it has. From frame -3, ten frames of a
        // five-frame sound give 3 silent, 5 present and 2 silent.
        var before = (int)Math.Clamp(-frame, 0, frames);
        var present = (int)Math.Clamp(Length - frame - before, 0, frames - before);
        stereo[..(before * 2)].Clear();
        stereo[((before + present) * 2)..].Clear();
        if (present == 0) return;

        var wanted = stereo.Slice(before * 2, present * 2);
        if (Channels == 2) Convert(samples.AsSpan((int)(frame + before) * 2, wanted.Length), wanted);
        else Spread(samples.AsSpan((int)(frame + before), present), wanted);
    }

    /// <summary>Copies interleaved samples from a frame on and answers how many there were.</summary>
    public int CopyTo(Span<float> target, int frame)
    {
        var first = Math.Clamp((long)frame * Channels, 0, samples.Length);
        var count = (int)Math.Min(target.Length, samples.Length - first);
        Convert(samples.AsSpan((int)first, count), target);
        return count;
    }

    /// <summary>Overwrites interleaved samples from a frame on, and goes on at the beginning when the end is reached.</summary>
    public void Write(long frame, ReadOnlySpan<float> interleaved)
    {
        // The frame must not be negative, as the remainder would be a negative index.
        long at = frame * Channels;
        foreach (float sample in interleaved) samples[at++ % samples.Length] = SampleBuffer.ToShort(sample);
    }

    private static void Convert(ReadOnlySpan<short> from, Span<float> to)
    {
        for (var i = 0; i < from.Length; i++) to[i] = from[i] * Scale;
    }

    private static void Spread(ReadOnlySpan<short> from, Span<float> to)
    {
        for (var i = 0; i < from.Length; i++) to[2 * i] = to[2 * i + 1] = from[i] * Scale;
    }
}
