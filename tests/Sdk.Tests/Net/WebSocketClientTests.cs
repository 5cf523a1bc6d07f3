/*
 * Runs WebSocketClient against a local server whose routes each treat the connection differently:
 * echoing, closing, flooding, redirecting, dropping it or writing broken bytes. Connect builds a
 * client whose handlers add one string per event to the seen list, and Until keeps calling
 * DispatchEvents until a condition on that list holds. Tests then compare the list with the
 * expected story, in order. Where the server's view matters, Echo reports through
 * closeSeenByServer how many messages came before the close, and with which code and reason.
 */
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using DevServer;
using Engine.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Sdk.Tests.Net;

public sealed class WebSocketClientTests : IAsyncLifetime
{
    /// <summary>
    /// Set by Echo when a close frame arrives, as "count code reason". It can be completed only
    /// once, so a test may end just one echoing connection.
    /// </summary>
    private readonly TaskCompletionSource<string> closeSeenByServer = new();
    private readonly List<string> seen = [];
    private LocalServer server = null!;

    public async ValueTask InitializeAsync() => server = await LocalServer.StartAsync(more: routes =>
    {
        routes.Map("/echo", context => Serve(context, Echo));
        routes.Map("/closing", context => Serve(context, async socket =>
        {
            // Waits for a message first, so the test decides when the close comes.
            await socket.ReceiveAsync(new byte[10], default);
            await socket.CloseAsync((WebSocketCloseStatus)4005, "session refresh", default);
        }));
        // The address is read when a request arrives, after StartAsync has returned. Read during
        // mapping, the field would still be null.
        routes.Map("/moved", () => Results.Redirect(server.Address + "/echo"));
        routes.Map("/endless", context => Serve(context, async socket =>
        {
            Task echo = Echo(socket);
            // No frame ends the message, so it grows by 10,000 bytes a turn: 30 frames reach the
            // client's limit of 300,000 exactly and the next exceeds it. Echo listens meanwhile,
            // and its end, on the client's close, stops the loop.
            while (!echo.IsCompleted)
            {
                await socket.SendAsync(new byte[10_000], WebSocketMessageType.Binary, endOfMessage: false, default);
            }
        }));
        // A close frame with an empty payload, so it carries neither code nor reason. The client
        // is expected to report 1000 and an empty reason.
        routes.Map("/nameless", context => ServeBytes(context, [0x88, 0x00]));
        // Sets all reserved bits and an undefined opcode, which no negotiated extension allows
        // here.
        routes.Map("/malformed", context => ServeBytes(context, [0xFF, 0x00]));
        routes.Map("/dropping", context => Serve(context, async socket =>
        {
            await socket.ReceiveAsync(new byte[10], default);
            context.Abort();
        }));
        routes.Map("/garbling", context => Serve(context, async socket =>
        {
            // 0xC3 opens a two-byte UTF-8 sequence that 0x28 cannot continue, so this text message
            // is not valid text.
            await socket.SendAsync(new byte[] { 0xC3, 0x28 }, WebSocketMessageType.Text, true, default);
            await Echo(socket);
        }));
    });

    public async ValueTask DisposeAsync() => await server.DisposeAsync();

    [Fact]
    public void CarriesMessagesOfAnySizeInOrder()
    {
        WebSocketClient client = Connect("/echo");
        Until(client, () => seen.Contains("opened"));
        // Each character takes three bytes in UTF-8, so the echo is 300,000 bytes: exactly
        // MaxMessageBytes, which must still be accepted.
        string large = new string('语', 100_000);
        client.Send("a");
        client.Send(large);
        client.Send([1, 2, 3]);
        client.Send(new byte[200_000]);
        client.Send("");

        Until(client, () => seen.Count == 6);
        Assert.Equal(["opened", "text a", "text " + large, "bytes 3", "bytes 200000", "text "], seen);
        Assert.True(client.IsOpen);
        client.Close(1000, "");
    }

    [Fact]
    public void NothingRunsOutsideDispatch()
    {
        WebSocketClient client = Connect("/closing");
        // These two waits pump nothing. IsOpen follows the socket by itself, while the events stay
        // queued until dispatched.
        Wait.Until(() => client.IsOpen);
        client.Send("close now");
        Wait.Until(() => !client.IsOpen);
        Assert.Empty(seen);
        Until(client, () => seen.Count == 2);
        Assert.Equal(["opened", "closed 4005 session refresh"], seen);
    }

    [Theory]
    [InlineData("/nameless", "opened", "closed 1000 ")]
    [InlineData("/malformed", "opened", "failed *")]
    [InlineData("/dropping", "opened", "closed 1006 *")]
    [InlineData("/garbling", "opened", "failed *")]
    [InlineData("/missing", "failed *")]
    [InlineData("/moved", "failed *")]
    public void TellsOnceHowTheConnectionEnded(string path, params string[] expected)
    {
        WebSocketClient client = Connect(path);
        // Runs after the handler that logs "opened". The message is what "/dropping" waits for
        // before it aborts.
        client.Opened += () => client.Send("go on");
        Until(client, () => seen.Count == expected.Length);
        // A trailing * asks only for a matching start: the entry is then replaced by the pattern
        // itself, so "failed *" equals any entry beginning with "failed ". Other entries must
        // match in full.
        Assert.Equal(expected, seen.Zip(expected, (got, want) =>
            want.EndsWith('*') && got.StartsWith(want[..^1], StringComparison.Ordinal) ? want : got));
        Assert.False(client.IsOpen);
    }

