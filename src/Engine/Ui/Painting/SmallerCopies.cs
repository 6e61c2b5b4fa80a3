using System.Buffers;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Ever smaller copies of a painted surface, for where it is seen from afar. Only what has changed is made anew.</summary>
internal sealed unsafe class SmallerCopies(int width, int height) : IDisposable
{
    /// <summary>One after the other, the largest first; together they are smaller than half the surface.</summary>
    private readonly uint[] copies = ArrayPool<uint>.Shared.Rent(width * height / 2);

    /// <summary>Brings a changed part of the surface to all smaller sizes of its texture.</summary>
    public void Send(SKRectI part, nint surface, GpuTexture texture, bool isBlueFirst)
    {
        var larger = new ReadOnlySpan<uint>((void*)surface, width * height);
        var rest = copies.AsSpan();
        var (fromWidth, fromHeight) = (width, height);
        for (int level = 1; level < Mipmaps.CountOf(width, height); level++)
        {
            int toWidth = Math.Max(1, fromWidth / 2), toHeight = Math.Max(1, fromHeight / 2);
            part = new(part.Left / 2, part.Top / 2, Math.Min((part.Right + 1) / 2, toWidth), Math.Min((part.Bottom + 1) / 2, toHeight));
            var copy = rest[..(toWidth * toHeight)];
            Mipmaps.Halve(larger, fromWidth, fromHeight, copy, part);
            fixed (uint* start = copy)
                texture.Upload(part.Left, part.Top, part.Width, part.Height, (nint)(start + part.Top * toWidth + part.Left), toWidth * 4, isBlueFirst, level);
            larger = copy;
            rest = rest[copy.Length..];
            (fromWidth, fromHeight) = (toWidth, toHeight);
        }
    }

    public void Dispose() => ArrayPool<uint>.Shared.Return(copies);
}
