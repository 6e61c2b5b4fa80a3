/*
 * Turns picture files into RGBA rows that start at the bottom, and such rows back into files.
 * Decode checks the size in the header, lets the codec do as much of the shrinking as it can, then
 * shrinks the rest, turns the picture upright and flips its rows. Pictures that need neither
 * shrinking nor turning skip the bitmap and are flipped in place. Skia's bitmaps start at the top,
 * so ToBitmap and Flipped convert between the two orders wherever one is used.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Lumavo.Engine.Rendering;

/// <summary>Pixels in RGBA with straight alpha, bottom row first.</summary>
internal readonly record struct DecodedImage(int Width, int Height, byte[] Pixels);

/// <summary>Reads and writes picture files. Safe on any thread.</summary>
internal static class ImageFiles
{
    /// <summary>Larger pictures come in scaled down: nobody sees more, and memory is finite.</summary>
    private const int LargestSide = 8192;

    /// <summary>No camera takes more; some files only say so.</summary>
    private const long MostPixels = 250_000_000;

    /// <summary>
    /// Reads the header without decoding pixels; null means the stream holds no picture Skia knows.
    /// The alpha flag says that the format may carry alpha, not that any pixel is clear.
    /// </summary>
    public static ImageInfo? Inspect(Stream file)
    {
        using var codec = SKCodec.Create(file);
        if (codec is null) return null;
        var info = codec.Info;
        bool hasAlpha = info.AlphaType != SKAlphaType.Opaque;
        // Reports the size as Decode will turn it: 4000 by 3000 stored with a quarter turn comes
        // out as 3000 by 4000.
        return IsTurned(codec.EncodedOrigin) ? new(info.Height, info.Width, hasAlpha) : new(info.Width, info.Height, hasAlpha);
    }

    /// <summary>
    /// The longer side of the result is at most largestSide, itself held to 1 to 8192. Smaller
    /// pictures are never enlarged.
    /// </summary>
    public static DecodedImage Decode(byte[] file, int largestSide)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data) ?? throw new InvalidDataException("The file is no picture, or a damaged one.");
        // Checked before memory for pixels is taken. The cast matters: 60000 by 60000 is 3.6
        // billion, more than an int holds.
        if ((long)codec.Info.Width * codec.Info.Height > MostPixels)
            throw new InvalidDataException($"The picture is too large: it has {codec.Info.Width} by {codec.Info.Height} pixels.");
        largestSide = Math.Clamp(largestSide, 1, LargestSide);
        float scale = Math.Min(1, largestSide / (float)Math.Max(codec.Info.Width, codec.Info.Height));

        var size = scale < 1 ? SmallestAtLeast(codec, scale, largestSide) : codec.Info.Size;
        var info = new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        // The codec may have given more than was asked for, so the size is tested again before
        // taking the short way.
        if (Math.Max(size.Width, size.Height) <= largestSide && codec.EncodedOrigin is SKEncodedOrigin.TopLeft or SKEncodedOrigin.Default)
            return Finish(FlippedPixels(codec, info), size.Width, size.Height);

        var bitmap = new SKBitmap(info);
        try
        {
            Read(codec, info, bitmap.GetPixels());
            // Shrinking comes first so that turning handles fewer pixels; the longer side is the
            // same either way. Replace disposes the bitmap left behind, so the finally block has
            // just the last one to free.
            Replace(ref bitmap, Shrunk(bitmap, largestSide));
            Replace(ref bitmap, Upright(bitmap, codec.EncodedOrigin));
            return Finish(Flipped(bitmap), bitmap.Width, bitmap.Height);
        }
        finally
        {
            bitmap.Dispose();
        }

        DecodedImage Finish(byte[] pixels, int width, int height)
        {
            if (codec.Info.AlphaType != SKAlphaType.Opaque) ColourUnseen(pixels, width);
            return new(width, height, pixels);
        }
    }

    /// <summary>
    /// Gives clear pixels the colour of the nearest visible one. They are black in the file, and would leak a dark rim into
    /// the edge where the picture is drawn smoothed.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void ColourUnseen(byte[] bytes, int width)
    {
        // The bytes lie as R, G, B, A, so alpha is the top byte of a little-endian uint.
        const uint opacity = 0xFF000000;
        var pixels = MemoryMarshal.Cast<byte, uint>(bytes.AsSpan());
        // Looks for the first clear pixel, so that pictures without one return before the two
        // large arrays are made.
        int count = 0;
        while (count < pixels.Length && (pixels[count] & opacity) != 0) count++;
        if (count == pixels.Length) return;

        var isKnown = new bool[pixels.Length];
        // A queue of pixel indices. isKnown lets each index in once at most, so the length of the
        // picture is enough.
        int[] reached = new int[pixels.Length];
        count = 0;
        for (int i = 0; i < pixels.Length; i++)
            if (isKnown[i] = (pixels[i] & opacity) != 0) reached[count++] = i;

        ReadOnlySpan<int> steps = [-1, 1, -width, width];
        // Spreads outwards from all visible pixels at once, and count grows while the loop runs.
        // Pixels one step away are therefore coloured before those two steps away, which makes the
        // first colour to arrive the nearest. If nothing is visible, the queue is empty and
        // nothing changes.
        for (int at = 0; at < count; at++)
            foreach (int step in steps)
            {
                int from = reached[at], to = from + step;
                // A step sideways must stay in its row: with a width of 4, going right from 3
                // leads to 4, which is already the next row.
                bool leaves = to < 0 || to >= pixels.Length || (Math.Abs(step) == 1 && to / width != from / width);
                if (leaves || isKnown[to]) continue;
                isKnown[to] = true;
                // Takes over the colour alone; alpha stays 0, so the pixel remains unseen.
                pixels[to] = pixels[from] & ~opacity;
                reached[count++] = to;
            }
    }

    /// <summary>Most pictures need no second copy: fresh memory costs more than turning rows round.</summary>
    private static unsafe byte[] FlippedPixels(SKCodec codec, SKImageInfo info)
    {
        int stride = info.RowBytes;
        var pixels = new byte[stride * info.Height];
        // The array is pinned while native code writes to it. It starts zeroed, so whatever the
        // codec doesn't write stays 0.
        fixed (byte* first = pixels) Read(codec, info, (nint)first);
        var row = new byte[stride];
        // Swaps rows from both ends towards the middle. Of 5 rows, 0 and 4 change places, then 1
        // and 3, and row 2 stays.
        for (int top = 0, bottom = info.Height - 1; top < bottom; top++, bottom--)
        {
            Span<byte> above = pixels.AsSpan(top * stride, stride), below = pixels.AsSpan(bottom * stride, stride);
            above.CopyTo(row);
            below.CopyTo(above);
            row.CopyTo(below);
        }
        return pixels;
    }

    /// <summary>
    /// The memory must hold info.RowBytes times info.Height bytes. A file that breaks off still
    /// counts as read, with a warning; other failures throw.
    /// </summary>
    private static void Read(SKCodec codec, SKImageInfo info, nint pixels)
    {
        var result = codec.GetPixels(info, pixels);
        if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
            throw new InvalidDataException($"The picture can't be decoded ({result}).");
        if (result == SKCodecResult.IncompleteInput) Log.Warning("A picture ends too early; its missing part stays empty.");
    }

    public static DecodedImage Scale(DecodedImage image, int width, int height)
    {
        using var bitmap = ToBitmap(image);
        using var scaled = new SKBitmap(bitmap.Info.WithSize(width, height));
        bitmap.ScalePixels(scaled, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return new(width, height, Flipped(scaled));
    }

    public static byte[] Encode(DecodedImage image, SKEncodedImageFormat format, int quality)
    {
        using var bitmap = ToBitmap(image);
        using var data = bitmap.Encode(format, quality);
        return data.ToArray();
    }

    /// <summary>Lets the painter fill pixels that start at the bottom left, as if they started at the top.</summary>
    public static unsafe void Paint(byte[] pixels, int width, int height, Action<SKCanvas> painter)
    {
        fixed (byte* first = pixels)
        {
            using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)first);
            // Together these map y to height - y: with a height of 100 the painter's y = 0 lands
            // at the end of the memory, which is the top of the picture. Colours are written
            // premultiplied, unlike those in a DecodedImage.
            surface.Canvas.Scale(1, -1);
            surface.Canvas.Translate(0, -height);
            painter(surface.Canvas);
        }
    }

    /// <summary>
    /// The counterpart of Flipped: the last row of the array becomes the bitmap's first. The caller
    /// disposes the bitmap.
    /// </summary>
    private static SKBitmap ToBitmap(DecodedImage image)
    {
        var bitmap = new SKBitmap(new SKImageInfo(image.Width, image.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        int stride = image.Width * 4;
        for (int y = 0; y < image.Height; y++)
            Marshal.Copy(image.Pixels, (image.Height - 1 - y) * stride, bitmap.GetPixels() + y * bitmap.RowBytes, stride);
        return bitmap;
    }

    private static void Replace(ref SKBitmap bitmap, SKBitmap next)
    {
        // Shrunk and Upright hand back the same bitmap when there is nothing to do; disposing it
        // then would destroy the result.
        if (bitmap != next) bitmap.Dispose();
        bitmap = next;
    }

    /// <summary>Codecs scale in eighths, if at all, and round down: a picture must not come smaller than asked for.</summary>
    private static SKSizeI SmallestAtLeast(SKCodec codec, float scale, int largestSide)
    {
        // For 4000 pixels and a limit of 1100 the scale is 0.275, or 2.2 eighths, so the search
        // starts at 3/8. If the codec gives 1500 there, Shrunk does the rest. Above 7/8 the loop
        // doesn't run and the full size is read.
        for (float eighths = MathF.Ceiling(scale * 8); eighths < 8; eighths++)
            if (codec.GetScaledDimensions(eighths / 8) is var size && Math.Max(size.Width, size.Height) >= largestSide) return size;
        return codec.Info.Size;
    }

    /// <summary>The rest of the way to the size asked for.</summary>
    private static SKBitmap Shrunk(SKBitmap bitmap, int largestSide)
    {
        float scale = largestSide / (float)Math.Max(bitmap.Width, bitmap.Height);
        if (scale >= 1) return bitmap;
        // A very thin picture must keep at least one pixel: 4000 by 1 at a quarter would round to
        // a height of 0.
        var info = bitmap.Info.WithSize(Math.Max(1, (int)MathF.Round(bitmap.Width * scale)), Math.Max(1, (int)MathF.Round(bitmap.Height * scale)));
        var small = new SKBitmap(info);
        bitmap.ScalePixels(small, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return small;
    }

    /// <summary>Phones store photos as the sensor lay and note how to turn them.</summary>
    private static SKBitmap Upright(SKBitmap bitmap, SKEncodedOrigin origin)
    {
        if (origin is SKEncodedOrigin.TopLeft or SKEncodedOrigin.Default) return bitmap;
        int width = bitmap.Width, height = bitmap.Height;
        // Each matrix maps stored positions to upright ones, using the stored width and height.
        // For RightTop x becomes height - y and y becomes x: the top left corner of a 4000 by 3000
        // photo goes to (3000, 0), the top right of the turned one.
        var turn = origin switch
        {
            SKEncodedOrigin.TopRight => new SKMatrix(-1, 0, width, 0, 1, 0, 0, 0, 1),
            SKEncodedOrigin.BottomRight => new SKMatrix(-1, 0, width, 0, -1, height, 0, 0, 1),
            SKEncodedOrigin.BottomLeft => new SKMatrix(1, 0, 0, 0, -1, height, 0, 0, 1),
            SKEncodedOrigin.LeftTop => new SKMatrix(0, 1, 0, 1, 0, 0, 0, 0, 1),
            SKEncodedOrigin.RightTop => new SKMatrix(0, -1, height, 1, 0, 0, 0, 0, 1),
            SKEncodedOrigin.RightBottom => new SKMatrix(0, -1, height, -1, 0, width, 0, 0, 1),
            _ => new SKMatrix(0, 1, 0, -1, 0, width, 0, 0, 1),
        };
        var info = IsTurned(origin) ? bitmap.Info.WithSize(height, width) : bitmap.Info;
        // Skia's canvas draws onto premultiplied alpha, so the turned picture passes through such
        // a bitmap and is then read back as straight alpha.
        using var upright = new SKBitmap(info.WithAlphaType(SKAlphaType.Premul));
        using (var canvas = new SKCanvas(upright))
        {
            canvas.SetMatrix(turn);
            canvas.DrawBitmap(bitmap, 0, 0, SKSamplingOptions.Default);
        }
        var plain = new SKBitmap(info);
        upright.PeekPixels().ReadPixels(plain.PeekPixels());
        return plain;
    }

    /// <summary>
    /// Relies on the order of the enum: the four origins from LeftTop on swap width and height,
    /// those before it only mirror or turn by half.
    /// </summary>
    private static bool IsTurned(SKEncodedOrigin origin) => origin >= SKEncodedOrigin.LeftTop;

    private static byte[] Flipped(SKBitmap bitmap)
    {
        int stride = bitmap.Width * 4;
        // Needs no zeroing, as the loop writes every byte.
        var pixels = GC.AllocateUninitializedArray<byte>(stride * bitmap.Height);
        for (int y = 0; y < bitmap.Height; y++)
            Marshal.Copy(bitmap.GetPixels() + (bitmap.Height - 1 - y) * bitmap.RowBytes, pixels, y * stride, stride);
        return pixels;
    }
}