    [Fact]
    public async Task AMessageWithoutEndIsRefused()
    {
        WebSocketClient client = Connect("/endless");
        Until(client, () => seen.Count == 2);
        Assert.Equal(["opened", "closed 1009 Message is larger than 300000 bytes"], seen);
        Assert.StartsWith("0 1009", await closeSeenByServer.Task.WaitAsync(TimeSpan.FromSeconds(20)));
    }

    [Theory]
    [InlineData("not an address")]
    [InlineData("ws://127.0.0.1:1/")]
    public void ReportsAnAddressThatCannotBeReached(string url)
    {
        var client = new WebSocketClient(url);
        // Records whether the message handed over is the exception's own, since its wording
        // depends on the platform.
        client.Failed += (message, exception) => seen.Add($"{exception!.Message == message}");
        client.Connect();
        Until(client, () => seen.Count > 0);
        Assert.Equal(["True"], seen);
    }

    /// <summary>
    /// 1006 may not be sent in a frame, so 1001 goes out instead. A close reason may hold 123
    /// bytes: the 43 characters of three bytes each make 129, so the last two are cut and 41
    /// remain.
    /// </summary>
    [Theory]
    [InlineData(1000, "bye", "1000 bye")]
    [InlineData(1006, "a code that no frame may carry", "1001 a code that no frame may carry")]
    [InlineData(4004, "一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十一二三", "4004 一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十一")]
    public async Task ClosesAfterAllThatWasSent(int code, string reason, string expected)
    {
        WebSocketClient client = Connect("/echo");
        Until(client, () => seen.Contains("opened"));
        for (int i = 0; i < 50; i++)
        {
            client.Send(new byte[20_000]);
        }

        client.Close(code, reason);
        // The first Close decides. The 50 in the expected text shows that messages still waiting
        // at that moment went out before the close frame.
        client.Close(4000, "ignored");
        Assert.False(client.IsOpen);
        Assert.Equal("50 " + expected, await closeSeenByServer.Task.WaitAsync(TimeSpan.FromSeconds(20)));
    }

    private static async Task Serve(HttpContext context, Func<WebSocket, Task> use)
    {
        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync();
        await use(socket);
    }

    /// <summary>For what no well-behaved server sends.</summary>
    private static async Task ServeBytes(HttpContext context, byte[] bytes)
    {
        // The handshake answer the protocol demands: the client's key plus this fixed GUID, hashed
        // with SHA-1 and Base64-encoded. It is made by hand because the test needs the raw stream,
        // not a WebSocket that frames its own output.
        string key = context.Request.Headers.SecWebSocketKey + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        context.Response.Headers.Connection = "Upgrade";
        context.Response.Headers.Upgrade = "websocket";
        context.Response.Headers.SecWebSocketAccept = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key)));
        await using Stream stream = await context.Features.GetRequiredFeature<IHttpUpgradeFeature>().UpgradeAsync();
        await stream.WriteAsync(bytes);
        // Keeps the connection up until the client ends it. Returning at once would end the
        // request and blur what the bytes alone cause.
        await stream.CopyToAsync(Stream.Null);
    }

    private static void Until(WebSocketClient client, Func<bool> condition) => Wait.Until(condition, client.DispatchEvents);

    private async Task Echo(WebSocket socket)
    {
        byte[] buffer = new byte[500_000];
        // Counts whole messages. The close returns before the increment, so it is not included.
        for (int count = 0; ; count++)
        {
            int length = 0;
            ValueWebSocketReceiveResult part;
            do
            {
                // Each part lands behind the previous one, so the buffer must hold the whole
                // message.
                part = await socket.ReceiveAsync(buffer.AsMemory(length), default);
                length += part.Count;
            }
            while (!part.EndOfMessage);

            if (part.MessageType == WebSocketMessageType.Close)
            {
                closeSeenByServer.SetResult($"{count} {(int)socket.CloseStatus!} {socket.CloseStatusDescription}");
                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, default);
                return;
            }

            await socket.SendAsync(buffer.AsMemory(0, length), part.MessageType, true, default);
        }
    }

    private WebSocketClient Connect(string path)
    {
        // Only the scheme changes: "http" becomes "ws".
        var client = new WebSocketClient(server.Address.Replace("http", "ws") + path) { MaxMessageBytes = 300_000 };
        client.Opened += () => seen.Add("opened");
        client.MessageReceived += message =>
            seen.Add(message.IsText ? "text " + message.Text : $"bytes {message.Data.Length}");
        client.Failed += (message, _) => seen.Add("failed " + message);
        client.Closed += (code, reason) => seen.Add($"closed {code} {reason}");
        client.Connect();
        return client;
    }
}
