namespace Tavu;

/// <summary>
/// The WebSocket invoker of the game client: answers of callback calls, pushes and state changes run in
/// <see cref="Update"/>, in the order in which they came.
/// </summary>
public class ClientServiceInvoker : WebSocketServiceInvoker
{
    private const int InitialCapacity = 64;

    /// <summary>Filled by any thread, under its lock.</summary>
    private readonly Queue<Action> mQueue = new(InitialCapacity);

    /// <summary>What the current <see cref="Update"/> runs; when an action throws, the next one goes on behind it.</summary>
    private readonly Queue<Action> mTaskQueue = new(InitialCapacity);

    public override void Update(float deltaTime)
    {
        base.Update(deltaTime);
        lock (mQueue)
        {
            while (mQueue.TryDequeue(out Action? action))
            {
                mTaskQueue.Enqueue(action);
            }
        }

        while (mTaskQueue.TryDequeue(out Action? action))
        {
            action();
        }
    }

    public override void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
        base.CallAsync<T>(method, args, response => Invoke(() => callback(response)), callOptions);

    public override void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
        base.RawCallAsync(method, body, data => Invoke(() => callback(data)), callOptions);

    public override void Fire<T>(string type, T arg) => Invoke(() => base.Fire(type, arg));

    public override void FireObject(string type, object? arg, string rawJson, byte[]? rawData = null) =>
        Invoke(() => base.FireObject(type, arg, rawJson, rawData));

    /// <summary>Removes every push handler and forgets what waits for the next <see cref="Update"/>.</summary>
    public override void Clear()
    {
        base.Clear();
        lock (mQueue)
        {
            mQueue.Clear();
        }
    }

    public override void Invoke(Action action)
    {
        lock (mQueue)
        {
            mQueue.Enqueue(action);
        }
    }
}
