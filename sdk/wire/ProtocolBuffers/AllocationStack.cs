namespace Tavu.ProtocolBuffers;

/// <summary>Keeps nothing: every stream is new.</summary>
public class AllocationStack : MemoryStreamStack
{
    public MemoryStream Pop() => new();

    public void Push(MemoryStream stream)
    {
    }

    public void Dispose() => GC.SuppressFinalize(this);
}
