using System.Runtime.InteropServices;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Stable codes; stored in content.</summary>
public enum TextureFormat { Alpha8 = 1, Rgb24 = 3, Rgba32 = 4 }

public enum TextureFilter { Nearest, Linear }

public enum TextureWrap { Clamp, Repeat }

/// <summary>Size and kind of an image file, read without decoding it.</summary>
public readonly record struct ImageInfo(int Width, int Height, bool HasAlpha);

/// <summary>A picture on the GPU and, while readable, in memory. Pixels start at the bottom left.</summary>
public class Texture : EngineObject
{
    private byte[]? pixels;
    private GpuTexture? onGpu;

    /// <summary>Where another thread puts the next picture of a texture that keeps changing, while this one is drawn.</summary>
    private GpuTexture? nextOnGpu;

    private bool isStale = true, isSampledAnew = true, isCompressed;

    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba32, bool mipmaps = false, bool linear = false)
    {
        if (width < 1 || height < 1) throw new ArgumentOutOfRangeException(nameof(width), $"A texture can't have {width} by {height} pixels.");
        Width = width;
        Height = height;
        Format = format;
        HasMipmaps = mipmaps;
        IsLinear = linear;
    }

    internal Texture(DecodedImage image, bool mipmaps) : this(image.Width, image.Height, mipmaps: mipmaps || AreLarge(image.Width, image.Height)) =>
        pixels = image.Pixels;

    /// <summary>Whether a canvas does better to lay it on the screen than to paint it anew for each size.</summary>
    internal bool IsLarge => AreLarge(Width, Height);

    internal bool IsOnGpu => onGpu is not null;

    public string Name { get; set; } = "";
    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public TextureFormat Format { get; }

    public bool HasMipmaps { get; private set; }

    /// <summary>Holds plain numbers instead of sRGB colours.</summary>
    public bool IsLinear { get; }

    public bool IsReadable { get; private protected set; } = true;

    public TextureFilter Filter
    {
        get;
        set
        {
            field = value;
            isSampledAnew = true;
        }
    } = TextureFilter.Linear;

    public TextureWrap Wrap
    {
        get;
        set
        {
            field = value;
            isSampledAnew = true;
        }
    }

    /// <summary>Rows from the bottom up. Empty once unreadable.</summary>
    public byte[] Bytes => IsReadable && !IsDestroyed ? Pixels : [];

    /// <summary>Only when both sides are multiples of 4.</summary>
    public bool CanCompress => Width % 4 == 0 && Height % 4 == 0;

    /// <summary>Grows whenever any texture shows something new.</summary>
    internal static int Changes { get; private set; }

    /// <summary>Grows whenever this one does.</summary>
    internal int Version { get; private set; }

    /// <summary>There is something new to see.</summary>
    internal void MarkChanged()
    {
        Version++;
        Changes++;
    }

    /// <summary>Visuals on which this texture was painted; they follow its changes.</summary>
    internal List<Visual>? PaintedOn;

    private protected virtual byte[] Pixels => pixels ??= new byte[Width * Height * BytesPerPixel];

    private static bool AreLarge(int width, int height) => width * height >= 1 << 20 && Math.Max(width, height) <= 4096;

    private int BytesPerPixel => Format switch { TextureFormat.Alpha8 => 1, TextureFormat.Rgb24 => 3, _ => 4 };

    /// <summary>Decodes PNG, JPEG, WebP and the like away from the main thread, scaled down to a largest side if given.</summary>
    public static async Task<Texture> Decode(byte[] file, int largestSide = int.MaxValue, CancellationToken token = default)
    {
        var image = await Work.Run(() => ImageFiles.Decode(file, largestSide), token);
        var texture = new Texture(image, mipmaps: false);
        await Uploads.Finish(texture);
        return texture;
    }

    public static async Task<Texture> Load(string path, int largestSide = int.MaxValue, CancellationToken token = default)
    {
        var image = await Work.Run(() => ImageFiles.Decode(File.ReadAllBytes(path), largestSide), token);
        var texture = new Texture(image, mipmaps: false) { Name = Path.GetFileNameWithoutExtension(path) };
        await Uploads.Finish(texture);
        return texture;
    }

    /// <summary>None when the file is no picture.</summary>
    public static ImageInfo? Inspect(byte[] file) => ImageFiles.Inspect(new MemoryStream(file));

    public static ImageInfo? Inspect(string path)
    {
        if (!File.Exists(path)) return null;
        using var file = File.OpenRead(path);
        return ImageFiles.Inspect(file);
    }

    public void SetBytes(ReadOnlySpan<byte> bytes)
    {
        if (!CanWrite()) return;
        if (bytes.Length != Pixels.Length)
            throw new ArgumentException($"{Width} by {Height} pixels take {Pixels.Length} bytes, not {bytes.Length}.", nameof(bytes));
        bytes.CopyTo(Pixels);
    }

    /// <summary>Takes over a whole new picture without copying it, and hands back the pixels that it had.</summary>
    internal byte[] Exchange(byte[] next)
    {
        var before = Pixels;
        pixels = next;
        isStale = true;
        MarkChanged();
        return before;
    }

    /// <summary>The same by another thread; until the GPU has the new picture, the old one is drawn.</summary>
    internal async Task<byte[]> Exchange(byte[] next, UploadThread thread)
    {
        if (Drawing.Gpu is not { } gpu || IsDestroyed) return next;
        var target = nextOnGpu ??= new GpuTexture(gpu, Width, Height, Layout, isRedFirst: true);
        await thread.Run(gl => target.Upload(gl, next));
        if (IsDestroyed) return next;
        (onGpu, nextOnGpu) = (target, onGpu);
        var before = Exchange(next);
        (isStale, isSampledAnew) = (false, true);
        return before;
    }

    public Colour GetPixel(int x, int y)
    {
        if (!IsReadable || IsDestroyed) return Colour.Clear;
        var pixel = Pixels.AsSpan(IndexOf(x, y));
        return Format switch
        {
            TextureFormat.Alpha8 => new(1, 1, 1, pixel[0] / 255f),
            TextureFormat.Rgb24 => new(pixel[0] / 255f, pixel[1] / 255f, pixel[2] / 255f),
            _ => new(pixel[0] / 255f, pixel[1] / 255f, pixel[2] / 255f, pixel[3] / 255f),
        };
    }

    public void SetPixel(int x, int y, Colour colour)
    {
        if (!CanWrite()) return;
        uint packed = Vertex.Pack(colour);
        var bytes = MemoryMarshal.AsBytes(new ReadOnlySpan<uint>(ref packed));
        if (Format == TextureFormat.Alpha8) Pixels[IndexOf(x, y)] = bytes[3];
        else bytes[..BytesPerPixel].CopyTo(Pixels.AsSpan(IndexOf(x, y)));
    }

    /// <summary>
    /// Adds smaller copies to a readable texture, so that it doesn't flicker where it is drawn small; complete when that takes
    /// no frame any time.
    /// </summary>
    public async Task MakeMipmaps()
    {
        if (HasMipmaps || !IsReadable) return;
        await Uploads.Finish(this, mipmaps: true);
        HasMipmaps = isSampledAnew = true;
    }

    /// <summary>Hands changed pixels to the GPU.</summary>
    public void Apply(bool updateMipmaps = true, bool makeUnreadable = false)
    {
        if (IsDestroyed) return;
        isStale = true;
        MarkChanged();
        Pictures.TellChanged(this);
        if (!makeUnreadable) return;
        IsReadable = false;
        if (Drawing.Gpu is { } gpu) OnGpu(gpu);
        else pixels = null;
    }

    /// <summary>A copy of another size, drawn by a worker; of an unreadable texture, with the help of the GPU.</summary>
    public async Task<Texture> Scale(int width, int height, bool mipmaps = false, CancellationToken token = default)
    {
        var source = IsReadable ? ToImage() : await ReadBack();
        var image = await Work.Run(() => ImageFiles.Scale(source, width, height), token);
        var copy = new Texture(image, mipmaps) { Name = Name };
        await Uploads.Finish(copy);
        return copy;
    }

    /// <summary>Paints a picture without gaps on a worker, from the top left; it shows once the task has ended.</summary>
    public async Task Paint(Action<SKCanvas> painter, CancellationToken token = default)
    {
        if (!CanWrite()) return;
        if (Format != TextureFormat.Rgba32) throw new InvalidOperationException("Only textures with four bytes a pixel can be painted.");
        var (target, width, height) = (Pixels, Width, Height);
        await Work.Run(() => ImageFiles.Paint(target, width, height, painter), token);
        if (IsDestroyed) return;
        isStale = true;
        await Uploads.Finish(this);
        MarkChanged();
        Pictures.TellChanged(this);
    }

    /// <summary>Takes a quarter of the GPU's memory from the next drawing on; false when a side is no multiple of 4.</summary>
    public bool Compress()
    {
        if (!CanCompress || Format == TextureFormat.Alpha8 || !IsReadable || IsDestroyed) return false;
        isCompressed = true;
        onGpu?.Dispose();
        onGpu = null;
        return true;
    }

    public byte[] EncodePng() => ImageFiles.Encode(ToImage(), SKEncodedImageFormat.Png, 100);

    public byte[] EncodeJpeg(int quality = 75) => ImageFiles.Encode(ToImage(), SKEncodedImageFormat.Jpeg, quality);

    /// <summary>The pixels for drawing; uploads what has changed.</summary>
    internal virtual GpuTexture OnGpu(Gpu gpu)
    {
        if (IsDestroyed) return gpu.White;
        if (onGpu is null || onGpu.Gpu != gpu || HasMipmaps && !onGpu.HasMipmaps)
        {
            onGpu?.Dispose();
            onGpu = new GpuTexture(gpu, Width, Height, Layout, HasMipmaps, isRedFirst: true);
            isStale = isSampledAnew = true;
        }
        if (isSampledAnew)
        {
            onGpu.Sample(Filter == TextureFilter.Linear, Wrap == TextureWrap.Repeat);
            isSampledAnew = false;
        }
        if (isStale)
        {
            onGpu.Upload(Pixels);
            isStale = false;
            if (!IsReadable) pixels = null;
        }
        return onGpu;
    }

    /// <summary>Lets another thread bring the pixels to the GPU. What is drawn meanwhile shows them as they were.</summary>
    internal async Task Upload(UploadThread thread, bool mipmaps)
    {
        mipmaps |= HasMipmaps;
        if (IsDestroyed || !IsReadable || (!isStale && onGpu is not null && (onGpu.HasMipmaps || !mipmaps))) return;
        int version = Version;
        var (sent, layout) = (Pixels, Layout);
        uint handle = await thread.Run(gl => GpuTexture.Make(gl, sent, Width, Height, layout, mipmaps));
        if (Drawing.Gpu is not { } gpu) return;
        var arrived = new GpuTexture(gpu, handle, Width, Height, layout, mipmaps);
        if (IsDestroyed || version != Version || layout != Layout)
        {
            arrived.Dispose();
            return;
        }
        onGpu?.Dispose();
        onGpu = arrived;
        (isStale, isSampledAnew) = (false, true);
    }

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        pixels = null;
        onGpu?.Dispose();
        nextOnGpu?.Dispose();
        onGpu = nextOnGpu = null;
    }

    private protected virtual DecodedImage ToImage()
    {
        if (!IsReadable || IsDestroyed) throw new InvalidOperationException($"Texture \"{Name}\" can't be read back.");
        if (Format == TextureFormat.Rgba32) return new(Width, Height, Pixels);
        var rgba = new byte[Width * Height * 4];
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
                MemoryMarshal.Write(rgba.AsSpan((y * Width + x) * 4), Vertex.Pack(GetPixel(x, y)));
        return new(Width, Height, rgba);
    }

    private async Task<DecodedImage> ReadBack()
    {
        var target = RenderTexture.Rent(Width, Height);
        Graphics.Blit(this, target);
        var copy = await target.ReadLater() ?? new Texture(Width, Height);
        target.Release();
        return copy.ToImage();
    }

    private PixelLayout Layout => Format switch
    {
        TextureFormat.Rgba32 or TextureFormat.Rgb24 when isCompressed && Drawing.Gpu is { CanCompress: true } =>
            Format == TextureFormat.Rgba32 ? PixelLayout.Compressed : PixelLayout.CompressedOpaque,
        TextureFormat.Alpha8 => PixelLayout.Alpha8,
        TextureFormat.Rgb24 => PixelLayout.Rgb8,
        _ => PixelLayout.Rgba8,
    };

    private bool CanWrite()
    {
        if (IsDestroyed) return false;
        if (!IsReadable) throw new InvalidOperationException($"Texture \"{Name}\" has been made unreadable.");
        return true;
    }

    private int IndexOf(int x, int y)
    {
        if ((uint)x >= (uint)Width || (uint)y >= (uint)Height)
            throw new ArgumentOutOfRangeException(nameof(x), $"({x}, {y}) lies outside {Width} by {Height} pixels.");
        return (y * Width + x) * BytesPerPixel;
    }
}

/// <summary>A part of a texture as a picture of its own; 100 pixels make a metre.</summary>
public sealed class Sprite(Texture texture, Rectangle? rectangle = null, float pixelsPerUnit = 100)
{
    public Texture Texture { get; } = texture;

    /// <summary>In texture pixels.</summary>
    public Rectangle Rectangle { get; } = rectangle ?? new(0, 0, texture.Width, texture.Height);

    public float PixelsPerUnit { get; } = pixelsPerUnit;
}
