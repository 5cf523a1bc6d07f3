using System.Text;

namespace zorv.simplejson;

/// <summary>Keeps up to <paramref name="cacheLimit"/> buffers that have not outgrown the size limit.</summary>
public class StringBuilderPool(int cacheLimit, int sizeLimit)
{
    private readonly Stack<StringBuilder> pools = [];

    public StringBuilder Malloc()
    {
        lock (pools)
        {
            return pools.TryPop(out StringBuilder? builder) ? builder : new StringBuilder();
        }
    }

    public void Free(StringBuilder obj)
    {
        if (obj.Capacity > sizeLimit)
        {
            return;
        }

        lock (pools)
        {
            if (pools.Count < cacheLimit)
            {
                pools.Push(obj.Clear());
            }
        }
    }
}
