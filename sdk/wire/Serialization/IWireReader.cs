namespace Tavu.ProtocolBuffers;

/// <summary>
/// What the generated serializers read from. They are generic in it, so that bytes in memory and streams share their
/// code and each is compiled to its own fast form.
/// </summary>
internal interface IWireReader
{
    /// <summary>Made when a list is first extended; whoever started the read stores it at the end.</summary>
    MergedLists? Merged { get; set; }

    /// <summary>
    /// The first byte of the next key, or -1 where the message ends: at its limit or, without one, at the end of the
    /// data.
    /// </summary>
    int NextKey(long limit);

    /// <summary>The whole key whose first byte was read: the field number shifted by 3, and the wire type.</summary>
    ulong LongKey(int firstByte);

    /// <summary>Skips the value behind a key that the message does not have.</summary>
    void Skip(ulong key);

    /// <summary>Reads a length and returns where its value ends.</summary>
    long ReadLimit();

    bool IsBefore(long limit);

    /// <summary>Whether the last value ended exactly where its message does.</summary>
    bool IsAt(long limit);

    /// <summary>
    /// How many fields with this key follow one another from here, where the value of the first begins, up to their
    /// message's limit; 0 when the reader cannot look ahead.
    /// </summary>
    int CountAhead(uint key, long limit);

    /// <summary>How many varints there are before the limit; 0 when the reader cannot look ahead.</summary>
    int CountVarints(long limit);

    bool ReadBool();

    ulong ReadUInt64();

    uint ReadUInt32();

    double ReadDouble();

    string ReadString();

    byte[] ReadBytes();
}
