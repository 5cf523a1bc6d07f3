/*
 * Runs one client's WebSocket from handshake to close. Run reads frames in a loop and hands each
 * to Handle, which shakes hands, answers a keepalive or starts a call. Whatever goes out passes
 * through Send into a queue that SendAll alone empties, so that handlers and pushes on other
 * threads never write to the socket at the same time. A null in that queue is the order to close.
 * Until a handshake has set the claims, calls are refused.
 */
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using DevServer.Calls;
using Engine.Net;
using Newtonsoft.Json.Linq;
using Tavu;
using Tavu.Scheme;
using static Tavu.WebSocketServiceInvoker;

namespace DevServer.Gateway;

/// <summary>One client at the gateway.</summary>
public sealed class GatewayConnection
{
    private const string TokenHeader = "velk-velk-client-token";

    /// <summary>A close frame has room for 123 bytes, and a character takes up to three.</summary>
    private const int SafeReasonLength = 123 / 3;

    private readonly WebSocketGateway gateway;
    private readonly WebSocket socket;
    private readonly HttpContext context;
    /// <summary>
    /// Being unbounded and never completed, it accepts each TryWrite, so senders neither wait nor
    /// check the result. What is queued behind a null stays unsent.
    /// </summary>
    private readonly Channel<WebSocketMessage?> outgoing = Channel.CreateUnbounded<WebSocketMessage?>(new() { SingleReader = true });
    /// <summary>
    /// Read by SendAll once it meets the null, so it must be set before that is queued. The initial
    /// value serves when the client closes first.
    /// </summary>
    private (WebSocketCloseStatus Code, string Reason) close = (WebSocketCloseStatus.NormalClosure, "");
    /// <summary>
    /// Null until the gateway has accepted a token.
    /// </summary>
    private TokenClaims? claims;

    internal GatewayConnection(WebSocketGateway gateway, WebSocket socket, HttpContext context)
    {
        this.gateway = gateway;
        this.socket = socket;
        this.context = context;
    }

