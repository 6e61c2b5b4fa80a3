namespace Lumavo.Engine;

/// <summary>The picture of a video. It keeps the decoder's planes; colours are made of them where they are needed.</summary>
internal sealed class VideoTexture(int width, int height, bool isHighDefinition) : Texture(width, height)
{
    private VideoFrame? frame;

    /// <summary>Takes over the frame, which ends when the next one comes.</summary>
    public void Show(VideoFrame next)
    {
        frame?.Dispose();
        frame = next;
    }

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        frame?.Dispose();
        frame = null;
    }

    /// <summary>RGBA from the bottom row up.</summary>
    public byte[] ToPixels()
    {
        var pixels = new byte[Width * Height * 4];
        if (frame == null) return pixels;
        var (red, greenRed, greenBlue, blue) = isHighDefinition ? (1.793f, 0.533f, 0.213f, 2.112f) : (1.596f, 0.813f, 0.391f, 2.018f);
        for (var y = 0; y < Height; y++)
        {
            var row = pixels.AsSpan((Height - 1 - y) * Width * 4, Width * 4);
            var light = frame.Brightness.Slice(y * Width, Width);
            var half = y / 2 * frame.ColourWidth;
            for (var x = 0; x < Width; x++)
            {
                var bright = 1.164f * (light[x] - 16);
                var (u, v) = (frame.Blue[half + x / 2] - 128, frame.Red[half + x / 2] - 128);
                row[4 * x] = ToByte(bright + red * v);
                row[4 * x + 1] = ToByte(bright - greenRed * v - greenBlue * u);
                row[4 * x + 2] = ToByte(bright + blue * u);
                row[4 * x + 3] = 255;
            }
        }
        return pixels;
    }

    private static byte ToByte(float value) => (byte)Math.Clamp(value + 0.5f, 0, 255);
}
