/*
 * Keeps up to numLimit returned arrays on a locked stack, so Malloc allocates only when that stack
 * is empty.
 */
namespace zorv.utils;

/// <summary>Lends byte arrays of one size. Reused arrays keep their old contents.</summary>
public class ByteBufferPool(int bufferSize, int numLimit)
{
    private readonly int size = bufferSize;
    private readonly Stack<byte[]> pools = new();

    public byte[] Malloc()
    {
        lock (pools)
        {
            if (pools.TryPop(out byte[]? buffer))
            {
                return buffer;
            }
        }

        return new byte[size];
    }

    public void Free(byte[] buffer)
    {
        // Another length is refused here, because Malloc hands out pooled arrays without looking
        // at their size.
        Args.Verify(buffer is not null && buffer.Length == size);
        lock (pools)
        {
            if (pools.Count < numLimit)
            {
                pools.Push(buffer);
            }
        }
    }
}
