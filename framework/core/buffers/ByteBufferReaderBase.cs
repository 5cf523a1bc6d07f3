/*
 * Reads values and byte runs from the window at the cursor kept by ByteBufferWindow. Every Get and
 * Read goes through Find, which checks that the bytes end within the window; Get drops the new
 * position, Read stores it. The subclasses only turn the results of Peek and Take into their byte
 * order, and the unsigned methods cast the signed ones.
 */
using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <summary>All of a reader but the byte order.</summary>
public abstract class ByteBufferReaderBase(byte[] buffer, int start, int end)
    : ByteBufferWindow(buffer, start, end), IByteBufferReader
{
    public int ReadableBytes => end - pos;

    public byte GetByte() => Peek<byte>();

    public abstract short GetInt16();

    public abstract int GetInt32();

    public abstract long GetInt64();

    /// <summary>
    /// The cast keeps the 16 bits: FF FF gives 65535 here and -1 from GetInt16.
    /// </summary>
    public ushort GetUInt16() => (ushort)GetInt16();

    public uint GetUInt32() => (uint)GetInt32();

    public ulong GetUInt64() => (ulong)GetInt64();

    public void GetBytes(byte[] data) => GetBytes(data, 0, data.Length);

    public void GetBytes(byte[] data, int offset, int len)
    {
        int at = Find(len, out _);
        Array.Copy(buffer, at, data, offset, len);
    }

    public byte ReadByte() => Take<byte>();

    public abstract short ReadInt16();

    public abstract int ReadInt32();

    public abstract long ReadInt64();

    public ushort ReadUInt16() => (ushort)ReadInt16();

    public uint ReadUInt32() => (uint)ReadInt32();

    public ulong ReadUInt64() => (ulong)ReadInt64();

    public void ReadBytes(byte[] data) => ReadBytes(data, 0, data.Length);

    public Stream ReadStream(int len)
    {
        BlockByteBuffer block = ReadBlockByteBuffer(len);
        // Position 0 of the stream is the block's first byte, and writes to the stream change the
        // reader's array.
        return new MemoryStream(block.Buffer, block.Offset, block.Length, writable: true, publiclyVisible: true);
    }

    public BlockByteBuffer ReadBlockByteBuffer(int len)
    {
        int at = Find(len, out int next);
        pos = next;
        return new BlockByteBuffer(buffer, at, len);
    }

    public void ReadBytes(byte[] data, int offset, int len)
    {
        // The copy goes first, so if data has no room for it, the cursor stays.
        GetBytes(data, offset, len);
        SkipBytes(len);
    }

    /// <summary>The next value in the machine's byte order; the cursor stays.</summary>
    private protected T Peek<T>()
        where T : unmanaged => Unsafe.ReadUnaligned<T>(ref GetFound(Find(Unsafe.SizeOf<T>(), out _)));

    /// <summary>The next value in the machine's byte order; the cursor moves past it.</summary>
    private protected T Take<T>()
        where T : unmanaged
    {
        int at = Find(Unsafe.SizeOf<T>(), out int next);
        pos = next;
        return Unsafe.ReadUnaligned<T>(ref GetFound(at));
    }
}
