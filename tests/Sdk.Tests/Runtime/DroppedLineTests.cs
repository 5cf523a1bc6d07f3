/*
 * Plays the gateway by hand over a TCP socket to test what the client makes of frames that arrived
 * just before the line broke. Accept answers the HTTP upgrade and wraps the socket as a
 * server-side WebSocket, and Push and Send write frames to it. The gateway never reads what the
 * client sends after the upgrade, so its answers are written blind and rely on known request ids.
 */
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using Tavu;
using Tavu.Scheme;
using static Tavu.WebSocketServiceInvoker;

namespace Sdk.Tests.Runtime;

/// <summary>A gateway on a bare socket, which can say its last words and be gone between two updates.</summary>
public sealed class DroppedLineTests : BackendTest
{
    /// <summary>The socket answers it by itself: one more send that fails.</summary>
    private static readonly byte[] ping = [0x89, 0];

    [Theory]
    [InlineData(Protocol.Json)]
    [InlineData(Protocol.Protobuf)]
    public async Task WhatArrivedBeforeALogoutIsDeliveredAndTheClientStaysClosed(Protocol protocol)
    {
        // Port 0 lets the system choose a free port; LocalEndpoint then gives the address and port
        // for the URL.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var invoker = new ClientServiceInvoker();
        invoker.Attach($"ws://{listener.LocalEndpoint}/", Token);
        using Socket line = await listener.AcceptSocketAsync(TestContext.Current.CancellationToken);
        using WebSocket gateway = Accept(line);
        await Push(gateway, new HandshakeAck(), Protocol.Json);
        Until(invoker, () => invoker.State == ConnState.Opened);

        // The first call of this invoker, hence the requestID 1 in the answer below. No update
        // runs from here until the line is gone, so the first one finds renewals, answer, logout
        // and broken line together.
        Task<Response<GetBotReply>> answered = invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);
        await Push(gateway, new KeepaliveAck { Token = "renewed" }, protocol);
        await Push(gateway, new RenewalToken { Token = "renewed again" }, protocol);
        // Written past the WebSocket object, straight to the socket. This cannot split another
        // frame, because each earlier send has been awaited.
        line.Send(ping);
        await Send(gateway, """{"code":0,"requestID":1}"""u8.ToArray());
        await Push(gateway, new CloseMessage { Code = (int)CloseReason.SessionLogout }, protocol);
        line.Close(timeout: 0);

        // These calls try to send on a dead line. Their failure must not hide the logout that has
        // already arrived, and their results do not matter.
        _ = invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);
        _ = invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);

        Until(invoker, () => answered.IsCompleted);
        Assert.Equal(0, (await answered).Code);
        Until(invoker, () => invoker.State == ConnState.Closed);
        // Time enough for a reconnect, if the broken line had counted instead of the logout. The
        // two renewed tokens must be gone too.
        invoker.Update(60);
        Assert.Equal((ConnState.Closed, CloseReason.SessionLogout, ""), (invoker.State, invoker.Reason, invoker.Token));
    }

    private static WebSocket Accept(Socket line)
    {
        line.NoDelay = true;
        var stream = new NetworkStream(line);
        // leaveOpen keeps the stream usable for the WebSocket. The reader may buffer ahead without
        // losing anything, because the client sends no frames before it has the 101 answer.
        using var reader = new StreamReader(stream, leaveOpen: true);
        string key = "";
        while (reader.ReadLine() is { Length: > 0 } header)
        {
            key = header.Split(": ") is ["Sec-WebSocket-Key", string value] ? value : key;
        }

        // The WebSocket standard fixes this text and the SHA-1 step; the client refuses the
        // upgrade if the proof does not match its key.
        string proof = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11")));
        stream.Write(Encoding.ASCII.GetBytes(
            $"HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Accept: {proof}\r\n\r\n"));
        return WebSocket.CreateFromStream(stream, new WebSocketCreationOptions { IsServer = true });
    }

    private static Task Push(WebSocket gateway, object notice, Protocol protocol)
    {
        // Used for the notice and again for the envelope around it, so both layers are in the same
        // protocol.
        byte[] Encode(object message) =>
            protocol == Protocol.Json ? Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(message)) : MessageCodec.Encode(message)!;

        var envelope = new Message { DataType = notice.GetType().Name, DataBytes = Encode(notice) };
        return Send(gateway, Encode(
            protocol == Protocol.Json ? new Response<Message> { RawData = envelope } : new WireResponse { Data = Encode(envelope) }));
    }

    /// <summary>
    /// JSON goes out in binary frames too, so the client has to tell the two protocols apart by
    /// content, not by frame type.
    /// </summary>
    private static Task Send(WebSocket gateway, byte[] frame) => gateway.SendAsync(frame, WebSocketMessageType.Binary, true, default);
}
