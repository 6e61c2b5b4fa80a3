using System.Buffers;

namespace Lumavo.Engine;

/// <summary>One decoded picture as yuv420p: a plane of brightness, then two colour planes of half the size.</summary>
internal sealed class VideoFrame(int width, int height, double time) : IDisposable
{
    private byte[]? data = ArrayPool<byte>.Shared.Rent(SizeOf(width, height));

    public int Width => width;
    public int Height => height;

    /// <summary>Seconds from the start of the video.</summary>
    public double Time => time;

    public int ColourWidth => (width + 1) / 2;
    public int ColourHeight => (height + 1) / 2;

    public Span<byte> Data => Bytes.AsSpan(0, SizeOf(width, height));
    public ReadOnlySpan<byte> Brightness => Bytes.AsSpan(0, width * height);
    public ReadOnlySpan<byte> Blue => Bytes.AsSpan(width * height, ColourWidth * ColourHeight);
    public ReadOnlySpan<byte> Red => Bytes.AsSpan(width * height + ColourWidth * ColourHeight, ColourWidth * ColourHeight);

    private byte[] Bytes => data ?? throw new ObjectDisposedException(nameof(VideoFrame));

    public static int SizeOf(int width, int height) => width * height + 2 * ((width + 1) / 2 * ((height + 1) / 2));

    public void Dispose()
    {
        if (data != null) ArrayPool<byte>.Shared.Return(data);
        data = null;
    }
}
