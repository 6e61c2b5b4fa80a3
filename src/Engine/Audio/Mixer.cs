namespace Lumavo.Engine;

/// <summary>Adds up all takes. The main thread adds them, one other thread (or none) renders; neither waits for the other.</summary>
internal sealed class Mixer
{
    public const int Frequency = 48000;

    private const float Knee = 0.8f;
    private const float Ramp = 1f / 480;

    private volatile Take[] takes = [];
    private readonly float[] unheard = new float[2048];
    private float gain;

    /// <summary>Frames that are due, and the part of one that isn't yet.</summary>
    private double owed;

    /// <summary>What the device lets through, from 0 to 1.</summary>
    public volatile float Volume = 1;

    /// <summary>Somebody who hears all that the device plays, as loud as it is.</summary>
    public volatile SampleRing? Ear;

    /// <summary>Nothing is heard and no time passes.</summary>
    public volatile bool Suspended;

    public void Add(Take take) => Change(list => [.. list.Where(t => !t.Ended), take]);

    /// <summary>Fills the span with the next frames of everything that plays.</summary>
    public void Render(Span<float> stereo)
    {
        stereo.Clear();
        if (Suspended) return;
        var playing = takes;
        foreach (var take in playing) Mix(take, stereo);
        for (var i = 0; i < stereo.Length; i += 2)
        {
            gain += Math.Clamp(Volume - gain, -Ramp, Ramp);
            stereo[i] = Soften(stereo[i] * gain);
            stereo[i + 1] = Soften(stereo[i + 1] * gain);
        }
        Ear?.Write(stereo);
        Tidy(playing);
    }

    /// <summary>Lets time pass where no device plays; only for an ear is the sound made all the same.</summary>
    public void Skip(double seconds)
    {
        if (Ear is not null)
        {
            RenderUnheard(seconds);
            return;
        }
        var playing = takes;
        foreach (var take in playing) take.Skip(seconds);
        Tidy(playing);
    }

    public void Clear() => (takes, Ear) = ([], null);

    /// <summary>What nobody catches on the sound's thread would end the program, so a take that fails ends alone.</summary>
    private static void Mix(Take take, Span<float> stereo)
    {
        try
        {
            take.Mix(stereo, Frequency);
        }
        catch (Exception error)
        {
            take.End();
            Log.Exception(error);
        }
    }

    private void RenderUnheard(double seconds)
    {
        owed += seconds * Frequency;
        for (int left = (int)owed; left > 0; left -= unheard.Length / 2)
        {
            int frames = Math.Min(left, unheard.Length / 2);
            Render(unheard.AsSpan(0, 2 * frames));
            owed -= frames;
        }
    }

    private void Tidy(Take[] playing)
    {
        foreach (var take in playing)
        {
            if (!take.Ended) continue;
            Change(list => [.. list.Where(t => !t.Ended)]);
            return;
        }
    }

    private void Change(Func<Take[], Take[]> change)
    {
        Take[] before;
        do before = takes;
        while (Interlocked.CompareExchange(ref takes, change(before), before) != before);
    }

    /// <summary>Bends what would be cut off at 1.</summary>
    private static float Soften(float sample)
    {
        var size = MathF.Abs(sample);
        if (size <= Knee) return sample;
        var above = (size - Knee) / (1 - Knee);
        return MathF.CopySign(Knee + (1 - Knee) * above / (1 + above), sample);
    }
}
