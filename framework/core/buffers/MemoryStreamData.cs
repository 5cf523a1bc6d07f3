namespace zorv.utils;

/// <summary>An array with a stream over it; the stream can't grow and is always as long as the array.</summary>
public class MemoryStreamData
{
    public MemoryStreamData(int maxSize)
    {
        Data = new byte[maxSize];
        Stream = new MemoryStream(Data);
    }

    public byte[] Data { get; }

    public MemoryStream Stream { get; }
}
