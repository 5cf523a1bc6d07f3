namespace Tavu.ProtocolBuffers;

public class ThreadSafeStack : MemoryStreamStack
{
    private readonly Stack<MemoryStream> stack = new();

    public MemoryStream Pop()
    {
        lock (stack)
        {
            return stack.TryPop(out MemoryStream? stream) ? stream : new MemoryStream();
        }
    }

    public void Push(MemoryStream stream)
    {
        lock (stack)
        {
            stack.Push(stream);
        }
    }

    public void Dispose()
    {
        lock (stack)
        {
            stack.Clear();
        }

        GC.SuppressFinalize(this);
    }
}
