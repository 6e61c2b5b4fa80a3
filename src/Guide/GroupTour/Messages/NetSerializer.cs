using System.Buffers.Binary;
using System.Text;

namespace Lumavo.Network;

/// <summary>Writes one message, or reads one: numbers are little-endian, texts have their length in front. Nothing tells the fields apart but their order.</summary>
public sealed class NetSerializer
{
    private const int UsualSize = 1024;

    private byte[] buffer = new byte[UsualSize];
    private ArraySegment<byte> received;
    private int position;

    /// <summary>A reader wanted more than the message held, and got nothing for it.</summary>
    public bool IsCut { get; private set; }

    /// <summary>Begins a new message.</summary>
    public void Reset() => position = 0;

    /// <summary>The readers start at the beginning of this one.</summary>
    public void Read(ArraySegment<byte> message) => (received, position, IsCut) = (message, 0, false);

    public void Add(byte value) => Room(1)[0] = value;

    public void Add(NetTypes value) => Add((byte)value);

    public void Add(bool value) => Add(value ? (byte)1 : (byte)0);

    public void Add(int value) => BinaryPrimitives.WriteInt32LittleEndian(Room(4), value);

    public void Add(float value) => BinaryPrimitives.WriteSingleLittleEndian(Room(4), value);

    public void Add(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Room(8), value);

    /// <summary>White space alone arrives as nothing.</summary>
    public void Add(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) text = "";
        int length = Encoding.UTF8.GetByteCount(text);
        Add(length);
        Encoding.UTF8.GetBytes(text, Room(length));
    }

    public void Add(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Room(bytes.Length));

    /// <summary>What was written. It holds until the next message is begun with this serializer; whoever sends it copies it.</summary>
    public ArraySegment<byte> GetBuffer()
    {
        var written = new ArraySegment<byte>(buffer, 0, position);
        Reset();
        return written;
    }

    public byte GetByte() => Take(1) is [var value] ? value : (byte)0;

    public bool GetBool() => GetByte() != 0;

    public int GetInt() => Take(4) is { Length: 4 } bytes ? BinaryPrimitives.ReadInt32LittleEndian(bytes) : 0;

    public float GetFloat() => Take(4) is { Length: 4 } bytes ? BinaryPrimitives.ReadSingleLittleEndian(bytes) : 0;

    public ulong GetULong() => Take(8) is { Length: 8 } bytes ? BinaryPrimitives.ReadUInt64LittleEndian(bytes) : 0;

    public string GetString() => Encoding.UTF8.GetString(Take(GetInt()));

    /// <summary>All that hasn't been read yet.</summary>
    public ArraySegment<byte> GetRemaining()
    {
        var rest = received[Math.Min(position, received.Count)..];
        position = received.Count;
        return rest;
    }

    private Span<byte> Room(int length)
    {
        if (position + length > buffer.Length) Array.Resize(ref buffer, (buffer.Length + length) * 2);
        position += length;
        return buffer.AsSpan(position - length, length);
    }

    /// <summary>Nothing where the message is too short, whoever sent it.</summary>
    private ReadOnlySpan<byte> Take(int length)
    {
        if (length < 0 || length > received.Count - position)
        {
            IsCut = true;
            position = received.Count;
            return [];
        }
        position += length;
        return received.AsSpan(position - length, length);
    }
}
