namespace Tavu.ProtocolBuffers;

public interface IPooledObjectPolicy
{
    T Pop<T>()
        where T : class, IPooledDisposable, new();

    void Put<T>(T inst)
        where T : class, IPooledDisposable;
}
