namespace Tavu.ProtocolBuffers;

public interface IPooledDisposable : IDisposable
{
    bool IsAllocInObjPool();

    void SetAllocInObjPool(bool pooled);
}
