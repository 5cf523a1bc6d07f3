namespace Tavu;

/// <summary>The facade of the service SDK: one connection for the whole process.</summary>
public sealed class TavuManager : ClientServiceInvoker
{
    public static readonly TavuManager Instance = new();

    private TavuManager()
    {
    }

    /// <summary>Connects; call <see cref="ClientServiceInvoker.Update"/> once per frame from then on.</summary>
    public void Init(string url, string token) => Attach(url, token);

    /// <summary>Disconnects and removes every push handler.</summary>
    public void Destroy() => Shutdown();

    /// <summary>A new stub of the service <typeparamref name="T"/>.</summary>
    public T Service<T>()
        where T : IService => (T)Activator.CreateInstance(typeof(T), this)!;

    /// <param name="resID">The resource that the stub's routed methods address.</param>
    /// <inheritdoc cref="Service{T}()"/>
    public T Service<T>(string? resID)
        where T : IService => (T)Activator.CreateInstance(typeof(T), this, resID)!;

    /// <summary>Watches the pushes that carry a <typeparamref name="T"/>.</summary>
    public void Register<T>(Action<T> handler) => On(handler);

    public void Unregister<T>() => Off<T>();

    public void Unregister(string eventName) => Off(eventName);

    /// <summary>
    /// Watches the pushes of that name; the callback gets the decoded message, or the bytes of one that is not known.
    /// </summary>
    public void xLuaOn(string eventName, AnyResponseCallback callback) =>
        On<object>(eventName, value => callback(value));
}
