namespace Tavu.ProtocolBuffers;

/// <summary>
/// A pool of scratch streams for the serializers. A stream comes as it was left: truncate it before use.
/// </summary>
public interface MemoryStreamStack : IDisposable
{
    MemoryStream Pop();

    void Push(MemoryStream stream);
}
