/*
 * Holds a two-dimensional texture together with its layout, sampling and smaller sizes. It is made
 * in one of two ways: the first constructor makes empty room to be filled by Upload, or Make fills
 * a texture in any thread's context and the second constructor takes its handle over. Whole
 * pictures pass through Send, which fills all sizes, while the rectangle Upload touches a single
 * size. Work in the main context calls gpu.Edit before changing the texture; Make and the Upload
 * that takes a GL bind it themselves.
 */
using System.Buffers;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>Pixels on the graphics card.</summary>
internal sealed unsafe class GpuTexture : IDisposable
{
    private readonly Gpu gpu;
    private readonly PixelLayout layout;

    /// <param name="isRedFirst">Picture files hold red first, windows blue. Where the processor draws, only pixels in the same order are copied quickly.</param>
    public GpuTexture(Gpu gpu, int width, int height, PixelLayout layout = PixelLayout.Rgba8, bool mipmaps = false, bool isRedFirst = false)
        : this(gpu, gpu.Gl.GenTexture(), width, height, layout, mipmaps)
    {
        var (internalFormat, format, type) = layout.Formats();
        if (layout == PixelLayout.Rgba8 && !isRedFirst) format = PixelFormat.Bgra;
        // MakeRoom works on the bound texture, and the chained constructor has just passed this
        // one to gpu.Edit through Sample. The pixels stay undefined until an upload.
        MakeRoom(gpu.Gl, mipmaps ? Mipmaps.CountOf(width, height) : 1, width, height, internalFormat, format, type);
    }

    /// <summary>Takes over what another thread has brought.</summary>
    public GpuTexture(Gpu gpu, uint handle, int width, int height, PixelLayout layout, bool mipmaps)
    {
        this.gpu = gpu;
        this.layout = layout;
        HasMipmaps = mipmaps;
        Width = width;
        Height = height;
        Handle = handle;
        // Needs Handle and HasMipmaps set already, as it edits this texture and picks the filter
        // by its sizes.
        Sample(smooth: true, repeat: false);
        if (layout == PixelLayout.Alpha8)
        {
            // Such pictures are white and hold only their opacity.
            int[] channels = [(int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.One, (int)GLEnum.Red];
            gpu.Gl.TexParameterI(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, channels);
        }
        if (layout == PixelLayout.Shadow)
        {
            // Lookups now give the outcome of a comparison instead of the depth: against a stored
            // 0.5, a reference of 0.4 gives 1 and one of 0.6 gives 0.
            gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
            gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
        }
    }

    ~GpuTexture() => gpu.Retire(GpuResource.Texture, Handle);

    public Gpu Gpu => gpu;
    public uint Handle { get; private set; }
    public int Width { get; }
    public int Height { get; }
    public bool HasMipmaps { get; private set; }

    /// <summary>Whether the first row is the top one, as painters deliver it.</summary>
    public bool IsTopFirst { get; init; }

    /// <summary>Whether colours are already multiplied by their opacity.</summary>
    public bool IsPremultiplied { get; init; }

    /// <summary>A texture with all its pixels, made with the calling thread's context.</summary>
    public static uint Make(GL gl, byte[] pixels, int width, int height, PixelLayout layout, bool mipmaps)
    {
        // Filters and channel order aren't set here but by the constructor that takes the handle
        // over, which must be given the same size, layout and mipmaps.
        uint handle = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, handle);
        var (internalFormat, format, type) = layout.Formats();
        // Without room for all sizes from the start, some drivers copy everything together when it is first drawn.
        int levels = mipmaps ? Mipmaps.CountOf(width, height) : 1;
        if (gl.IsExtensionPresent("GL_ARB_texture_storage"))
            gl.TexStorage2D(TextureTarget.Texture2D, (uint)levels, (SizedInternalFormat)internalFormat, (uint)width, (uint)height);
        else MakeRoom(gl, levels, width, height, internalFormat, format, type);
        Send(gl, pixels, width, height, layout, mipmaps);
        gl.BindTexture(TextureTarget.Texture2D, 0);
        return handle;
    }

