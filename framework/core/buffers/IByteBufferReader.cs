namespace zorv.utils;

/// <summary>
/// Reads from a window of a byte array. Get leaves the cursor where it is, Read moves it on. Positions are relative
/// to the window.
/// </summary>
public interface IByteBufferReader
{
    int Position { get; }

    int BufferLength { get; }

    int ReadableBytes { get; }

    /// <summary>Moves the cursor to a byte of the window; its end is refused.</summary>
    void ResetPosition(int pos);

    byte GetByte();

    short GetInt16();

    int GetInt32();

    long GetInt64();

    ushort GetUInt16();

    uint GetUInt32();

    ulong GetUInt64();

    void GetBytes(byte[] data);

    void GetBytes(byte[] data, int offset, int len);

    byte ReadByte();

    short ReadInt16();

    int ReadInt32();

    long ReadInt64();

    ushort ReadUInt16();

    uint ReadUInt32();

    ulong ReadUInt64();

    void ReadBytes(byte[] data);

    /// <summary>A stream over the next bytes of the shared array.</summary>
    Stream ReadStream(int len);

    BlockByteBuffer ReadBlockByteBuffer(int len);

    void ReadBytes(byte[] data, int offset, int len);

    void SkipBytes(int len);
}
