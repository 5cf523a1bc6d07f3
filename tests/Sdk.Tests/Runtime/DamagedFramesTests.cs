/*
 * Floods a connected invoker with damaged frames and checks after each batch that it still works
 * and that its log shows no token. Samples builds valid pushes and replies as JSON text and as
 * binary protobuf, and Damage spoils a copy of a randomly picked one. After 500 of them an intact
 * "OnFence" push follows; frames keep their order, so its arrival proves that the batch before it
 * was processed. If a damaged frame closes the connection, the batch ends early and the next one
 * attaches again.
 */
using System.Text;
using DevServer.Gateway;
using Engine.Net;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

/// <summary>
/// Whatever arrives, Update goes on and no token gets into the log. The million is run by
/// <c>artifacts/bin/Sdk.Tests/release/Sdk.Tests -explicit only -class Sdk.Tests.Runtime.DamagedFramesTests</c>.
/// </summary>
public sealed class DamagedFramesTests : BackendTest
{
    private const int BatchSize = 500;
    private const string Marker = "s3cr3tXY";

    /// <summary>
    /// Marker 20 times over, 160 characters. Because it repeats, a piece cut from anywhere in the
    /// token can still be recognised.
    /// </summary>
    private static readonly string secret = string.Concat(Enumerable.Repeat(Marker, 20));

    [Theory]
    [InlineData(20_000)]
    [InlineData(1_000_000, Explicit = true)]
    public void NeverStopTheInvokerNorShowATokenInItsLog(int count)
    {
        // The fixed seed repeats the same choice of samples and damage on each run, so a failure
        // can be reproduced.
        var random = new Random(1);
        WebSocketMessage[] samples = Samples().ToArray();
        var invoker = new TolerantInvoker();
        // Three kinds of handler are registered: typed, by name without a type, and raw bytes.
        // OnMailEvent is among the samples but gets no handler, which covers a push that nobody
        // listens for.
        invoker.On<OnChatEvent>(_ => { });
        invoker.On(nameof(OnClubEvent), _ => { });
        invoker.On<byte[]>(nameof(OnTeamEvent), _ => { });
        string? leak = null;
        // Four markers in a row, 32 characters, count as a leak; shorter remains of a damaged
        // token pass. The line is kept, not asserted on the spot, so that the failure shows it
        // after the batch.
        invoker.Logger = line => leak = line.Contains(Marker + Marker + Marker + Marker) ? line : leak;

        int fence = 0;
        // Registered for object because the fence carries no payload, which a narrower type would
        // refuse.
        invoker.On<object>("OnFence", _ => fence++);
        for (int sent = 0; sent < count; sent += BatchSize)
        {
            if (invoker.State != ConnState.Opened)
            {
                // A damaged notice may close the connection or change its address.
                invoker.Attach(Server.GatewayAddress, Token);
                Until(invoker, () => invoker.State == ConnState.Opened);
            }

            // One call in each protocol per batch, so that damaged replies can meet requests that
            // are still waiting.
            invoker.CallAsync<GetBotReply>(GetBot, new GetBotArgs(), _ => { }, null);
            invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), CallOptions.build(CallOptions.WithProtocol(Protocol.Protobuf)));
            // Last picks the newest connection, as a replaced one may still be listed after an
            // Attach.
            GatewayConnection connection = Server.Gateway.Connections.Last();
            for (int i = 0; i < BatchSize; i++)
            {
                connection.Send(Damage(samples[random.Next(samples.Length)], random));
            }

