using System.Buffers.Binary;

namespace Lumavo.Engine;

/// <summary>Uncompressed WAV files.</summary>
internal static class WaveFile
{
    private const int Extensible = 0xFFFE;

    /// <summary>The sound, or null when its samples are packed in a way that ffmpeg knows better.</summary>
    public static Sound? Read(ReadOnlySpan<byte> file)
    {
        var format = Chunk(file, "fmt "u8);
        if (format.Length < 16) throw new InvalidDataException("a WAV file without a format");

        int code = BinaryPrimitives.ReadUInt16LittleEndian(format);
        if (code == Extensible && format.Length >= 26) code = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        int channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        var frequency = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        int bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);

        var samples = new PcmSamples(bits, code == 3, BigEndian: false, Unsigned8: true);
        if (code is not (1 or 3) || !samples.IsKnown || channels > 2) return null;
        return new Sound(samples.Read(Chunk(file, "data"u8)), channels, frequency);
    }

    /// <summary>A chunk by name; a recording that was cut off has less than its length says.</summary>
    private static ReadOnlySpan<byte> Chunk(ReadOnlySpan<byte> file, ReadOnlySpan<byte> name)
    {
        for (long at = 12; at + 8 <= file.Length;)
        {
            var size = BinaryPrimitives.ReadUInt32LittleEndian(file[((int)at + 4)..]);
            var rest = file[((int)at + 8)..];
            if (file.Slice((int)at, 4).SequenceEqual(name)) return rest[..(int)Math.Min(size, rest.Length)];
            at += 8 + size + (size & 1);
        }
        return default;
    }
}
