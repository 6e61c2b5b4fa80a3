using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// Plays a sound at one speed with the voice of another. It cuts the sound into grains of 40 ms and lays each
/// where it continues the wave of the one before, which keeps speech clear.
/// </summary>
internal sealed class Stretcher(Resampler resampler)
{
    private const int Hop = 960;
    private const int Search = 480;
    private const int Coarse = 6;

    private readonly float[] region = new float[2 * (2 * Search + 2 * Hop)];
    private readonly float[] tail = new float[2 * Hop];
    private readonly float[] output = new float[2 * Hop];
    private readonly float[] tailMono = new float[Hop];
    private readonly float[] regionMono = new float[2 * Search + Hop];
    private readonly float[] tailCoarse = new float[Hop / Coarse];
    private readonly float[] regionCoarse = new float[(2 * Search + Hop) / Coarse];
    private int left;
    private bool begun;

    /// <summary>Fills the span with the sound from a position on.</summary>
    /// <param name="advance">Source frames that pass for each frame heard.</param>
    /// <param name="step">Source frames between two samples: the pitch of the voice.</param>
    public void Read(ISamples sound, double position, double advance, double step, Span<float> stereo, bool loop)
    {
        while (stereo.Length > 0)
        {
            if (left == 0) MakeHop(sound, position, step, loop);
            var run = Math.Min(left, stereo.Length / 2);
            output.AsSpan(2 * (Hop - left), 2 * run).CopyTo(stereo);
            left -= run;
            position += run * advance;
            stereo = stereo[(2 * run)..];
        }
    }

    private void MakeHop(ISamples sound, double position, double step, bool loop)
    {
        if (!begun) resampler.Read(sound, position, step, tail, loop);
        begun = true;

        resampler.Read(sound, position - Search * step, step, region, loop);
        var grain = region.AsSpan(2 * FindContinuation(), 4 * Hop);
        for (var i = 0; i < Hop; i++)
        {
            var fade = 0.5f - 0.5f * MathF.Cos(MathF.PI * (i + 0.5f) / Hop);
            output[2 * i] = tail[2 * i] + (grain[2 * i] - tail[2 * i]) * fade;
            output[2 * i + 1] = tail[2 * i + 1] + (grain[2 * i + 1] - tail[2 * i + 1]) * fade;
        }
        grain[(2 * Hop)..].CopyTo(tail);
        left = Hop;
    }

    /// <summary>Where in the region the wave is most like the one that would have followed.</summary>
    private int FindContinuation()
    {
        ToMono(tail, tailMono);
        ToMono(region.AsSpan(0, 2 * regionMono.Length), regionMono);
        Thin(tailMono, tailCoarse);
        Thin(regionMono, regionCoarse);

        var rough = Coarse * Best(tailCoarse, regionCoarse, 0, 2 * Search / Coarse);
        return Best(tailMono, regionMono, Math.Max(0, rough - Coarse), Math.Min(2 * Search, rough + Coarse));
    }

    private static int Best(ReadOnlySpan<float> wave, ReadOnlySpan<float> among, int first, int last)
    {
        var (best, likeness) = ((first + last) / 2, 0f);
        for (var at = first; at <= last; at++)
        {
            var candidate = among.Slice(at, wave.Length);
            var (product, energy) = Compare(wave, candidate);
            var score = product * MathF.Abs(product) / (energy + 1e-6f);
            if (score > likeness) (best, likeness) = (at, score);
        }
        return best;
    }

    /// <summary>The product of two waves, and the energy of the second.</summary>
    private static (float Product, float Energy) Compare(ReadOnlySpan<float> wave, ReadOnlySpan<float> candidate)
    {
        var product = Vector<float>.Zero;
        var energy = Vector<float>.Zero;
        var whole = wave.Length - wave.Length % Vector<float>.Count;
        for (var i = 0; i < whole; i += Vector<float>.Count)
        {
            var there = new Vector<float>(candidate[i..]);
            product += new Vector<float>(wave[i..]) * there;
            energy += there * there;
        }
        return (Vector.Sum(product), Vector.Sum(energy));
    }

    private static void ToMono(ReadOnlySpan<float> stereo, Span<float> mono)
    {
        for (var i = 0; i < mono.Length; i++) mono[i] = stereo[2 * i] + stereo[2 * i + 1];
    }

    private static void Thin(ReadOnlySpan<float> wave, Span<float> thin)
    {
        for (var i = 0; i < thin.Length; i++)
        {
            thin[i] = 0;
            for (var k = 0; k < Coarse; k++) thin[i] += wave[i * Coarse + k];
        }
    }
}
