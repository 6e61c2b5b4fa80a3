/*
 * Draws textures onto Skia canvases, whole, in part or in nine slices, and keeps copies scaled to
 * the size at which they appear. Paint works out that size from the canvas matrix and asks Find
 * for a copy; while a worker still makes it, Paint draws straight from the texture's bytes, and
 * Finish later repaints the visuals that waited. PaintSlices doesn't use the kept copies. Paint
 * also notes each visual on its texture, which is how TellChanged knows what to repaint. The kept
 * copies and their byte count are shared by all calls and have to change together.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Paints textures. Each is scaled once, by a worker, to the size at which it is drawn; a rough one stands in until then.</summary>
internal static class Pictures
{
    /// <summary>
    /// 96 MiB. At four bytes per pixel a copy of 1024 by 1024 takes 4 MiB, so 24 of them just fit.
    /// </summary>
    private const long MostBytes = 96 << 20;

    /// <summary>Smaller ones are scaled at once.</summary>
    private const int SmallArea = 128 * 128;

    private static readonly Dictionary<Key, Scaled> Kept = [];
    private static long keptBytes;
    private static long use;

    static Pictures() => Host.OnReset(() =>
    {
        Kept.Clear();
        keptBytes = 0;
    });

    /// <summary>
    /// Because the version is part of the key, a changed texture never finds its old copy; that one
    /// stays until it is forgotten. Colour is left out, since the tint is applied only when the
    /// copy is drawn.
    /// </summary>
    private readonly record struct Key(int Texture, int Version, Rectangle Part, int Width, int Height);

    private sealed class Scaled
    {
        /// <summary>
        /// Null as long as the worker is scaling.
        /// </summary>
        public SKImage? Image;
        public long LastUse;
        public readonly List<Visual> Waiting = [];
    }

    /// <summary>Whether only the GPU knows how the texture looks, or it changes too often to be painted.</summary>
    public static bool IsLive(Texture texture) => texture is RenderTexture or VideoTexture || !texture.IsReadable || texture.Version > 3;

    /// <summary>Has everything painted anew that shows this texture.</summary>
    public static void TellChanged(Texture texture)
    {
        if (texture.PaintedOn is not { } visuals) return;
        // The list is detached first, so a visual that notes itself again goes into a new list and
        // not into the one being walked.
        texture.PaintedOn = null;
        foreach (var visual in visuals) visual.Repaint();
    }

    private static void Note(Texture texture, Visual visual)
    {
        var visuals = texture.PaintedOn ??= [];
        if (visuals.Contains(visual)) return;
        // Destroyed visuals are cleared out only here, when a new one joins, which keeps the list
        // from growing with them.
        visuals.RemoveAll(old => old.IsDestroyed);
        visuals.Add(visual);
    }

    public static Rectangle Share(Sprite sprite)
    {
        var (texture, part) = (sprite.Texture, sprite.Rectangle);
        return new(part.X / texture.Width, part.Y / texture.Height, part.Width / texture.Width, part.Height / texture.Height);
    }

    /// <summary>Paints a part, given in texture pixels from the bottom left, over the whole size.</summary>
    public static void Paint(SKCanvas canvas, Texture texture, Rectangle part, Vector2 size, Corners corners, Colour colour, Visual visual)
    {
        if (!texture.Exists() || texture.Bytes.Length == 0 || part.Width <= 0 || part.Height <= 0 || colour.A <= 0) return;
        Note(texture, visual);
        var matrix = canvas.TotalMatrix;
        // The length of each transformed axis gives its scale even when the canvas is turned. With
        // a scale of 2 and a quarter turn, ScaleX is 0 and SkewY is 2 or -2, so a width of 100
        // still needs 200 pixels.
        int width = Pixels(size.X * new Vector2(matrix.ScaleX, matrix.SkewY).Length()), height = Pixels(size.Y * new Vector2(matrix.SkewX, matrix.ScaleY).Length());
        var paint = Brushes.Tint(colour);
        if (Find(texture, part, width, height, visual) is { } image)
        {
            // The shader's matrix leads from the copy's pixels back to units: 200 pixels for a
            // width of 100 give 0.5. The copy already stands upright, so nothing is turned over
            // here.
            var shader = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear),
                SKMatrix.CreateScale(size.X / image.Width, size.Y / image.Height));
            paint.Shader = shader;
            Shapes.Fill(canvas, size, corners, paint);
            return;
        }
        canvas.Save();
        if (!corners.IsSquare) Shapes.Clip(canvas, new(0, 0, size.X, size.Y), corners.Within(size));
        Use(texture, whole => DrawPart(canvas, whole, part, size, new SKSamplingOptions(SKFilterMode.Linear), paint));
        canvas.Restore();
    }

    /// <summary>Paints corners at their own size and stretches what lies between.</summary>
    public static void PaintSlices(SKCanvas canvas, Sprite sprite, Vector2 size, Padding borders, float multiplier, Colour colour)
    {
        var texture = sprite.Texture;
        if (!texture.Exists() || texture.Bytes.Length == 0) return;
        var (part, paint) = (sprite.Rectangle, Brushes.Tint(colour));
        float scale = 1 / Math.Max(0.001f, multiplier);
        // Shrinks the borders evenly when they don't fit. With a multiplier of 1, borders of 20
        // and 20 in a width of 20 give 20 / 40 = 0.5, so each becomes 10 wide and the middle
        // vanishes. The inner Max keeps missing borders from dividing by zero.
        scale *= Math.Min(1, Math.Min(size.X / Math.Max(1, (borders.Left + borders.Right) * scale), size.Y / Math.Max(1, (borders.Top + borders.Bottom) * scale)));
        float[] fromX = [part.X, part.X + borders.Left, part.Right - borders.Right, part.Right];
        // Runs from the top edge down, so the values fall while those of toY rise; row y therefore
        // has its lower edge at fromY[y + 1].
        float[] fromY = [part.Top, part.Top - borders.Top, part.Y + borders.Bottom, part.Y];
        float[] toX = [0, borders.Left * scale, size.X - borders.Right * scale, size.X];
        float[] toY = [0, borders.Top * scale, size.Y - borders.Bottom * scale, size.Y];
        Use(texture, whole =>
        {
            for (int y = 0; y < 3; y++)
                for (int x = 0; x < 3; x++)
                {
                    var source = new Rectangle(fromX[x], fromY[y + 1], fromX[x + 1] - fromX[x], fromY[y] - fromY[y + 1]);
                    var target = new Vector2(toX[x + 1] - toX[x], toY[y + 1] - toY[y]);
                    if (source.Width <= 0 || source.Height <= 0 || target.X <= 0 || target.Y <= 0) continue;
                    canvas.Translate(toX[x], toY[y]);
                    DrawPart(canvas, whole, source, target, new SKSamplingOptions(SKFilterMode.Linear), paint);
                    canvas.Translate(-toX[x], -toY[y]);
                }
        });
    }

    /// <summary>
    /// At least one pixel, so that a surface can be made, and at most 4096 a side, which limits a
    /// single copy to 64 MiB.
    /// </summary>
    private static int Pixels(float length) => Math.Clamp((int)MathF.Round(length), 1, 4096);

    private static SKImage? Find(Texture texture, Rectangle part, int width, int height, Visual visual)
    {
        var key = new Key(texture.Id, texture.Version, part, width, height);
        if (Kept.TryGetValue(key, out var scaled))
        {
            scaled.LastUse = ++use;
            if (scaled.Image is null && !scaled.Waiting.Contains(visual)) scaled.Waiting.Add(visual);
            return scaled.Image;
        }
        // The entry is stored before its image exists, so that another visual asking for the same
        // key joins the waiting ones instead of starting the work again.
        Kept[key] = scaled = new Scaled { LastUse = ++use };
        // The limit is on the source part, not on the drawn size: up to 16384 texture pixels are
        // scaled within this call.
        if (part.Width * part.Height <= SmallArea) return Keep(scaled, Scale(texture, part, width, height));
        scaled.Waiting.Add(visual);
        _ = Finish(scaled, texture, part, width, height);
        return null;
    }

    private static async Task Finish(Scaled scaled, Texture texture, Rectangle part, int width, int height)
    {
        // The image has to be in place before the repaints, or the visuals would find it missing
        // again.
        Keep(scaled, await Work.Run(() => Scale(texture, part, width, height)));
        foreach (var visual in scaled.Waiting) visual.Repaint();
        scaled.Waiting.Clear();
    }

    private static SKImage Keep(Scaled scaled, SKImage image)
    {
        scaled.Image = image;
        keptBytes += image.Width * image.Height * 4L;
        if (keptBytes > MostBytes) Forget();
        return image;
    }

    /// <summary>Gives up the half that was not painted for the longest time.</summary>
    private static void Forget()
    {
        // Unfinished entries are passed over but count towards the half: with 10 entries of which
        // 4 are finished, up to 5 may go, so all 4 do.
        foreach (var (key, scaled) in Kept.Where(pair => pair.Value.Image is not null).OrderBy(pair => pair.Value.LastUse).Take(Kept.Count / 2).ToArray())
        {
            keptBytes -= scaled.Image!.Width * scaled.Image.Height * 4L;
            Kept.Remove(key);
        }
    }

    private static SKImage Scale(Texture texture, Rectangle part, int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        // The one percent spares near equal sizes the smaller copies: 200 pixels shown at 199 stay
        // below 200.99 and take the cubic filter.
        bool shrinks = part.Width > width * 1.01f || part.Height > height * 1.01f;
        var sampling = shrinks ? new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear) : new SKSamplingOptions(SKCubicResampler.Mitchell);
        // White leaves the colours as they are, so one copy serves every tint.
        using var white = new SKPaint { Color = SKColors.White };
        Use(texture, whole => DrawPart(surface.Canvas, whole, part, new(width, height), sampling, white));
        return surface.Snapshot();
    }

    /// <summary>Texture rows run upwards, so the picture is drawn turned over.</summary>
    private static void DrawPart(SKCanvas canvas, SKImage whole, Rectangle part, Vector2 size, SKSamplingOptions sampling, SKPaint paint)
    {
        canvas.Save();
        canvas.Scale(1, -1);
        // After the flip, y = -size.Y lies at the bottom of the target, which is where the part's
        // lowest row, part.Y, has to go.
        canvas.DrawImage(whole, new SKRect(part.X, part.Y, part.Right, part.Top), new SKRect(0, -size.Y, size.X, 0), sampling, paint);
        canvas.Restore();
    }

    /// <summary>
    /// Wraps the texture's bytes in an image for the length of one call. The bytes are pinned only
    /// inside the fixed block and the image is disposed at its end, so the callback must not keep
    /// it. If there are too few bytes for the size, the callback is not run.
    /// </summary>
    private static unsafe void Use(Texture texture, Action<SKImage> draw)
    {
        var bytes = texture.Bytes;
        var (type, pixel) = texture.Format switch
        {
            TextureFormat.Alpha8 => (SKColorType.Alpha8, 1),
            TextureFormat.Rgba32 => (SKColorType.Rgba8888, 4),
            _ => (SKColorType.Unknown, 3),
        };
        // Skia gets no three byte format here, so every other format is read as three bytes per
        // pixel and widened first. A texture of 2 by 2 grows from 12 to 16 bytes, which then meets
        // the length check.
        if (type == SKColorType.Unknown) (bytes, type, pixel) = (Widened(bytes), SKColorType.Rgba8888, 4);
        if (bytes.Length < texture.Width * texture.Height * pixel) return;
        fixed (byte* start = bytes)
        {
            using var pixels = new SKPixmap(new SKImageInfo(texture.Width, texture.Height, type, SKAlphaType.Unpremul), (nint)start, texture.Width * pixel);
            using var image = SKImage.FromPixels(pixels);
            draw(image);
        }
    }

    /// <summary>
    /// Expects a length divisible by three and makes each pixel opaque.
    /// </summary>
    private static byte[] Widened(byte[] rgb)
    {
        var rgba = new byte[rgb.Length / 3 * 4];
        for (int from = 0, to = 0; from < rgb.Length; from += 3, to += 4)
            (rgba[to], rgba[to + 1], rgba[to + 2], rgba[to + 3]) = (rgb[from], rgb[from + 1], rgb[from + 2], 255);
        return rgba;
    }
}
