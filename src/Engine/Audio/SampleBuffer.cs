/*
 * Gathers blocks of floats in one growing array of shorts: Add reserves a stretch through Room and
 * converts into it, ToArray cuts off the spare end.
 */
namespace Lumavo.Engine;

/// <summary>Collects decoded samples as 16-bit values and refuses sounds without end.</summary>
internal sealed class SampleBuffer(int expected = 0)
{
    private short[] samples = new short[Math.Clamp(expected, 4096, 16_000_000)];
    private int count;

    public void Add(ReadOnlySpan<float> values)
    {
        var room = Room(values.Length);
        for (var i = 0; i < values.Length; i++) room[i] = ToShort(values[i]);
    }

    public short[] ToArray()
    {
        if (count != samples.Length) Array.Resize(ref samples, count);
        return samples;
    }

    /// <summary>
    /// 1.0 gives 32768 and is clamped to 32767; NaN and infinities become 0.
    /// </summary>
    public static short ToShort(float value) =>
        float.IsFinite(value) ? (short)Math.Clamp(MathF.Round(value * 32768), short.MinValue, short.MaxValue) : (short)0;

    private Span<short> Room(int length)
    {
        // Summed as long, so that the limit is checked before an int could overflow.
        if ((long)count + length > Sound.MostSamples) throw new InvalidDataException("a sound of more than an hour");
        if (count + length > samples.Length) Array.Resize(ref samples, (int)Math.Min(Sound.MostSamples, Math.Max(samples.Length * 2L, count + length)));
        var room = samples.AsSpan(count, length);
        count += length;
        return room;
    }
}
