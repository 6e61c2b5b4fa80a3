/*
 * Turns raw sample bytes of a described layout into 16-bit values. Read copies the whole block
 * when it is 16-bit in the machine's own byte order; otherwise ReadOne converts sample by sample.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Lumavo.Engine;

/// <summary>How uncompressed samples lie in a file.</summary>
internal readonly record struct PcmSamples(int Bits, bool Float, bool BigEndian, bool Unsigned8)
{
    public bool IsKnown => Float ? Bits is 32 or 64 : Bits is 8 or 16 or 24 or 32;

    /// <summary>
    /// IsKnown must hold, as it isn't checked here: with Bits below 8 the size would be zero.
    /// </summary>
    public short[] Read(ReadOnlySpan<byte> data)
    {
        if (Bits == 16 && BigEndian != BitConverter.IsLittleEndian) return MemoryMarshal.Cast<byte, short>(data).ToArray();

        var size = Bits / 8;
        var samples = new short[data.Length / size];
        for (var i = 0; i < samples.Length; i++) samples[i] = ReadOne(data.Slice(i * size, size));
        return samples;
    }

    /// <summary>
    /// Wider integers keep only their top two bytes, which come first in big-endian and last in
    /// little-endian. Unsigned 128 becomes 0.
    /// </summary>
    private short ReadOne(ReadOnlySpan<byte> bytes) => (Bits, Float) switch
    {
        (32, true) => SampleBuffer.ToShort(BigEndian ? BinaryPrimitives.ReadSingleBigEndian(bytes) : BinaryPrimitives.ReadSingleLittleEndian(bytes)),
        (64, true) => SampleBuffer.ToShort((float)(BigEndian ? BinaryPrimitives.ReadDoubleBigEndian(bytes) : BinaryPrimitives.ReadDoubleLittleEndian(bytes))),
        (8, _) => (short)((Unsigned8 ? bytes[0] - 128 : (sbyte)bytes[0]) << 8),
        _ => BigEndian ? BinaryPrimitives.ReadInt16BigEndian(bytes) : BinaryPrimitives.ReadInt16LittleEndian(bytes[^2..]),
    };
}
