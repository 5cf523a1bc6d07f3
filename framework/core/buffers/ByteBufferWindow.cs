using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace zorv.utils;

/// <summary>A cursor over a part of a byte array, which stays the caller's.</summary>
public abstract class ByteBufferWindow
{
    // Always 0 <= start <= pos <= end <= length of buffer.
    private protected readonly byte[] buffer;
    private protected readonly int start;
    private protected readonly int end;
    private protected int pos;

    private protected ByteBufferWindow(byte[] buffer, int start, int end)
    {
        Args.Verify(buffer is not null && start >= 0 && end >= start && buffer.Length >= end);
        this.buffer = buffer;
        this.start = start;
        this.end = end;
        pos = start;
    }

    public int Position => pos - start;

    public int BufferLength => end - start;

    public void ResetPosition(int pos)
    {
        Args.Verify(pos >= 0 && pos < BufferLength);
        this.pos = start + pos;
    }

    public void SkipBytes(int len)
    {
        Find(len, out int next);
        pos = next;
    }

    /// <summary>Where the next bytes begin and end in the array.</summary>
    private protected int Find(int len, out int next)
    {
        // Unsigned, so that a sum beyond the largest integer fails too.
        int at = pos;
        next = at + len;
        if (len < 0 || (uint)next > (uint)end)
        {
            BufferOverflow.Throw();
        }

        return at;
    }

    /// <summary>The bytes that were found. As the window lies within the array, they need no second check.</summary>
    private protected ref byte GetFound(int at) =>
        ref Unsafe.AddByteOffset(ref MemoryMarshal.GetArrayDataReference(buffer), (nuint)(uint)at);
}
