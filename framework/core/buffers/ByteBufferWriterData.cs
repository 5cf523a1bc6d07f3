/*
 * Writes values and byte runs into the window at the cursor, once Find has checked that they fit.
 * The subclasses turn integers into their byte order and pass them to Put; the unsigned methods
 * cast and call the signed ones. The bytes from start to the cursor count as written.
 */
using System.Runtime.CompilerServices;

namespace zorv.utils;

/// <summary>All of a writer but the byte order.</summary>
public abstract class ByteBufferWriterData(byte[] buffer, int start, int end)
    : ByteBufferWindow(buffer, start, end), IByteBufferWriter
{
    public int WritableBytes => end - pos;

    public void WriteByte(byte val) => Put(val);

    public abstract void WriteInt16(short val);

    public abstract void WriteInt32(int val);

    public abstract void WriteInt64(long val);

    public void WriteUInt16(ushort val) => WriteInt16((short)val);

    public void WriteUInt32(uint val) => WriteInt32((int)val);

    public void WriteUInt64(ulong val) => WriteInt64((long)val);

    public void WriteBytes(byte[] val) => WriteBytes(val, 0, val.Length);

    public void WriteBytes(byte[] val, int offset, int len)
    {
        int at = Find(len, out int next);
        Array.Copy(val, offset, buffer, at, len);
        // Moves only after the copy, so a failed copy leaves the cursor where it was.
        pos = next;
    }

    /// <summary>
    /// Skipped bytes count too, and moving the cursor back shortens the result.
    /// </summary>
    public byte[] ToArray() => buffer[start..pos];

    public MemoryStream ToStream() => new(buffer, start, pos - start, writable: true, publiclyVisible: true);

    public BlockByteBuffer GetWritableBlock() => new(buffer, pos, end - pos);

    public BlockByteBuffer GetDataBlock() => new(buffer, start, pos - start);

    /// <summary>Writes a value in the machine's byte order.</summary>
    private protected void Put<T>(T val)
        where T : unmanaged
    {
        int at = Find(Unsafe.SizeOf<T>(), out int next);
        pos = next;
        Unsafe.WriteUnaligned(ref GetFound(at), val);
    }
}
