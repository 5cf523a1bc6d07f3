/*
 * Keeps up to numLimit returned streams on a locked stack, and makes a new one with a capacity of
 * initSize when the stack is empty.
 */
namespace zorv.utils;

/// <summary>Lends empty memory streams. Streams that grew to <paramref name="maxSize"/> are not kept.</summary>
public class MemoryStreamPool(int initSize, int maxSize, int numLimit)
{
    private readonly Stack<MemoryStream> pools = new();

    public MemoryStream Malloc()
    {
        lock (pools)
        {
            if (pools.TryPop(out MemoryStream? stream))
            {
                stream.SetLength(0);
                return stream;
            }
        }

        return new MemoryStream(initSize);
    }

    public void Free(MemoryStream stream)
    {
        // Capacity counts, not length: emptying a stream doesn't shrink its array, so a large one
        // would hold its memory in the pool.
        if (stream.Capacity < maxSize)
        {
            lock (pools)
            {
                if (pools.Count < numLimit)
                {
                    stream.SetLength(0);
                    pools.Push(stream);
                    return;
                }
            }
        }

        stream.Close();
    }
}