    public static GpuTexture Solid(Gpu gpu, uint rgba)
    {
        // Red is the lowest byte, so 0xFF0000FF is opaque red. The pixel may lie on the stack
        // because OpenGL copies it before the upload returns.
        var texture = new GpuTexture(gpu, 1, 1);
        texture.Upload(0, 0, 1, 1, (nint)(&rgba), 4);
        return texture;
    }

    public void Sample(bool smooth, bool repeat)
    {
        gpu.Edit(this);
        // Smaller sizes are used only where they exist. A filter that asks for missing ones would
        // leave the texture incomplete, and it would read as black.
        var minify = (smooth, HasMipmaps) switch
        {
            (true, true) => GLEnum.LinearMipmapLinear,
            (true, false) => GLEnum.Linear,
            (false, true) => GLEnum.NearestMipmapNearest,
            _ => GLEnum.Nearest,
        };
        var wrap = (int)(repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)minify);
        gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)(smooth ? GLEnum.Linear : GLEnum.Nearest));
        gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
    }

    /// <summary>Replaces a rectangle of one size. <paramref name="stride"/> is the length of a source row in bytes.</summary>
    public void Upload(int x, int y, int width, int height, nint pixels, int stride, bool bgra = false, int level = 0)
    {
        // Nothing to replace, so the texture isn't even bound.
        if (width <= 0 || height <= 0) return;
        gpu.Edit(this);
        var (_, format, type) = layout.Formats();
        // OpenGL counts the row length in pixels: a stride of 400 bytes at four bytes a pixel is
        // 100. The stride must therefore be a multiple of the pixel's size. This lets a rectangle
        // be cut out of a wider picture.
        gpu.Gl.PixelStore(PixelStoreParameter.UnpackRowLength, stride / layout.BytesPerPixel());
        // Other sizes keep their old pixels, so after changing level 0 call MakeMipmaps or send
        // the rest as well.
        gpu.Gl.TexSubImage2D(TextureTarget.Texture2D, level, x, y, (uint)width, (uint)height, bgra ? PixelFormat.Bgra : format, type, (void*)pixels);
        // The setting belongs to the context, and Send expects rows without gaps, so it goes back
        // to 0.
        gpu.Gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
    }

    /// <summary>Replaces everything, the smaller sizes too.</summary>
    public void Upload(ReadOnlySpan<byte> pixels)
    {
        gpu.Edit(this);
        Send(gpu.Gl, pixels, Width, Height, layout, HasMipmaps);
    }

    /// <summary>All pixels, with the calling thread's context. Answers the texture's own handle.</summary>
    public uint Upload(GL gl, byte[] pixels)
    {
        // The context may be another thread's, so the binding is made on the given GL and not
        // through gpu.Edit.
        gl.BindTexture(TextureTarget.Texture2D, Handle);
        Send(gl, pixels, Width, Height, layout, HasMipmaps);
        gl.BindTexture(TextureTarget.Texture2D, 0);
        return Handle;
    }

    /// <summary>Memory for the bound texture in so many sizes, each half the one before.</summary>
    private static void MakeRoom(GL gl, int levels, int width, int height, InternalFormat internalFormat, PixelFormat format, PixelType type)
    {
        for (int level = 0; level < levels; level++)
        {
            // Sides halve, rounded down, but never below 1: 8 by 2 is followed by 4 by 1, 2 by 1
            // and 1 by 1. Passing null reserves memory without filling it.
            gl.TexImage2D(TextureTarget.Texture2D, level, internalFormat, (uint)width, (uint)height, 0, format, type, null);
            (width, height) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
        }
    }

    /// <summary>Fills all sizes of the bound texture.</summary>
    private static void Send(GL gl, ReadOnlySpan<byte> pixels, int width, int height, PixelLayout layout, bool mipmaps)
    {
        var (_, format, type) = layout.Formats();
        // Four-byte colours are halved here on the processor; other layouts leave their smaller
        // sizes to the card at the end.
        bool canHalve = mipmaps && layout == PixelLayout.Rgba8;
        int levels = canHalve ? Mipmaps.CountOf(width, height) : 1;
        // All smaller sizes together take less room than the picture.
        byte[] copies = ArrayPool<byte>.Shared.Rent(canHalve ? pixels.Length : 0);
        var room = copies.AsSpan();
        for (int level = 0; level < levels; level++)
        {
            // OpenGL copies the pixels before this returns, so the rented array can be given back
            // after the loop.
            fixed (byte* start = pixels) gl.TexSubImage2D(TextureTarget.Texture2D, level, 0, 0, (uint)width, (uint)height, format, type, start);
            if (level + 1 == levels) break;
            var half = Mipmaps.Half(pixels, width, height, room);
            // The next size is made from this one and not from the full picture, so each step has
            // a quarter of the work.
            pixels = half;
            // Moves past the copy just made, which the next round still reads while it writes its
            // own. A picture of 4 by 4 has 64 bytes, and its copies take 16 and 4.
            room = room[half.Length..];
            (width, height) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
        }
        ArrayPool<byte>.Shared.Return(copies);
        if (mipmaps && !canHalve) gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    public void MakeMipmaps()
    {
        // The filter stays as it was, so a texture made without smaller sizes uses them only after
        // another call to Sample.
        HasMipmaps = true;
        gpu.Edit(this);
        gpu.Gl.GenerateMipmap(TextureTarget.Texture2D);
    }

    public void Dispose()
    {
        gpu.Retire(GpuResource.Texture, Handle);
        // The finalizer is called off below, so the handle isn't handed over a second time by it.
        Handle = 0;
        GC.SuppressFinalize(this);
    }
}

