namespace Tavu.ProtocolBuffers;

/// <summary>For serializers that all run on one thread.</summary>
public class ThreadUnsafeStack : MemoryStreamStack
{
    private readonly Stack<MemoryStream> stack = new();

    public MemoryStream Pop() => stack.TryPop(out MemoryStream? stream) ? stream : new MemoryStream();

    public void Push(MemoryStream stream) => stack.Push(stream);

    public void Dispose()
    {
        stack.Clear();
        GC.SuppressFinalize(this);
    }
}
