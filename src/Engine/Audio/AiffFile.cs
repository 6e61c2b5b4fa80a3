/*
 * Turns the COMM chunk into a sample layout and hands the bytes of the SSND chunk to PcmSamples to
 * make a Sound. Null means a packing not handled here or more than two channels; missing or too
 * short chunks throw.
 */
using System.Buffers.Binary;

namespace Lumavo.Engine;

/// <summary>Uncompressed AIFF and AIFF-C files.</summary>
internal static class AiffFile
{
    /// <summary>The sound, or null when its samples are packed in a way that ffmpeg knows better.</summary>
    public static Sound? Read(ReadOnlySpan<byte> file)
    {
        var common = Chunk(file, "COMM"u8);
        var data = Chunk(file, "SSND"u8);
        if (common.Length < 18 || data.Length < 8) throw new InvalidDataException("an AIFF file without a format or samples");

        int channels = BinaryPrimitives.ReadInt16BigEndian(common);
        int bits = BinaryPrimitives.ReadInt16BigEndian(common[6..]);
        var frequency = (int)Math.Clamp(ReadExtended(common[8..18]), 0, int.MaxValue);
        var packing = common.Length >= 22 ? System.Text.Encoding.ASCII.GetString(common.Slice(18, 4)) : "NONE";

        // Bits are rounded up to whole bytes, as samples are stored that way: 12 gives (12 + 7) /
        // 8 * 8 = 16.
        PcmSamples? samples = packing switch
        {
            "NONE" or "twos" => new PcmSamples((bits + 7) / 8 * 8, Float: false, BigEndian: true, Unsigned8: false),
            "sowt" => new PcmSamples((bits + 7) / 8 * 8, Float: false, BigEndian: false, Unsigned8: false),
            "fl32" or "FL32" => new PcmSamples(32, Float: true, BigEndian: true, Unsigned8: false),
            "fl64" or "FL64" => new PcmSamples(64, Float: true, BigEndian: true, Unsigned8: false),
            _ => null,
        };
        if (samples is not { IsKnown: true } known || channels > 2) return null;
        // Eight bytes, the offset and a block size, precede the samples. The offset is held within
        // what follows them: 500 in a chunk of 108 bytes becomes 100 and leaves no samples.
        var offset = (int)Math.Min(BinaryPrimitives.ReadUInt32BigEndian(data), (uint)data.Length - 8);
        return new Sound(known.Read(data[(8 + offset)..]), channels, frequency);
    }

    private static ReadOnlySpan<byte> Chunk(ReadOnlySpan<byte> file, ReadOnlySpan<byte> name)
    {
        // The first 12 bytes are the FORM header.
        for (long at = 12; at + 8 <= file.Length;)
        {
            var size = BinaryPrimitives.ReadUInt32BigEndian(file[((int)at + 4)..]);
            var rest = file[((int)at + 8)..];
            // A chunk that claims more than the file holds ends with the file.
            if (file.Slice((int)at, 4).SequenceEqual(name)) return rest[..(int)Math.Min(size, rest.Length)];
            // Chunks are padded to even lengths: a size of 5 moves on by 8 + 5 + 1 = 14.
            at += 8 + size + (size & 1);
        }
        return default;
    }

    /// <summary>The 80-bit float in which the format keeps its frequency.</summary>
    private static double ReadExtended(ReadOnlySpan<byte> bytes)
    {
        // The sign is masked off. For 44100 the exponent is 15 and the mantissa 44100 * 2^48,
        // which is scaled by 2^(15 - 63).
        var exponent = (BinaryPrimitives.ReadUInt16BigEndian(bytes) & 0x7FFF) - 16383;
        return Math.ScaleB(BinaryPrimitives.ReadUInt64BigEndian(bytes[2..]), exponent - 63);
    }
}
