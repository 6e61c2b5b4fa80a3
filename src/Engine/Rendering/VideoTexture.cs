/*
 * Holds the latest video frame and turns its three planes into a picture only when that is drawn.
 * Show stores a frame and marks it new; OnGpu then uploads the planes and mixes them into a render
 * target, so a frame replaced before drawing is never uploaded. Reading the pixels converts the
 * same frame on the CPU instead. Both ways use the rows of VideoColours, so a change there affects
 * both.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Shows the frames of a video. They arrive as planes of brightness and colour; the GPU makes a picture of them once a frame.</summary>
internal sealed class VideoTexture(int width, int height, bool isHighDefinition) : Texture(width, height)
{
    private VideoFrame? frame;
    private GpuTexture? brightness, blue, red;
    private GpuTarget? picture;
    private bool isNew;

    /// <summary>
    /// Converted anew at each read into a fresh array, so callers should keep the result. Before
    /// the first frame it is all zeros.
    /// </summary>
    private protected override byte[] Pixels
    {
        get
        {
            var pixels = new byte[Width * Height * 4];
            if (frame is not null) VideoColours.Convert(frame, isHighDefinition, pixels);
            return pixels;
        }
    }

    /// <summary>Shows this frame from now on, and disposes it when the next one comes.</summary>
    public void Show(VideoFrame next)
    {
        // The texture owns the frame from here on; the caller must not dispose it.
        if (next.Width != Width || next.Height != Height) throw new ArgumentException("The frame has another size than its texture.", nameof(next));
        frame?.Dispose();
        frame = next;
        isNew = true;
        Changes++;
        // A frame that arrives after destruction is released at once, since no later call would do
        // it.
        if (IsDestroyed) Free();
    }

    internal override GpuTexture OnGpu(Gpu gpu)
    {
        if (IsDestroyed || frame is null) return gpu.Clear;
        if (picture is null || picture.Colour.Gpu != gpu)
        {
            // The frame stays, because its planes are uploaded again just below.
            Free(keepsFrame: true);
            picture = new GpuTarget(gpu, Width, Height, hasDepth: false);
            brightness = new GpuTexture(gpu, Width, Height, PixelLayout.R8);
            blue = new GpuTexture(gpu, frame.ColourWidth, frame.ColourHeight, PixelLayout.R8);
            red = new GpuTexture(gpu, frame.ColourWidth, frame.ColourHeight, PixelLayout.R8);
            // The new textures are empty, so even a frame that was already drawn must be sent
            // again.
            isNew = true;
        }
        if (isNew)
        {
            isNew = false;
            brightness!.Upload(frame.Brightness);
            blue!.Upload(frame.Blue);
            red!.Upload(frame.Red);
            Drawing.Painters!.Passes.Mix(brightness, blue, red, VideoColours.Rows(isHighDefinition), picture);
        }
        return picture.Colour;
    }

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        Free();
    }

    private void Free(bool keepsFrame = false)
    {
        brightness?.Dispose();
        blue?.Dispose();
        red?.Dispose();
        picture?.Dispose();
        (brightness, blue, red, picture) = (null, null, null, null);
        if (keepsFrame) return;
        frame?.Dispose();
        frame = null;
    }
}

/// <summary>How brightness and two colour differences become red, green and blue.</summary>
internal static class VideoColours
{
    /// <summary>One row per channel, for values from 0 to 1: brightness uses 16 to 235 of 255, the differences 16 to 240.</summary>
    public static Vector4[] Rows(bool isHighDefinition) => isHighDefinition ? Newer : Older;

    /// <summary>
    /// Shares of red and blue in brightness, as in BT.601 and BT.709. Green has the rest: 0.587 and
    /// 0.7152.
    /// </summary>
    private static readonly Vector4[] Older = Of(0.299f, 0.114f), Newer = Of(0.2126f, 0.0722f);

    /// <summary>For readers without a GPU; bottom row first.</summary>
    public static void Convert(VideoFrame frame, bool isHighDefinition, Span<byte> rgba)
    {
        var rows = Rows(isHighDefinition);
        ReadOnlySpan<byte> brightness = frame.Brightness, blue = frame.Blue, red = frame.Red;
        for (int y = 0; y < frame.Height; y++)
        {
            // The frame's top row is written last, as textures start at the bottom.
            var line = rgba.Slice((frame.Height - 1 - y) * frame.Width * 4, frame.Width * 4);
            for (int x = 0; x < frame.Width; x++)
            {
                // One colour sample serves 2 by 2 pixels: with a colour width of 320, pixel (5, 3)
                // reads 1 * 320 + 2 = 322.
                int colour = y / 2 * frame.ColourWidth + x / 2;
                // The 1 at the end lets the dot product add the row's constant offset.
                var sample = new Vector4(brightness[y * frame.Width + x] / 255f, blue[colour] / 255f, red[colour] / 255f, 1);
                // Adding 0.5 before the cast rounds to the nearest value instead of down.
                for (int channel = 0; channel < 3; channel++)
                    line[x * 4 + channel] = (byte)(Math.Clamp(Vector4.Dot(rows[channel], sample), 0, 1) * 255 + 0.5f);
                line[x * 4 + 3] = 255;
            }
        }
    }

    private static Vector4[] Of(float redShare, float blueShare)
    {
        const float bright = 255f / 219, colour = 255f / 224, black = 16f / 255, middle = 128f / 255;
        // Brightness is the weighted sum of the three channels, so green follows by taking the red
        // and blue parts out and dividing by its share.
        float greenShare = 1 - redShare - blueShare;
        float fromRed = 2 * (1 - redShare) * colour, fromBlue = 2 * (1 - blueShare) * colour;
        // The last number moves the zero points: brightness 16 gives 0 and 235 gives 1, while a
        // difference of 128 adds nothing. For the older shares, fromRed is 2 * 0.701 * 255 / 224,
        // about 1.596.
        Vector4 Row(float u, float v) => new(bright, u, v, -black * bright - (u + v) * middle);
        return [Row(0, fromRed), Row(-fromBlue * blueShare / greenShare, -fromRed * redShare / greenShare), Row(fromBlue, 0)];
    }
}
