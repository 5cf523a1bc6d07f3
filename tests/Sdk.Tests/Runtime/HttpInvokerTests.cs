/*
 * Tests calls over HTTP in JSON and protobuf: what reaches the server, how failures come back and
 * which thread of control runs the callbacks. The local server offers one real service method,
 * which records each call in seen, and stub routes that answer wrongly, too late or too much. A
 * test picks a stub by attaching the invoker to that route's address. Failures are expected as a
 * Response with a code, not as exceptions.
 */
using System.IO.Compression;
using DevServer;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

public sealed class HttpInvokerTests : IAsyncLifetime
{
    /// <summary>
    /// A method name followed by the resource id "a b/1". The space and the slash in the id check
    /// that it is escaped and split correctly on the way.
    /// </summary>
    private const string Route = "club.ClubService.GetClub/a b/1";

    private static readonly GetBotArgs args = new() { BotId = 7 };
    private static readonly string token = JwtUtils.genServerJwtToken(LocalServer.AppKey, 1, 42, 0, 0, 1);

    private readonly HttpServiceInvoker invoker = new();
    private readonly List<string> seen = [];
    private LocalServer server = null!;

    public async ValueTask InitializeAsync()
    {
        server = await LocalServer.StartAsync(more: routes =>
        {
            MapAnswer("empty", "application/json", "");
            MapAnswer("null", "application/json", "null");
            MapAnswer("garbled", "application/json", "{");
            MapAnswer("reply", "application/protobuf", "");
            MapAnswer("typed", "application/x-protobuf; charset=utf-8", "");
            MapAnswer("plain", "text/plain", "");
            MapAnswer("damaged", "application/x-protobuf", "\x0a");
            MapAnswer("busy", "text/plain", "come back later", 503);
            // Never answers, but ends when the client hangs up, so an abandoned request does not
            // linger on the server.
            routes.MapPost("/silent/{**route}", context => Task.Delay(Timeout.Infinite, context.RequestAborted));
            // The zeros shrink to a small body, so the bound has to be applied to the unpacked
            // bytes and not to the transferred ones.
            routes.MapPost("/inflating/{**route}", async context =>
            {
                context.Response.Headers.ContentEncoding = "gzip";
                await using var packed = new GZipStream(context.Response.Body, CompressionLevel.Fastest);
                await packed.WriteAsync(new byte[ServiceInvoker.MaxReceivedBytes + 1]);
            });

            // The catch-all segment is needed because the invoker appends the whole Route, slashes
            // included, to the address.
            void MapAnswer(string name, string contentType, string body, int status = 200) =>
                routes.MapPost($"/{name}/{{**route}}", () => Results.Text(body, contentType, statusCode: status));
        });
        // A BotId of 0 makes the handler throw, and the client must receive this as code 1001 with
        // its text.
        server.Services.On<GetBotArgs, GetBotReply>("club.ClubService.GetClub", (args, call) =>
        {
            seen.Add($"{call.Protocol} {call.ResID} {string.Join(' ', call.Headers.Select(h => $"{h.Key}={h.Value}"))}");
            return args.BotId > 0
                ? new GetBotReply { Bot = new BotInfo { Name = $"bot {args.BotId}" } }
                : throw new ServiceException(1001, "no such bot");
        });
        invoker.Attach(server.ApiAddress, token);
    }

    public async ValueTask DisposeAsync() => await server.DisposeAsync();

    [Theory]
    [InlineData(Protocol.Json, "")]
    [InlineData(Protocol.Protobuf, "/")]
    public async Task SendsOneRequestForEachCall(Protocol protocol, string ending)
    {
        // The trailing slash is tried along with protobuf; it must not lead to a double slash in
        // the request.
        invoker.Protocol = protocol;
        invoker.Attach(server.ApiAddress + ending, token);
        var posted = new List<string>();
        invoker.OnPostInvoke = (route, request, response, _) => posted.Add($"{route} {request} {response.Length > 0}");
        var options = CallOptions.build(
            CallOptions.WithSUID(42),
            CallOptions.WithSAID(41),
            CallOptions.WithHeaders(new Dictionary<string, string> { ["Trace"] = "x y+你" }));

        Response<GetBotReply> response = await invoker.XCall<GetBotReply>(Route, args, options);
        Assert.Equal((0, "bot 7"), (response.Code, response.Data!.Bot!.Name));
        response = await invoker.XCall<GetBotReply>(Route, new GetBotArgs(), null);
        Assert.Equal((1001, "no such bot"), (response.Code, response.Error));
        // Headers get a Velk- prefix and keep spaces, the plus sign and non-ASCII text. Of the two
        // ids only the SUID of 42 reaches the handler. The second call has no options and so no
        // headers, which leaves just the space after the id.
        Assert.Equal([$"{protocol} a b/1 Velk-Trace=x y+你 Velk-Claims-Suid=42", $"{protocol} a b/1 "], seen);
        // The hook shows a protobuf request as base64: field 1 with the value 7 is the bytes 08
        // 07, which gives "CAc=".
        Assert.Equal(protocol == Protocol.Json ? $$"""{{Route}} {"botId":"7"} True""" : $"{Route} CAc= True", posted[0]);
    }

