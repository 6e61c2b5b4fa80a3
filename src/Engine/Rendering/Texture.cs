using System.Numerics;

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
    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba32, bool mipmaps = false, bool linear = false)
    {
        Width = width;
        Height = height;
        Format = format;
        HasMipmaps = mipmaps;
        IsLinear = linear;
    }

    public string Name { get; set; } = "";
    public int Width { get; protected set; }
    public int Height { get; protected set; }
    public TextureFormat Format { get; }
    public bool HasMipmaps { get; }

    /// <summary>Holds plain numbers instead of sRGB colours.</summary>
    public bool IsLinear { get; }

    public bool IsReadable { get; private protected set; } = true;
    public TextureFilter Filter { get; set; } = TextureFilter.Linear;
    public TextureWrap Wrap { get; set; }

    /// <summary>Rows from the bottom up. Empty once unreadable.</summary>
    public byte[] Bytes { get; private protected set; } = [];

    /// <summary>Decodes PNG, JPEG, WebP and the like away from the main thread, scaled down to a largest side if given.</summary>
    public static Task<Texture> Decode(byte[] file, int largestSide = int.MaxValue, CancellationToken token = default) => throw new NotImplementedException();

    public static Task<Texture> Load(string path, int largestSide = int.MaxValue, CancellationToken token = default) => throw new NotImplementedException();

    /// <summary>None when the file is no picture.</summary>
    public static ImageInfo? Inspect(byte[] file) => throw new NotImplementedException();

    public static ImageInfo? Inspect(string path) => throw new NotImplementedException();

    public void SetBytes(ReadOnlySpan<byte> bytes) => throw new NotImplementedException();

    public Colour GetPixel(int x, int y) => throw new NotImplementedException();

    public void SetPixel(int x, int y, Colour colour) => throw new NotImplementedException();

    /// <summary>Hands changed pixels to the GPU.</summary>
    public void Apply(bool updateMipmaps = true, bool makeUnreadable = false) => throw new NotImplementedException();

    /// <summary>Only when both sides are multiples of 4.</summary>
    public bool CanCompress => Width % 4 == 0 && Height % 4 == 0;

    public byte[] EncodePng() => throw new NotImplementedException();

    public byte[] EncodeJpeg(int quality = 75) => throw new NotImplementedException();
}

/// <summary>A part of a texture as a picture of its own; 100 pixels make a metre.</summary>
public sealed class Sprite(Texture texture, Rectangle? rectangle = null, float pixelsPerUnit = 100)
{
    public Texture Texture { get; } = texture;

    /// <summary>In texture pixels.</summary>
    public Rectangle Rectangle { get; } = rectangle ?? new(0, 0, texture.Width, texture.Height);

    public float PixelsPerUnit { get; } = pixelsPerUnit;
}

/// <summary>A texture that cameras and passes draw into; always with depth and stencil.</summary>
public sealed class RenderTexture(int width, int height, int samples = 1, bool mipmaps = false)
    : Texture(width, height, mipmaps: mipmaps)
{
    public int Samples { get; } = samples;

    /// <summary>A pooled one; give it back with <see cref="Release"/>.</summary>
    public static RenderTexture Rent(int width, int height) => throw new NotImplementedException();

    public void Release() => throw new NotImplementedException();

    /// <summary>Copies a rectangle back, waiting for the GPU.</summary>
    public Texture Read(Rectangle? part = null) => throw new NotImplementedException();

    /// <summary>Copies a rectangle back in a later frame; none when it failed.</summary>
    public Task<Texture?> ReadLater(Rectangle? part = null) => throw new NotImplementedException();
}