/// <summary>
/// A new layout needs an entry in both tables below, or it falls through to four bytes a pixel and
/// Rgba8.
/// </summary>
internal enum PixelLayout { Rgba8, Rgb8, Rg8, R8, Alpha8, RgbaHalf, RFloat, RgbaFloat, DepthStencil, Shadow, Compressed, CompressedOpaque }

internal static class PixelLayouts
{
    /// <summary>
    /// Counts the bytes handed to OpenGL, not those on the card, and must agree with the format and
    /// type in Formats. The compressed layouts are given as plain pixels of four or three bytes,
    /// which the driver compresses itself.
    /// </summary>
    public static int BytesPerPixel(this PixelLayout layout) => layout switch
    {
        PixelLayout.R8 or PixelLayout.Alpha8 => 1,
        PixelLayout.Rg8 => 2,
        PixelLayout.Rgb8 or PixelLayout.CompressedOpaque => 3,
        PixelLayout.RgbaHalf => 8,
        PixelLayout.RgbaFloat => 16,
        _ => 4,
    };

    /// <summary>
    /// The first part is how the card stores pixels; the other two describe the bytes that are
    /// handed over. RgbaHalf, for one, takes four channels of two bytes, the 8 in BytesPerPixel.
    /// </summary>
    public static (InternalFormat Internal, PixelFormat Format, PixelType Type) Formats(this PixelLayout layout) => layout switch
    {
        PixelLayout.R8 or PixelLayout.Alpha8 => (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        PixelLayout.Rg8 => (InternalFormat.RG8, PixelFormat.RG, PixelType.UnsignedByte),
        PixelLayout.Rgb8 => (InternalFormat.Rgb8, PixelFormat.Rgb, PixelType.UnsignedByte),
        PixelLayout.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        PixelLayout.RFloat => (InternalFormat.R32f, PixelFormat.Red, PixelType.Float),
        PixelLayout.RgbaFloat => (InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float),
        PixelLayout.DepthStencil => (InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248),
        PixelLayout.Shadow => (InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt),
        PixelLayout.Compressed => (InternalFormat.CompressedRgbaS3TCDxt5Ext, PixelFormat.Rgba, PixelType.UnsignedByte),
        PixelLayout.CompressedOpaque => (InternalFormat.CompressedRgbS3TCDxt1Ext, PixelFormat.Rgb, PixelType.UnsignedByte),
        _ => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
    };
}
