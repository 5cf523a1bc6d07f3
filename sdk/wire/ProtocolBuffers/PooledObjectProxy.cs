namespace Tavu.ProtocolBuffers;

/// <summary>Hands out pooled objects once a policy is set, and new ones until then.</summary>
public static class PooledObjectProxy
{
    public static IPooledObjectPolicy? PooledPolicy;

    public static bool IsEnabled => PooledPolicy is not null;

    public static T Pop<T>()
        where T : class, IPooledDisposable, new()
    {
        T inst = PooledPolicy?.Pop<T>() ?? new T();
        inst.SetAllocInObjPool(true);
        return inst;
    }

    public static void Put<T>(T inst)
        where T : class, IPooledDisposable => PooledPolicy?.Put(inst);
}
