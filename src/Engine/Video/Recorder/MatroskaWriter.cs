/*
 * Writes a Matroska stream front to back, never returning to an earlier byte, so it can go into a
 * pipe. The constructor sends the header, the time unit and the descriptions of both tracks, built
 * in memory from nested elements. After that, AddPicture and AddSound each send one complete
 * cluster through AddBlock. They share one head buffer, so calls must not overlap. The stream
 * stays open; closing it is up to the caller.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;

namespace Lumavo.Engine;

/// <summary>Puts raw pictures and sound, each with its time, into the one stream from which ffmpeg makes a film.</summary>
internal sealed class MatroskaWriter
{
    private const uint Header = 0x1A45DFA3, DocumentType = 0x4282, DocumentVersion = 0x4287, DocumentReadVersion = 0x4285;
    private const uint Segment = 0x18538067, Info = 0x1549A966, TimeUnit = 0x2AD7B1, Tracks = 0x1654AE6B, Track = 0xAE;
    private const uint Number = 0xD7, Identity = 0x73C5, Kind = 0x83, Lacing = 0x9C, Codec = 0x86;
    private const uint Video = 0xE0, PixelWidth = 0xB0, PixelHeight = 0xBA, ColourSpace = 0x2EB524;
    private const uint Audio = 0xE1, Frequency = 0xB5, Channels = 0x9F, BitDepth = 0x6264;
    private const uint Cluster = 0x1F43B675, ClusterTime = 0xE7, SimpleBlock = 0xA3;

    private const int PictureTrack = 1, SoundTrack = 2, MillisecondInNanoseconds = 1_000_000;

    private readonly Stream stream;
    /// <summary>
    /// Reused for each block; AddBlock fills 31 of the 32 bytes, so a longer head needs a larger
    /// buffer.
    /// </summary>
    private readonly byte[] head = new byte[32];

    public MatroskaWriter(Stream stream, int width, int height)
    {
        this.stream = stream;
        Write(Element(Header, [.. Element(DocumentType, "matroska"u8), .. Element(DocumentVersion, 4), .. Element(DocumentReadVersion, 2)]));
        // A size whose value bits are all ones means unknown: the segment's length can't be known
        // before the film ends.
        Write([.. Bytes(Segment), 0x01, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF]);
        // One unit is a million nanoseconds, so the times in AddBlock count milliseconds.
        Write(Element(Info, Element(TimeUnit, MillisecondInNanoseconds)));
        Write(Element(Tracks, [
            .. Element(Track, [
                .. Common(PictureTrack, kind: 1, "V_UNCOMPRESSED"),
                .. Element(Video, [.. Element(PixelWidth, width), .. Element(PixelHeight, height), .. Element(ColourSpace, "RGBA"u8)])]),
            .. Element(Track, [
                .. Common(SoundTrack, kind: 2, "A_PCM/FLOAT/IEEE"),
                .. Element(Audio, [.. Element(Frequency, Number32(Mixer.Frequency)), .. Element(Channels, 2), .. Element(BitDepth, 32)])]),
        ]));
    }

    /// <summary>Red, green, blue and alpha of each pixel.</summary>
    public void AddPicture(double time, ReadOnlySpan<byte> pixels) => AddBlock(PictureTrack, time, pixels);

    /// <summary>
    /// Left and right samples alternate. The floats go out as they lie in memory, without
    /// conversion.
    /// </summary>
    public void AddSound(double time, ReadOnlySpan<float> stereo) => AddBlock(SoundTrack, time, MemoryMarshal.AsBytes(stereo));

    /// <summary>Each in a cluster of its own: its time is then free of all others.</summary>
    private void AddBlock(int track, double time, ReadOnlySpan<byte> data)
    {
        const int timeSize = 10, blockHead = 4, sizeLength = 8;
        int blockSize = blockHead + data.Length, length = 0;
        Add(Cluster, 4);
        // Sizes come before contents, so they are summed up first: 10 for the time element, 1 + 8
        // for the block's id and size, then the block. With 64 bytes of data the block has 68 and
        // the cluster 87.
        AddSize(timeSize + 1 + sizeLength + blockSize);
        Add(ClusterTime, 1);
        // A one-byte size: the mark 0x80 plus 8, the bytes of the time that follows.
        head[length++] = 0x88;
        BinaryPrimitives.WriteInt64BigEndian(head.AsSpan(length), (long)Math.Round(time * 1000));
        length += 8;
        Add(SimpleBlock, 1);
        AddSize(blockSize);
        stream.Write(head, 0, length);
        // The track number with its mark, two zero bytes because the cluster already has the exact
        // time, and the flag of a key frame, since raw data depends on no other block.
        stream.Write([(byte)(0x80 | track), 0, 0, 0x80]);
        stream.Write(data);

        void Add(uint id, int bytes)
        {
            for (int i = bytes - 1; i >= 0; i--) head[length++] = (byte)(id >> 8 * i);
        }

        void AddSize(long size)
        {
            // Bit 56 makes the first byte 0x01, the mark of an eight-byte size; the value itself
            // must stay below that bit.
            BinaryPrimitives.WriteInt64BigEndian(head.AsSpan(length), size | 1L << 56);
            length += sizeLength;
        }
    }

    /// <summary>
    /// The track's number also serves as its unique id, which must not be zero.
    /// </summary>
    private static byte[] Common(int number, int kind, string codec) =>
        [.. Element(Number, number), .. Element(Identity, number), .. Element(Kind, kind), .. Element(Lacing, 0), .. Element(Codec, Encoding.ASCII.GetBytes(codec))];

    private void Write(byte[] bytes) => stream.Write(bytes);

    private static byte[] Element(uint id, int value)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, value);
        return Element(id, bytes);
    }

    private static byte[] Element(uint id, ReadOnlySpan<byte> content)
    {
        var size = new byte[8];
        BinaryPrimitives.WriteInt64BigEndian(size, (uint)content.Length | 1L << 56);
        return [.. Bytes(id), .. size, .. content];
    }

    private static byte[] Number32(float value)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteSingleBigEndian(bytes, value);
        return bytes;
    }

    /// <summary>An id's own first bits tell how long it is.</summary>
    private static byte[] Bytes(uint id)
    {
        var bytes = new byte[4];
        BinaryPrimitives.WriteUInt32BigEndian(bytes, id);
        // Drops leading zero bytes: 0xAE leaves one byte, 0x4282 two, 0x2AD7B1 three.
        return bytes[(System.Numerics.BitOperations.LeadingZeroCount(id) / 8)..];
    }
}
