/*
 * Walks a Matroska stream strictly forward, without seeking. Next steps from element to element,
 * keeps the track number, picture size and cluster time in fields as they pass, and stops at a
 * block once its head is read. The caller must then take exactly Size bytes with Read or Skip
 * before calling Next again, or the rest of the block would be parsed as elements.
 */
using System.Buffers.Binary;

namespace Lumavo.Engine;

/// <summary>Takes apart the stream in which ffmpeg hands over raw pictures and sound, each with its time.</summary>
internal sealed class MatroskaReader(Stream stream)
{
    private const uint Segment = 0x18538067, Tracks = 0x1654AE6B, TrackEntry = 0xAE, TrackNumber = 0xD7, Video = 0xE0, PixelWidth = 0xB0, PixelHeight = 0xBA;
    private const uint Cluster = 0x1F43B675, ClusterTime = 0xE7, SimpleBlock = 0xA3, BlockGroup = 0xA0, Block = 0xA1;

    private long clusterTime;
    private int track;

    /// <summary>Track that holds the pictures, known before the first block.</summary>
    public int VideoTrack { get; private set; }

    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>The next block's track, time in seconds and size; its bytes are to be read at once. Null at the end.</summary>
    public (int Track, double Time, int Size)? Next()
    {
        while (ReadId() is { } id)
        {
            var size = ReadSize();
            switch (id)
            {
                // These only hold other elements. Their contents simply come next in this loop, so
                // nesting needs no stack, and their size, which a live stream may leave unknown,
                // plays no part.
                case Segment or Tracks or TrackEntry or Video or Cluster or BlockGroup:
                    break;
                case TrackNumber:
                    track = (int)ReadNumber(size);
                    break;
                case PixelWidth:
                    Width = (int)ReadNumber(size);
                    // Relies on the track's number coming before its picture width.
                    VideoTrack = track;
                    break;
                case PixelHeight:
                    Height = (int)ReadNumber(size);
                    break;
                case ClusterTime:
                    clusterTime = (long)ReadNumber(size);
                    break;
                case SimpleBlock or Block:
                    return ReadBlockHead(size);
                default:
                    Skip(size);
                    break;
            }
        }
        return null;
    }

    public void Read(Span<byte> data) => stream.ReadExactly(data);

    public void Skip(long size)
    {
        Span<byte> waste = stackalloc byte[4096];
        for (; size > 0; size -= Math.Min(size, waste.Length)) stream.ReadExactly(waste[..(int)Math.Min(size, waste.Length)]);
    }

    private (int, double, int) ReadBlockHead(long size)
    {
        var number = (int)ReadVariable(stream.ReadByte(), keepMark: false, out var length);
        Span<byte> head = stackalloc byte[3];
        Read(head);
        // A block's time is signed and relative to its cluster, in milliseconds: 2000 and -40 give
        // 1.96 s. The head's third byte, its flags, is ignored.
        return (number, (clusterTime + BinaryPrimitives.ReadInt16BigEndian(head)) / 1000.0, checked((int)(size - length - 3)));
    }

    private uint? ReadId()
    {
        var first = stream.ReadByte();
        // Ids keep their length mark because the constants above include it. Only here, before an
        // element, is the end of the stream a normal end.
        return first < 0 ? null : (uint)ReadVariable(first, keepMark: true, out _);
    }

    private long ReadSize() => ReadVariable(stream.ReadByte(), keepMark: false, out _);

    private long ReadVariable(int first, bool keepMark, out int length)
    {
        if (first < 0) throw new EndOfStreamException("the stream of pictures broke off");
        if (first == 0) throw new InvalidDataException("the stream of pictures can't be read");
        // The leading zero bits give the length: 0x40 has 25 of 32, so two bytes. With the mark
        // masked off, 0x40 0x02 reads as 2.
        length = System.Numerics.BitOperations.LeadingZeroCount((uint)first) - 23;
        long value = keepMark ? first : first & (0xFF >> length);
        for (var i = 1; i < length; i++) value = value << 8 | (byte)stream.ReadByte();
        return value;
    }

    private ulong ReadNumber(long size)
    {
        ulong value = 0;
        for (var i = 0; i < size; i++) value = value << 8 | (byte)stream.ReadByte();
        return value;
    }
}
