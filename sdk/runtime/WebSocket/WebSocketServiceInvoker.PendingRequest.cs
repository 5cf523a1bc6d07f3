using System.Diagnostics;
using Newtonsoft.Json.Linq;
using Tavu.Scheme;

namespace Tavu;

public partial class WebSocketServiceInvoker
{
    /// <summary>A call that waits for its answer, first perhaps for a connection.</summary>
    private abstract class PendingRequest(WebSocketServiceInvoker invoker, string method, CallOptions? callOptions)
    {
        private readonly long start = Stopwatch.GetTimestamp();

        /// <summary>Seconds, those in the send queue included.</summary>
        public float waitTime;

        public readonly float timeout =
            callOptions is { TimeoutMS: > 0 } ? callOptions.TimeoutMS / 1000f : invoker.mRequestTimeout;

        public bool IsExpired => waitTime >= timeout;

        protected WebSocketServiceInvoker Invoker { get; } = invoker;

        protected string Method { get; } = method;

        protected CallOptions? CallOptions { get; } = callOptions;

        /// <summary>0 until the call is sent.</summary>
        protected long RequestID { get; set; }

        /// <summary>The sent arguments as the post-invoke hook shows them.</summary>
        protected abstract string RequestText { get; }

        /// <summary>Takes a request id, enters the pending table and sends the frame.</summary>
        public abstract void Send();

        /// <summary>The connection is missing, and none will come.</summary>
        public void Refuse() => Answer(NotOpenResponse);

        /// <summary>The call cannot be sent.</summary>
        public void Fail(Exception exception) => Answer(FailureText(500, $"[SDK] {exception.Message}"));

        /// <summary>Answers with JSON text: a reply, or one of the fixed failures.</summary>
        public void onReceived(string text)
        {
            try
            {
                Report(text);
            }
            finally
            {
                Answer(text);
            }
        }

        /// <summary>Answers with a protobuf reply; <paramref name="frame"/> is that reply as it came.</summary>
        public virtual void onWire(WireResponse wire, byte[] frame) => onReceived(
            FailureText(500, "[SDK] unexpected protobuf response", (long)wire.RequestID));

        protected abstract void Answer(string text);

        protected void Report(string response) =>
            Invoker.OnPostInvoke?.Invoke(Method, RequestText, response, Stopwatch.GetElapsedTime(start));

        protected void SendJson<T>(T data)
        {
            RequestID = Invoker.NextRequestID();
            var packet = new WsPacket<T>
            {
                Header = CallOptions?.BuildHeader(),
                Path = Method,
                RequestID = RequestID,
                Data = data,
            };
            string text = JsonUtils.SerializeObject(packet);
            Invoker.AddPending(RequestID, this);
            Invoker.SendMessage(text);
        }
    }

    private sealed class RawRequest(
        WebSocketServiceInvoker invoker,
        string method,
        string body,
        RawResponseCallback callback,
        CallOptions? callOptions) : PendingRequest(invoker, method, callOptions)
    {
        protected override string RequestText => body;

        public override void Send() => SendJson(new JRaw(body));

        protected override void Answer(string text) => callback(text);
    }

    private abstract class TypedRequest<T>(
        WebSocketServiceInvoker invoker, string method, Action<Response<T>> complete, CallOptions? callOptions)
        : PendingRequest(invoker, method, callOptions)
    {
        protected Response<T> Failed(Exception exception) =>
            new() { Code = 500, Error = $"[SDK] {exception.Message}", RequestID = RequestID };

        protected void Complete(Response<T> response) => complete(response);

        protected override void Answer(string text)
        {
            Response<T> response;
            try
            {
                response = JsonUtils.DeserializeObject<Response<T>>(text)!;
            }
            catch (Exception exception)
            {
                response = Failed(exception);
            }

            complete(response);
        }
    }

    private sealed class JsonRequest<T>(
        WebSocketServiceInvoker invoker,
        string method,
        object args,
        Action<Response<T>> complete,
        CallOptions? callOptions) : TypedRequest<T>(invoker, method, complete, callOptions)
    {
        protected override string RequestText => JsonUtils.SerializeObject(args);

        public override void Send() => SendJson(args);
    }

    private sealed class ProtobufRequest<T>(
        WebSocketServiceInvoker invoker,
        string method,
        byte[] payload,
        Action<Response<T>> complete,
        CallOptions? callOptions) : TypedRequest<T>(invoker, method, complete, callOptions)
    {
        protected override string RequestText => Convert.ToBase64String(payload);

        public override void Send()
        {
            RequestID = Invoker.NextRequestID();
            var packet = new WirePacket
            {
                Header = BuildWireHeader(CallOptions),
                Path = Method,
                RequestID = (ulong)RequestID,
                Data = payload,
            };
            byte[] frame = WirePacketSerializer.SerializeToBytes(packet);
            Invoker.AddPending(RequestID, this);
            Invoker.SendBinary(frame);
        }

        public override void onWire(WireResponse wire, byte[] frame)
        {
            try
            {
                if (Invoker.OnPostInvoke is not null)
                {
                    Report(Convert.ToBase64String(frame));
                }
            }
            finally
            {
                Complete(Read(wire));
            }
        }

        private Response<T> Read(WireResponse wire)
        {
            try
            {
                return FromWireResponse<T>(wire);
            }
            catch (Exception exception)
            {
                return Failed(exception);
            }
        }
    }
}
