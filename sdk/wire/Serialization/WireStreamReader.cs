namespace Tavu.ProtocolBuffers;

/// <summary>Reads a message from a stream. Only limits and unknown fields need one that can tell its position.</summary>
internal struct WireStreamReader(Stream stream) : IWireReader
{
    public MergedLists? Merged { get; set; }

    public int NextKey(long limit)
    {
        if (limit != WireLimit.None && stream.Position >= limit)
        {
            return -1;
        }

        int first = stream.ReadByte();
        return first >= 0 || limit == WireLimit.None ? first : throw new EndOfStreamException();
    }

    public ulong LongKey(int firstByte)
    {
        Key key = ProtocolParser.ReadKey((byte)firstByte, stream);
        return key.Field != 0 ? ((ulong)key.Field << 3) | (uint)key.WireType : throw WireError.InvalidField();
    }

    public void Skip(ulong key) => ProtocolParser.SkipKey(stream, new Key((uint)(key >> 3), (Wire)(key & 7)));

    public long ReadLimit()
    {
        long length = ProtocolParser.ReadInt64(stream);
        return WireLimit.After(stream.Position, length);
    }

    public bool IsBefore(long limit) => stream.Position < limit;

    public bool IsAt(long limit) => stream.Position == limit;

    public int CountAhead(uint key, long limit) => 0;

    public int CountVarints(long limit) => 0;

    public bool ReadBool() => ProtocolParser.ReadBool(stream);

    public ulong ReadUInt64() => ProtocolParser.ReadUInt64(stream);

    public uint ReadUInt32() => ProtocolParser.ReadUInt32(stream);

    public double ReadDouble() => ProtocolParser.ReadDouble(stream);

    public string ReadString() => ProtocolParser.ReadString(stream);

    public byte[] ReadBytes() => ProtocolParser.ReadBytes(stream);
}
