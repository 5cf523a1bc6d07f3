namespace zorv.utils;

public static class MemoryStreamUtils
{
    [ThreadStatic]
    private static MemoryStream? threadLocalMemory;

    /// <summary>The thread's own scratch stream, emptied. Copy out what you need before it is asked for again.</summary>
    public static MemoryStream GlobalThreadLocalMemory
    {
        get
        {
            MemoryStream stream = threadLocalMemory ??= new MemoryStream();
            stream.SetLength(0);
            return stream;
        }
    }

    public static long WritableBytes(MemoryStream stream) => stream.Capacity - stream.Position;

    public static long ReadableBytes(MemoryStream stream) => stream.Length - stream.Position;
}
