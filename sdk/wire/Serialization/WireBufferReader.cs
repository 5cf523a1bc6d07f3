using System.Buffers.Binary;
using System.Text;

namespace Tavu.ProtocolBuffers;

/// <summary>Reads a message from bytes in memory, with the same results and errors as from a stream.</summary>
internal ref struct WireBufferReader(byte[] buffer) : IWireReader
{
    private readonly ReadOnlySpan<byte> data = buffer ?? throw new ArgumentNullException(nameof(buffer));

    // Skipping an unknown field may move it past the end, where the next read finds the end.
    private int position;

    public MergedLists? Merged { get; set; }

    public int NextKey(long limit)
    {
        if (position >= limit)
        {
            return -1;
        }

        if ((uint)position < (uint)data.Length)
        {
            return data[position++];
        }

        return limit == WireLimit.None ? -1 : throw new EndOfStreamException();
    }

    public ulong LongKey(int firstByte)
    {
        uint field = (uint)firstByte >> 3;
        if (firstByte >= 0x80)
        {
            field = (ReadUInt32() << 4) | (field & 0x0F);
        }

        return field != 0 ? ((ulong)field << 3) | ((uint)firstByte & 7) : throw WireError.InvalidField();
    }

    public void Skip(ulong key)
    {
        switch ((Wire)(key & 7))
        {
            case Wire.Varint:
                while ((ReadByte() & 0x80) != 0)
                {
                }

                break;
            case Wire.Fixed64:
                Advance(8);
                break;
            case Wire.LengthDelimited:
                Advance(ReadUInt32());
                break;
            case Wire.Fixed32:
                Advance(4);
                break;
            default:
                throw WireError.UnknownWireType((Wire)(key & 7));
        }
    }

    public long ReadLimit()
    {
        long length = (long)ReadUInt64();
        return WireLimit.After(position, length);
    }

    public readonly bool IsBefore(long limit) => position < limit;

    public readonly bool IsAt(long limit) => position == limit;

    public readonly int CountAhead(uint key, long limit)
    {
        int keySize = key > 0xFF ? 2 : 1;
        int count = 0;
        WireBufferReader ahead = this;
        while (true)
        {
            count++;
            if (!ahead.TrySkipBlock() || Math.Min(limit, data.Length) - ahead.position < keySize)
            {
                return count;
            }

            uint next = ahead.data[ahead.position];
            if (keySize == 2)
            {
                next |= (uint)ahead.data[ahead.position + 1] << 8;
            }

            if (next != key)
            {
                return count;
            }

            ahead.position += keySize;
        }
    }

    public readonly int CountVarints(long limit)
    {
        if (position >= limit || limit > data.Length)
        {
            return 0;
        }

        int count = 0;
        foreach (byte value in data[position..(int)limit])
        {
            count += value < 0x80 ? 1 : 0;
        }

        return count;
    }

    public bool ReadBool() => ReadByte() switch
    {
        0 => false,
        1 => true,
        _ => throw WireError.InvalidBoolean(),
    };

    public ulong ReadUInt64()
    {
        if ((uint)position < (uint)data.Length && data[position] < 0x80)
        {
            return data[position++];
        }

        return ReadLongVarint();
    }

    public uint ReadUInt32()
    {
        uint value = 0;
        for (int shift = 0; ; shift += 7)
        {
            byte next = ReadByte();
            if (shift == 28 && (next & 0xF0) != 0)
            {
                throw WireError.LargerThan32Bit();
            }

            value |= (uint)(next & 0x7F) << shift;
            if ((next & 0x80) == 0)
            {
                return value;
            }
        }
    }

    public double ReadDouble()
    {
        if (data.Length - position < sizeof(double))
        {
            throw WireError.EndedTooEarly();
        }

        double value = BinaryPrimitives.ReadDoubleLittleEndian(data[position..]);
        position += sizeof(double);
        return value;
    }

    public string ReadString() => Encoding.UTF8.GetString(ReadBlock());

    public byte[] ReadBytes() => ReadBlock().ToArray();

    private ulong ReadLongVarint()
    {
        ulong value = 0;
        for (int shift = 0; ; shift += 7)
        {
            byte next = ReadByte();
            if (shift == 63 && (next & 0xFE) != 0)
            {
                throw WireError.LargerThan64Bit();
            }

            value |= (ulong)(next & 0x7F) << shift;
            if ((next & 0x80) == 0)
            {
                return value;
            }
        }
    }

    private byte ReadByte() =>
        (uint)position < (uint)data.Length ? data[position++] : throw WireError.EndedTooEarly();

    private ReadOnlySpan<byte> ReadBlock()
    {
        uint length = ReadUInt32();
        int left = data.Length - position;
        if (length > (uint)left)
        {
            throw WireError.Truncated(length, left);
        }

        ReadOnlySpan<byte> block = data.Slice(position, (int)length);
        position += block.Length;
        return block;
    }

    private void Advance(uint length) => position = (int)Math.Min(position + (long)length, int.MaxValue);

    private bool TrySkipBlock()
    {
        uint length = 0;
        for (int shift = 0; shift < 28; shift += 7)
        {
            if (position >= data.Length)
            {
                return false;
            }

            byte next = data[position++];
            length |= (uint)(next & 0x7F) << shift;
            if (next < 0x80)
            {
                position += (int)Math.Min(length, (uint)(data.Length - position));
                return true;
            }
        }

        return false;
    }
}