    /// <summary>Sends a message that no call asked for.</summary>
    public void Push(object message, Protocol protocol = Protocol.Json)
    {
        byte[]? data = protocol == Protocol.Json
            ? Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(message))
            : MessageCodec.Encode(message);
        // The message is encoded by itself first and then wrapped, with its short type name
        // telling the client how to decode it. The envelope goes out as the data of a reply with
        // code 0 and request id 0.
        var envelope = new Message { DataType = message.GetType().Name, DataBytes = data };
        Send(new WebSocketMessage(new Reply(0, Data: envelope).Encode(protocol), protocol == Protocol.Json));
    }

    /// <summary>Sends a frame as it stands, valid or not.</summary>
    public void Send(WebSocketMessage frame)
    {
        // The hook sees pushes, replies and notices alike, and its null drops only this frame; it
        // can't queue the null that closes.
        if (gateway.OnSending(frame) is { } sent)
        {
            outgoing.Writer.TryWrite(sent);
        }
    }

    /// <summary>Closes after all that was sent before, with a notice first.</summary>
    public void Close(CloseReason reason, string text = "")
    {
        // The notice has to be queued before the null, or it would never be sent.
        Push(new CloseMessage { Code = (int)reason, Reason = text });
        CloseSilently((int)reason, text);
    }

    /// <summary>Closes without a notice.</summary>
    public void CloseSilently(int code, string text = "")
    {
        close = (
            code == 0 ? WebSocketCloseStatus.NormalClosure : (WebSocketCloseStatus)code,
            text[..Math.Min(text.Length, SafeReasonLength)]);
        outgoing.Writer.TryWrite(null);
    }

    /// <summary>Drops the connection as a lost network does.</summary>
    public void Cut()
    {
        try
        {
            context.Abort();
        }
        catch (ObjectDisposedException)
        {
            // It has ended by itself.
        }
    }

    internal async Task Run()
    {
        // Starts before the reading, so that replies go out while the loop waits for the next
        // frame.
        Task sending = SendAll();
        try
        {
            while (await Receive() is { } frame)
            {
                gateway.OnReceived?.Invoke(frame);
                Handle(frame);
            }
        }
        catch (Exception exception) when (exception is WebSocketException or OperationCanceledException or IOException)
        {
            // The client is gone.
        }

        // Ends SendAll if it still waits. It must have finished before Run returns, because the
        // gateway then disposes the socket.
        outgoing.Writer.TryWrite(null);
        await sending;
    }

    private async Task<WebSocketMessage?> Receive()
    {
        using var data = new MemoryStream();
        byte[] buffer = new byte[4096];
        while (true)
        {
            // A message may come in several parts: 10,000 bytes take at least three reads of this
            // buffer. Only the last part has EndOfMessage set.
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(), context.RequestAborted);
            if (part.MessageType == WebSocketMessageType.Close)
            {
                return null;
            }

            data.Write(buffer, 0, part.Count);
            if (part.EndOfMessage)
            {
                return new WebSocketMessage(data.ToArray(), part.MessageType == WebSocketMessageType.Text);
            }
        }
    }

    private async Task SendAll()
    {
        try
        {
            while (await outgoing.Reader.ReadAsync(context.RequestAborted) is { } frame)
            {
                WebSocketMessageType type = frame.IsText ? WebSocketMessageType.Text : WebSocketMessageType.Binary;
                await socket.SendAsync(frame.Data, type, true, context.RequestAborted);
            }

            // Sends the close frame without waiting for the client's own, which the loop in Run
            // goes on reading for.
            await socket.CloseOutputAsync(close.Code, close.Reason, context.RequestAborted);
        }
        catch (Exception exception) when (exception is WebSocketException or OperationCanceledException or IOException)
        {
            // The client is gone; the receiving side ends the connection.
        }
    }

    private void Handle(WebSocketMessage frame)
    {
        try
        {
            if (frame.IsText)
            {
                HandleJson(frame.Text);
            }
            else
            {
                HandleProtobuf(frame);
            }
        }
        catch (Exception exception)
        {
            // Reached by frames that can't be parsed. What a call's handler throws doesn't get
            // here, as ServiceRoutes.Answer makes a reply of it.
            Close(CloseReason.InvalidArguments, exception.Message);
        }
    }

    private void HandleProtobuf(WebSocketMessage frame)
    {
        WirePacket packet = WirePacketSerializer.Deserialize(frame.Data);
        // Several values of a header become one, such as "a, b". A name that occurs twice makes
        // ToDictionary throw, which closes the connection.
        Dictionary<string, string> headers = (packet.Header ?? [])
            .ToDictionary(header => header.Name ?? "", header => string.Join(", ", header.Values ?? []));
        // Not awaited, so a slow handler doesn't hold up the frames behind it. Replies may
        // therefore overtake each other, and the client tells them apart by request id.
        _ = Answer(packet.Path!, Protocol.Protobuf, packet.Data ?? [], headers, (long)packet.RequestID);
    }

    private void HandleJson(string text)
    {
        WsPacket<JRaw> packet = JsonUtils.DeserializeObject<WsPacket<JRaw>>(text) ?? throw new InvalidDataException("empty packet");
        // The data stays raw JSON text, since its type depends on the path; absent data becomes
        // the literal null.
        string data = packet.Data?.ToString() ?? "null";
        // The two control paths count only without a positive request id; everything else is a
        // call, whatever its id.
        if (packet.RequestID < 1 && packet.Path == "/")
        {
            // With no headers at all the token is null, which the check refuses like a bad one.
            ShakeHands(packet.Header?[TokenHeader][0], JsonUtils.DeserializeObject<Handshake>(data)!);
        }
        else if (packet.RequestID < 1 && packet.Path == "/keepalive")
        {
            if (gateway.OnKeepalive(JsonUtils.DeserializeObject<Keepalive>(data)!) is { } answer)
            {
                Push(answer);
            }
        }
        else
        {
            var headers = packet.Header?.ToDictionary(header => header.Key, header => string.Join(", ", header.Value));
            _ = Answer(packet.Path!, Protocol.Json, Encoding.UTF8.GetBytes(data), headers ?? [], packet.RequestID);
        }
    }

    private void ShakeHands(string? token, Handshake handshake)
    {
        // Accepting also enters the connection in the gateway's list, so from here on pushes to
        // all clients reach it.
        claims = gateway.Accept(this, token);
        if (claims is null)
        {
            Close(CloseReason.HandshakeToken, "invalid token");
        }
        else if (gateway.OnHandshake(handshake) is { } answer)
        {
            Push(answer);
        }
    }

    private async Task Answer(
        string path, Protocol protocol, byte[] data, Dictionary<string, string> headers, long requestID)
    {
        if (claims is null)
        {
            Close(CloseReason.HandshakeRequire, "handshake first");
            return;
        }

        // The connection goes along in the call, so that a handler can push to this client or cut
        // it off.
        byte[] reply = await gateway.Services.Answer(new Call(path, protocol, data, headers, claims, this), requestID);
        Send(new WebSocketMessage(reply, protocol == Protocol.Json));
    }
}