            connection.Send(new WebSocketMessage(Encode(new Message { DataType = "OnFence" }), IsText: false));
            // Worked out before Until starts the updates that deliver the fence, so the counter
            // cannot have moved yet.
            int reached = fence + 1;
            // The second condition is needed because the fence is lost along with a closed
            // connection. Waiting for it alone would never end.
            Until(invoker, () => fence == reached || invoker.State != ConnState.Opened);
            Assert.Null(leak);
        }
    }

    /// <summary>A push without a payload is refused by its handler's type, and Update says so.</summary>
    private sealed class TolerantInvoker : ClientServiceInvoker
    {
        public override void Update(float deltaTime)
        {
            try
            {
                // The exception cuts this update short, and the next call goes on with the
                // remaining frames. The filter lets other exceptions through, and those fail the
                // test.
                base.Update(deltaTime);
            }
            catch (InvalidOperationException exception)
                when (exception.Message.StartsWith("invalid event paramType: ", StringComparison.Ordinal))
            {
            }
        }
    }

    /// <summary>
    /// Gives 52 frames: seven pushes in two encodings make 14, and replies with the ids 1 to 19 in
    /// two encodings make 38.
    /// </summary>
    private static IEnumerable<WebSocketMessage> Samples()
    {
        object[] messages = new object[]
        {
            new HandshakeAck { ClientTS = 1, ServerTS = 2, Token = secret, TokenVersion = 3 },
            new KeepaliveAck { Token = secret, TokenVersion = 3 },
            new RenewalToken { Token = secret },
            new OnChatEvent { Alias = "you", ChatMsg = new ChatMessage { Text = "hello" }, MuteTypes = [default] },
            new OnClubEvent(),
            new OnTeamEvent(),
            new OnMailEvent(),
        };
        foreach (object message in messages)
        {
            // The payload is encoded twice: as JSON bytes inside the Message, which is then itself
            // part of a JSON response.
            var json = new Message
            {
                DataType = message.GetType().Name,
                DataBytes = Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(message)),
            };
            yield return new WebSocketMessage(
                Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(new Response<Message> { RawData = json })), true);
            yield return new WebSocketMessage(
                Encode(new Message { DataType = message.GetType().Name, DataBytes = MessageCodec.Encode(message) }), false);
        }

        for (int id = 1; id < 20; id++)
        {
            var reply = new GetBotReply { Bot = new BotInfo { Name = "bot", AllowedTypes = [default] } };
            yield return new WebSocketMessage(Encoding.UTF8.GetBytes(JsonUtils.SerializeObject(
                new Response<GetBotReply> { RawData = reply, RequestID = id })), true);
            yield return new WebSocketMessage(WireResponseSerializer.SerializeToBytes(
                new WireResponse { Data = MessageCodec.Encode(reply), RequestID = (ulong)id }), false);
        }
    }

    /// <summary>
    /// Leaves RequestID unset, as the JSON pushes do; that is what sets a push apart from a
    /// numbered reply.
    /// </summary>
    private static byte[] Encode(Message message) =>
        WireResponseSerializer.SerializeToBytes(new WireResponse { Data = MessageCodec.Encode(message) });

    /// <summary>
    /// Needs a frame that is not empty, since there must be a byte to remove. Cutting at any
    /// position keeps text valid only because the sample strings are plain ASCII. Now and then a
    /// frame stays intact, when an empty piece is inserted and no byte is overwritten.
    /// </summary>
    private static WebSocketMessage Damage(WebSocketMessage frame, Random random)
    {
        // A text frame must stay valid UTF-8, or the connection itself ends.
        int highest = frame.IsText ? 128 : 256;
        List<byte> data = frame.Data.ToList();
        switch (random.Next(4))
        {
            case 0:
                data.RemoveAt(random.Next(data.Count));
                break;
            case 1:
                data = data[..random.Next(data.Count)];
                break;
            case 2:
                // Repeats a piece from the start of the frame somewhere inside it, so length
                // fields and brackets no longer fit what follows.
                data.InsertRange(random.Next(data.Count), data[..random.Next(data.Count)]);
                break;
            default:
                data = [.. Enumerable.Range(0, random.Next(40)).Select(_ => (byte)random.Next(highest))];
                break;
        }

        // Overwrites up to three bytes. The count is checked because the steps above can leave an
        // empty frame, which has no index to write to.
        for (int flips = random.Next(4); flips > 0 && data.Count > 0; flips--)
        {
            data[random.Next(data.Count)] = (byte)random.Next(highest);
        }

        return frame with { Data = [.. data] };
    }
}
