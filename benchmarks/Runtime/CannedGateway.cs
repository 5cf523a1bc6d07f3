using System.Net.WebSockets;
using System.Text;
using DevServer;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Tavu;
using Tavu.Scheme;

namespace Benchmarks.Runtime;

/// <summary>
/// Answers each call with the same reply under its own request id, and allocates nothing for it: what is measured is
/// the client.
/// </summary>
internal static class CannedGateway
{
    public const string Route = "chatting.ChatBotService.GetBot";

    private static readonly GetBotReply reply = new()
    {
        Bot = new BotInfo { BotId = 7, Name = "bot", Biography = "Answers what it is asked.", Enabled = true, CreateTime = 1 },
    };

    private static readonly byte[] jsonHead = Encoding.UTF8.GetBytes(
        JsonUtils.SerializeObject(new Response<GetBotReply> { RawData = reply })[..^"0}".Length]);

    private static readonly byte[] wireHead =
        [.. WireResponseSerializer.SerializeToBytes(new WireResponse { Data = MessageCodec.Encode(reply) }), 0x20];

    public static Task<LocalServer> Start() => LocalServer.StartAsync(more: routes => routes.Map("/canned", Serve));

    private static async Task Serve(HttpContext context)
    {
        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync();
        byte[] received = new byte[4096];
        byte[] sent = new byte[4096];
        while (true)
        {
            ValueWebSocketReceiveResult frame = await socket.ReceiveAsync(received.AsMemory(), default);
            if (frame.MessageType == WebSocketMessageType.Close)
            {
                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, default);
                return;
            }

            int length = Answer(received.AsSpan(0, frame.Count), frame.MessageType, sent);
            await socket.SendAsync(sent.AsMemory(0, length), frame.MessageType, true, default);
        }
    }

    private static int Answer(ReadOnlySpan<byte> request, WebSocketMessageType type, Span<byte> reply)
    {
        ReadOnlySpan<byte> head = jsonHead;
        ReadOnlySpan<byte> id;
        if (type == WebSocketMessageType.Binary)
        {
            // The id stands between the route and the arguments, which take four bytes.
            id = request[(3 + request[1])..^4];
            head = wireHead;
        }
        else
        {
            ReadOnlySpan<byte> member = "\"requestID\":"u8;
            id = request[(request.IndexOf(member) + member.Length)..];
            id = id[..id.IndexOf((byte)',')];
            if (id.SequenceEqual("0"u8))
            {
                return Encoding.UTF8.GetBytes(Acknowledge(), reply);
            }
        }

        head.CopyTo(reply);
        id.CopyTo(reply[head.Length..]);
        int length = head.Length + id.Length;
        if (type == WebSocketMessageType.Text)
        {
            reply[length++] = (byte)'}';
        }

        return length;
    }

    private static string Acknowledge() => JsonUtils.SerializeObject(new Response<Message>
    {
        RawData = new Message
        {
            DataType = nameof(HandshakeAck),
            DataBytes = Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(new HandshakeAck { ServerTS = 1 })),
        },
    });
}
