using Tavu.Scheme;

namespace Tavu;

public partial class WebSocketServiceInvoker
{
    private static readonly string TimeoutResponse = FailureText(408, "[SDK] request timeout");
    private static readonly string CanceledResponse = FailureText(502, "[SDK] request canceled");
    private static readonly string NotOpenResponse = FailureText(500, "[SDK] websocket not connected");

    private long mRequestID;

    public override void CallAsync<T>(
        string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
        Call<T>(method, args, callback.Invoke, callOptions);

    public override void RawCallAsync(
        string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
        Dispatch(new RawRequest(this, method, body, callback, callOptions));

    /// <summary>Completes where the answer arises, inside <see cref="Update"/> or a close.</summary>
    public override Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions)
    {
        var result = new TaskCompletionSource<Response<T>>();
        try
        {
            Call<T>(method, args, response => result.TrySetResult(response), callOptions);
        }
        catch (Exception exception)
        {
            result.TrySetException(exception);
        }

        return result.Task;
    }

    private static string FailureText(int code, string error, long requestID = 0) =>
        JsonUtils.SerializeObject(new Response<object> { Code = code, Error = error, RequestID = requestID });

    private static WireHeader[]? BuildWireHeader(CallOptions? callOptions) =>
        callOptions?.BuildHeader() is { Count: > 0 } header
            ? [.. header.Select(entry => new WireHeader { Name = entry.Key, Values = [.. entry.Value] })]
            : null;

    private void Call<T>(string method, object args, Action<Response<T>> complete, CallOptions? callOptions)
    {
        if (ResolveProtocol(callOptions) == Protocol.Protobuf)
        {
            CallProtobuf(method, args, callOptions, complete);
        }
        else
        {
            Dispatch(new JsonRequest<T>(this, method, args, complete, callOptions));
        }
    }

    private void CallProtobuf<T>(
        string method, object args, CallOptions? callOptions, Action<Response<T>> complete)
    {
        byte[] payload;
        try
        {
            payload = MessageCodec.Encode(args) ?? [];
        }
        catch (Exception exception)
        {
            complete(new Response<T> { Code = 500, Error = $"[SDK] {exception.Message}" });
            return;
        }

        Dispatch(new ProtobufRequest<T>(this, method, payload, complete, callOptions));
    }

    private void Dispatch(PendingRequest request)
    {
        if (IsOpened)
        {
            request.Send();
        }
        else if (IsReconnectRequire(fromUpdate: false))
        {
            EnqueuePendingSendTask(request);
        }
        else
        {
            request.Refuse();
        }
    }

    private long NextRequestID() => Interlocked.Increment(ref mRequestID);

    private bool SendPacket<T>(WsPacket<T> packet) => SendMessage(JsonUtils.SerializeObject(packet));

    private bool SendMessage(string text)
    {
        if (mSocket is not { IsOpen: true } socket)
        {
            return false;
        }

        socket.Send(text);
        return true;
    }

    private bool SendBinary(byte[] data)
    {
        if (mSocket is not { IsOpen: true } socket)
        {
            return false;
        }

        socket.Send(data);
        return true;
    }
}
