namespace zorv.utils;

/// <summary>Writes into a window of a byte array. Positions are relative to the window.</summary>
public interface IByteBufferWriter
{
    int Position { get; }

    int BufferLength { get; }

    int WritableBytes { get; }

    /// <summary>Moves the cursor to a byte of the window; its end is refused.</summary>
    void ResetPosition(int pos);

    void SkipBytes(int len);

    void WriteByte(byte val);

    void WriteInt16(short val);

    void WriteInt32(int val);

    void WriteInt64(long val);

    void WriteUInt16(ushort val);

    void WriteUInt32(uint val);

    void WriteUInt64(ulong val);

    void WriteBytes(byte[] val);

    void WriteBytes(byte[] val, int offset, int len);

    /// <summary>A copy of what has been written.</summary>
    byte[] ToArray();

    /// <summary>A stream over what has been written, in the shared array.</summary>
    MemoryStream ToStream();

    /// <summary>The free rest of the window: fill it, then move on with <see cref="SkipBytes"/>.</summary>
    BlockByteBuffer GetWritableBlock();

    /// <summary>What has been written.</summary>
    BlockByteBuffer GetDataBlock();
}
