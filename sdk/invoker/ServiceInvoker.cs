using Tavu.Scheme;

namespace Tavu;

/// <summary>
/// What all invokers share: the backend's address and token, the default encoding, and the handlers of pushes. It
/// takes no lock: registering and delivering belong on one thread.
/// </summary>
public abstract class ServiceInvoker : IServiceInvoker
{
    /// <summary>The most that one WebSocket message or one HTTP answer, unpacked, may hold.</summary>
    public const int MaxReceivedBytes = 32 << 20;

    /// <summary>At most one handler for each event name.</summary>
    protected readonly Dictionary<string, PushHandler> handlers = [];

    /// <summary>A server may still speak of the token that was just replaced or given up.</summary>
    private string? formerToken;

    /// <summary>Called after each answered call with its route, request text, response text and the time it took.</summary>
    public Action<string, string, string, TimeSpan>? OnPostInvoke { get; set; }

    public string? URL { get; protected set; }

    public string? Token { get; protected set; }

    /// <summary>The encoding of calls whose options name none.</summary>
    public Protocol Protocol { get; set; } = Protocol.Json;

    /// <summary>Receives the SDK's log lines, with tokens masked.</summary>
    public Action<string>? Logger { get; set; }

    public abstract void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions);

    public abstract void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions);

    public abstract Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions);

    public virtual void Attach(string url, string token)
    {
        formerToken = string.IsNullOrEmpty(Token) || Token == token ? formerToken : Token;
        URL = url;
        Token = token;
    }

    /// <param name="deltaTime">Seconds since the last call.</param>
    public virtual void Update(float deltaTime)
    {
    }

    public virtual void Fire<T>(string type, T arg) => doFire(type, arg);

    /// <summary>
    /// Delivers a push as the first of these that its handler takes: the decoded payload, its bytes, its JSON text.
    /// </summary>
    public virtual void FireObject(string type, object? arg, string rawJson, byte[]? rawData = null)
    {
        if (!handlers.TryGetValue(type, out PushHandler? handler))
        {
            Log($"ignore unwatched event: {type}, rawJson: {rawJson}");
            return;
        }

        if (handler.ParameterType.IsInstanceOfType(arg))
        {
            handler.Invoke(arg);
        }
        else if (handler.ParameterType.IsInstanceOfType(rawData))
        {
            handler.Invoke(rawData);
        }
        else if (handler.ParameterType.IsAssignableFrom(typeof(string)))
        {
            handler.Invoke(rawJson);
        }
        else
        {
            throw new InvalidOperationException($"invalid event paramType: {handler.ParameterType.FullName}");
        }
    }

    /// <summary>Removes every push handler.</summary>
    public virtual void Clear() => handlers.Clear();

    /// <summary>Runs the action where this invoker makes its deliveries.</summary>
    public virtual void Invoke(Action action) => action();

    /// <summary>The address of one HTTP call.</summary>
    /// <param name="method">The route, already encoded.</param>
    public string ApiURL(string method)
    {
        string url = URL ?? throw new InvalidOperationException("no backend address: attach the invoker first");
        return url.EndsWith('/') ? url + method : $"{url}/{method}";
    }

    /// <summary>Registers the handler of the pushes that carry a <typeparamref name="T"/>.</summary>
    public void On<T>(Action<T> handler) => On(typeof(T).Name, handler);

    /// <summary>Registers a handler that receives the push's JSON text.</summary>
    public void On(string eventName, Action<string> handler) => On<string>(eventName, handler);

    public void On<T>(string eventName, Action<T> handler)
    {
        if (!handlers.TryAdd(eventName, new PushHandler<T>(handler)))
        {
            throw new InvalidOperationException($"duplicate event: {eventName}");
        }

        Log($"add watch event: {eventName}");
    }

    public void Off<T>() => Off(typeof(T).Name);

    /// <summary>Whether there was a handler to remove.</summary>
    public bool Off(string eventName)
    {
        if (!handlers.Remove(eventName))
        {
            return false;
        }

        Log($"remove watch event: {eventName}");
        return true;
    }

    public bool IsRegistered(string eventName) => handlers.ContainsKey(eventName);

    /// <summary>The one way to the logger.</summary>
    private protected void Log(string line) => Logger?.Invoke(SecretText.Mask(line, Token, formerToken));

    /// <summary>The call's result out of a protobuf reply frame. A success without data gives an empty reply.</summary>
    protected static Response<T> FromWireResponse<T>(WireResponse wire)
    {
        var response = new Response<T> { Code = wire.Code, Error = wire.Error, RequestID = (long)wire.RequestID };
        if (wire.Code == 0)
        {
            response.RawData = (T?)MessageCodec.Decode(typeof(T), wire.Data ?? []);
        }

        return response;
    }

    protected Protocol ResolveProtocol(CallOptions? callOptions) => callOptions?.Protocol ?? Protocol;

    protected void doFire<T>(string type, T arg)
    {
        if (!handlers.TryGetValue(type, out PushHandler? handler))
        {
            Log($"ignore unwatch event: {type}");
            return;
        }

        ((PushHandler<T>)handler).Function?.Invoke(arg);
    }
}