    /// <summary>
    /// Errors are compared by their beginning only, as some endings come from the platform. For
    /// status 503 JSON reports the status line and protobuf the body. An empty protobuf body is a
    /// valid message with default values, hence code 0, whereas an empty JSON body is an error.
    /// </summary>
    [Theory]
    [InlineData("empty", Protocol.Json, 500, "[SDK] empty response")]
    [InlineData("null", Protocol.Json, 500, "[SDK] empty response")]
    [InlineData("garbled", Protocol.Json, 500, "[SDK] Unexpected end")]
    [InlineData("busy", Protocol.Json, 503, "HTTP 503 Service Unavailable")]
    [InlineData("busy", Protocol.Protobuf, 503, "come back later")]
    [InlineData("reply", Protocol.Protobuf, 0, "")]
    [InlineData(
        "typed",
        Protocol.Protobuf,
        500,
        "[SDK] unexpected response content-type: application/x-protobuf; charset=utf-8, the server may not support protobuf")]
    [InlineData("plain", Protocol.Protobuf, 500, "[SDK] unexpected response content-type: text/plain")]
    [InlineData("damaged", Protocol.Protobuf, 500, "[SDK] ")]
    [InlineData("inflating", Protocol.Json, 500, "[SDK] Response is larger than")]
    [InlineData("inflating", Protocol.Protobuf, 500, "[SDK] Response is larger than")]
    [InlineData("silent", Protocol.Json, 408, "[SDK] Request timeout")]
    [InlineData("silent", Protocol.Protobuf, 408, "[SDK] Request timeout")]
    [InlineData("http://127.0.0.1:1", Protocol.Json, 500, "[SDK] Connection refused")]
    [InlineData("http://127.0.0.1:1", Protocol.Protobuf, 500, "[SDK] Connection refused")]
    public async Task EveryFailureIsAResponse(string address, Protocol protocol, int code, string error)
    {
        // A colon marks a complete address, used for the port where nothing listens; the other
        // names are routes of the local server.
        invoker.Attach(address.Contains(':') ? address : $"{server.Address}/{address}", token);

        // Only the silent server may run into a time-out, however busy the machine is.
        CallOption timeout = CallOptions.WithTimeout(address == "silent" ? 1999 : 0);
        Response<GetBotReply> response = await invoker.XCall<GetBotReply>(
            Route, args, CallOptions.build(CallOptions.WithProtocol(protocol), timeout));
        Assert.Equal(code, response.Code);
        Assert.StartsWith(error, response.Error);
    }

    [Fact]
    public async Task WithoutAnAddressEveryCallFormAnswers()
    {
        var unattached = new HttpServiceInvoker();
        var called = new TaskCompletionSource<Response<GetBotReply>>();
        var raw = new TaskCompletionSource<string>();
        // SetResult serves as the callback, so awaiting the task shows that the callback was
        // really called.
        unattached.CallAsync<GetBotReply>(Route, args, called.SetResult, null);
        unattached.RawCallAsync(Route, "{}", raw.SetResult, null);
        Response<GetBotReply> response =
            await unattached.XCall<GetBotReply>(Route, args, CallOptions.build(CallOptions.WithProtocol(Protocol.Protobuf)));

        Assert.Equal(500, response.Code);
        Assert.Equal(response.Error, (await called.Task).Error);
        // The raw form has no Response object to return, so the same error has to come as JSON
        // text with all its fields.
        Assert.Equal(
            $$"""{"code":500,"error":"{{response.Error}}","data":null,"requestID":0}""", await raw.Task);
    }

    [Fact]
    public async Task ARefusedTokenIsNoSuccess()
    {
        // The prefix adds a fourth part to the three-part token, so it can no longer be verified.
        // The server's refusal must come back as 401.
        invoker.Attach(server.ApiAddress, "forged." + token);
        Assert.Equal(401, (await invoker.XCall<GetBotReply>(Route, args, null)).Code);
    }

    [Fact]
    public async Task TheExecutorOfAServerRunsItsCallbacks()
    {
        // Stands in for the main loop of a host: the invoker puts its callbacks in the queue, and
        // nothing runs until Next takes them out.
        var work = new System.Collections.Concurrent.BlockingCollection<Action>();
        var hosted = new ServerServiceInvoker(work.Add);
        hosted.Attach(server.ApiAddress, token);
        var got = new List<string>();
        hosted.On("event", got.Add);

        hosted.CallAsync<GetBotReply>(Route, args, response => got.Add(response.Data!.Bot!.Name!), null);
        await Next();
        hosted.RawCallAsync(Route, """{"botId":"8"}""", text => got.Add(text.Contains("bot 8").ToString()), null);
        await Next();
        hosted.Fire("event", "fired");
        await Next();
        hosted.FireObject("event", null, "pushed");
        await Next();
        hosted.Invoke(() => got.Add("invoked"));
        await Next();
        Assert.Equal(["bot 7", "True", "fired", "pushed", "invoked"], got);

        async Task Next()
        {
            int count = got.Count;
            // Take blocks until an action arrives, so it waits on another thread. A callback that
            // had run directly would leave the queue empty and the test waiting.
            Action action = await Task.Run(work.Take);
            // Proves that the callback had not run while the action was being queued; it runs only
            // with the call below.
            Assert.Equal(count, got.Count);
            action();
        }
    }
}
