namespace Tavu;

/// <summary>The HTTP invoker of a server or a tool: its creator says where callbacks and event handlers run.</summary>
public class ServerServiceInvoker(Action<Action> executor) : HttpServiceInvoker
{
    public Action<Action> Executor { get; } = executor;

    public override void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
        base.CallAsync<T>(method, args, response => Executor(() => callback(response)), callOptions);

    public override void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
        base.RawCallAsync(method, body, data => Executor(() => callback(data)), callOptions);

    public override void Fire<T>(string type, T arg) => Executor(() => base.Fire(type, arg));

    public override void FireObject(string type, object? arg, string rawJson, byte[]? rawData = null) =>
        Executor(() => base.FireObject(type, arg, rawJson, rawData));

    public override void Invoke(Action action) => Executor(action);
}
