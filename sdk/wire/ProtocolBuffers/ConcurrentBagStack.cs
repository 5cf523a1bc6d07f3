using System.Collections.Concurrent;

namespace Tavu.ProtocolBuffers;

public class ConcurrentBagStack : MemoryStreamStack
{
    private readonly ConcurrentBag<MemoryStream> bag = [];

    public MemoryStream Pop() => bag.TryTake(out MemoryStream? stream) ? stream : new MemoryStream();

    public void Push(MemoryStream stream) => bag.Add(stream);

    public void Dispose() =>
        throw new InvalidOperationException("ConcurrentBagStack.Dispose() should not be called.");
}
