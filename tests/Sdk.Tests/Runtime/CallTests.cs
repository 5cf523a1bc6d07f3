/*
 * Checks how WebSocketServiceInvoker turns calls into frames, and how replies, time-outs and
 * failures come back to the caller. Most tests connect through the base class, make calls and pump
 * Update(0), which handles traffic without moving the clock; time-outs are reached by giving
 * Update seconds. The gateway's Received queue shows what went out, and its OnSending hook swaps a
 * reply or, by returning null, swallows it. Request IDs start at 1 for each invoker, which is why
 * tests can name them in advance.
 */
using System.Text;
using Engine.Net;
using Newtonsoft.Json;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

public sealed class CallTests : BackendTest
{
    private static readonly GetBotArgs args = new() { BotId = 7 };

    [Theory]
    [InlineData(Protocol.Json)]
    [InlineData(Protocol.Protobuf)]
    public async Task EveryCallFormBringsItsReply(Protocol protocol)
    {
        var posted = new List<string>();
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker { Protocol = protocol });
        // Gets request and response as text: JSON as it is, Protobuf bytes as Base64.
        invoker.OnPostInvoke = (route, request, response, elapsed) =>
        {
            Assert.True(elapsed > TimeSpan.Zero);
            posted.Add($"{route} {request} {response}");
        };

        Task<Response<GetBotReply>> awaited = invoker.XCall<GetBotReply>(GetBot, args, null);
        // Each call is finished before the next begins, so the entries in posted and the request
        // IDs have a fixed order.
        Until(invoker, () => awaited.IsCompleted);
        Response<GetBotReply>? called = null;
        invoker.CallAsync<GetBotReply>(GetBot, args, response => called = response, null);
        Until(invoker, () => called is not null);
        string? raw = null;
        invoker.RawCallAsync(GetBot, """{"botId":"7"}""", data => raw = data, null);
        Until(invoker, () => raw is not null);

        Assert.Equal((0, 1, "bot 7"), ((await awaited).Code, (await awaited).RequestID, (await awaited).Data!.Bot!.Name));
        Assert.Equal((0, 2, "bot 7"), (called!.Code, called.RequestID, called.Data!.Bot!.Name));
        Assert.Equal("bot 7", JsonUtils.DeserializeObject<Response<GetBotReply>>(raw!)!.Data!.Bot!.Name);

        byte[] wire = WireResponseSerializer.SerializeToBytes(new WireResponse
        {
            RequestID = 1,
            Data = MessageCodec.Encode(new GetBotReply { Bot = new BotInfo { Name = "bot 7" } }),
        });
        // The JSON is compared only up to "biography", which leaves the remaining members of
        // BotInfo out of the expectation.
        Assert.Equal(
            protocol == Protocol.Json
                ? $$"""{{GetBot}} {"botId":"7"} {"code":0,"error":null,"data":{"bot":{"botId":"0","name":"bot 7","""
                : $"{GetBot} CAc= {Convert.ToBase64String(wire)}",
            protocol == Protocol.Json ? posted[0][..posted[0].IndexOf("\"biography")] : posted[0]);
        // A raw call stays JSON in both directions even when the invoker's protocol is Protobuf,
        // so one expectation serves both cases.
        Assert.Equal($$"""{{GetBot}} {"botId":"7"} {{raw}}""", posted[2]);
    }

    [Fact]
    public void FramesCarryTheCallOptions()
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        var options = CallOptions.build(
            CallOptions.WithSUID(9), CallOptions.WithHeaders(new Dictionary<string, string> { ["Trace"] = "x y" }));
        // The data is placed in the frame as JSON, not as a quoted string: "[1]" arrives as an
        // array.
        invoker.RawCallAsync("a.B.C/1", "[1]", _ => { }, null);
        invoker.RawCallAsync("a.B.C", "{}", _ => { }, options);
        invoker.XCall<GetBotReply>(GetBot, args, CallOptions.build(CallOptions.WithProtocol(Protocol.Protobuf)));
        invoker.Protocol = Protocol.Protobuf;
        invoker.XCall<GetBotReply>(GetBot, args, options);
        // Four calls, plus one frame that the invoker sends by itself and that Skip(1) leaves out
        // below.
        Until(invoker, () => Received.Count == 5);

        WebSocketMessage[] frames = Received.Skip(1).ToArray();
        Assert.Equal("""{"header":null,"path":"a.B.C/1","requestID":1,"data":[1]}""", frames[0].Text);
        Assert.Equal(
            """{"header":{"Velk-Trace":["x y"],"Velk-Claims-Suid":["9"]},"path":"a.B.C","requestID":2,"data":{}}""",
            frames[1].Text);
        // Protobuf fields in order: 0x12 is field 2, the route with its 30 bytes; 0x18 is field 3,
        // request ID 3; 0x22 is field 4, the two bytes of the encoded arguments, where 8, 7 means
        // field 1 is 7. The option chose Protobuf here while the invoker was still on JSON.
        Assert.Equal([0x12, 30, .. Encoding.ASCII.GetBytes(GetBot), 0x18, 3, 0x22, 2, 8, 7], frames[2].Data);
        // This call's options name no protocol, so the invoker's own, by now Protobuf, applies.
        Assert.Equal(
            ["Velk-Trace: x y", "Velk-Claims-Suid: 9"],
            WirePacketSerializer.Deserialize(frames[3].Data).Header!.Select(header => $"{header.Name}: {header.Values![0]}"));
    }

    [Fact]
    public void CallsWaitForTheConnectionAndGoOutInOrder()
    {
        var invoker = new WebSocketServiceInvoker();
        var answers = new List<string>();
        // Made before Attach, so all three wait in the queue. The second uses another protocol,
        // which must not change its place.
        for (int id = 1; id <= 3; id++)
        {
            invoker.CallAsync<GetBotReply>(
                GetBot,
                new GetBotArgs { BotId = id },
                response => answers.Add($"{response.RequestID} {response.Data!.Bot!.Name}"),
                id == 2 ? CallOptions.build(CallOptions.WithProtocol(Protocol.Protobuf)) : null);
        }

        Connect(invoker);
        Until(invoker, () => answers.Count == 3);
        Assert.Equal(["1 bot 1", "2 bot 2", "3 bot 3"], answers);
    }

    [Fact]
    public async Task CallsMayComeFromManyThreads()
    {
        var invoker = new WebSocketServiceInvoker();
        var calls = new Task<Response<GetBotReply>>[2000];
        Task[] threads = [.. Enumerable.Range(0, 4).Select(thread => Task.Run(() =>
        {
            // Each thread fills its own 500 slots, the third one 1000 to 1499, so no slot is
            // written twice. The protocol alternates with the ID.
            for (int id = thread * 500; id < (thread + 1) * 500; id++)
            {
                calls[id] = invoker.XCall<GetBotReply>(
                    GetBot, new GetBotArgs { BotId = id }, CallOptions.build(CallOptions.WithProtocol((Protocol)(id % 2))));
            }
        }))];
        // Connects while the threads may still be calling, so calls can meet the invoker both
        // before and after it opens.
        Connect(invoker);
        // The threads are checked first: until they are done, calls may still hold null slots, and
        // reading IsCompleted on one would throw.
        Until(invoker, () => threads.All(thread => thread.IsCompletedSuccessfully) && calls.All(call => call.IsCompleted));

        IEnumerable<string?> names = (await Task.WhenAll(calls)).Select(reply => reply.Data!.Bot!.Name);
        Assert.Equal(Enumerable.Range(0, 2000).Select(number => $"bot {number}"), names);
    }

    /// <summary>
    /// Zero and negative values fall back to the default of 10 seconds; 1500 ms is taken as given.
    /// </summary>
    [Theory]
    [InlineData(0, 10)]
    [InlineData(1500, 1.5)]
    [InlineData(-1, 10)]
    public void UnansweredCallsTimeOut(int timeoutMS, double seconds)
    {
        var options = CallOptions.build(CallOptions.WithTimeout(timeoutMS));
        var codes = new List<int>();
        // Swallows only the reply to the call. Other frames still pass.
        Server.Gateway.OnSending = frame => frame.Text.Contains("\"requestID\":1") ? null : frame;
        // The first invoker never connects, so its call times out in the queue; the second has
        // sent its call and waits for the reply.
        foreach (WebSocketServiceInvoker invoker in new[] { new WebSocketServiceInvoker(), Connect(new WebSocketServiceInvoker()) })
        {
            if (seconds > 6 && invoker.State == ConnState.Opened)
            {
                continue; // The connection would be given up first.
            }

            invoker.CallAsync<GetBotReply>(GetBot, args, response => codes.Add(response.Code), options);
            // Stops a quarter second short, at 9.75 or 1.25. These values are exact in a float, so
            // the next step lands precisely on the limit.
            invoker.Update((float)seconds - 0.25f);
            Assert.Empty(codes);
            invoker.Update(0.25f);
            Assert.Equal([408], codes);
            codes.Clear();
        }
    }

    [Fact]
    public void ALateReplyIsOnlyLogged()
    {
        var answers = new List<int>();
        // Holds the server's answer back until the call has timed out.
        var held = new TaskCompletionSource();
        Server.Services.On<GetBotArgs, GetBotReply>(GetBot, async (_, _) =>
        {
            await held.Task;
            return new GetBotReply();
        });
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        invoker.CallAsync<GetBotReply>(
            GetBot, args, response => answers.Add(response.Code), CallOptions.build(CallOptions.WithTimeout(10)));
        invoker.Update(0.01f);
        held.SetResult();
        // The time-out removed the pending entry, so the reply finds no caller. The log line is
        // the only sign that it arrived.
        Until(invoker, () => Log.Contains("received response but pending request not found: reqId: 1"));
        Assert.Equal([408], answers);
    }

    [Fact]
    public void WithoutAConnectionToComeCallsFailAtOnce()
    {
        var invoker = new WebSocketServiceInvoker();
        // Closing rules out a later connection, so calls are answered instead of queued. No Update
        // follows: the callbacks must have run before each call returned.
        invoker.Close();
        var answers = new List<string>();
        foreach (Protocol protocol in new[] { Protocol.Json, Protocol.Protobuf })
        {
            invoker.Protocol = protocol;
            invoker.CallAsync<GetBotReply>(GetBot, args, response => answers.Add($"{response.Code} {response.Error}"), null);
        }

        // A raw callback gets the failure as JSON text too, with request ID 0 because no request
        // was sent.
        invoker.RawCallAsync(GetBot, "{}", answers.Add, null);
        Assert.Equal(
            [
                "500 [SDK] websocket not connected",
                "500 [SDK] websocket not connected",
                """{"code":500,"error":"[SDK] websocket not connected","data":null,"requestID":0}""",
            ],
            answers);
    }

    [Theory]
    [InlineData("""{"code":0,"data":{"bot":5},"requestID":1}""", Protocol.Json, "[SDK] Error converting value 5")]
    [InlineData("""{"code":"x","requestID":1}""", Protocol.Json, "[SDK] Could not convert string to integer: x")]
    [InlineData("""{"code":0,"data":{"bot":5},"requestID":1}""", Protocol.Protobuf, "[SDK] Error converting value 5")]
    [InlineData("wire", Protocol.Json, "[SDK] unexpected protobuf response")]
    [InlineData("wire", Protocol.Protobuf, "[SDK] Attempted to read past")]
    public async Task AReplyThatCannotBeReadFailsItsCall(string reply, Protocol protocol, string error)
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker { Protocol = protocol });
        // The JSON replies are sent as binary frames on purpose: they are still read as JSON,
        // whatever the call's protocol. The "wire" bytes carry request ID 1 and a data field whose
        // inner length claims nine bytes with none behind it, so the reply finds its call and only
        // decoding the data fails.
        Server.Gateway.OnSending = _ => reply != "wire"
            ? new WebSocketMessage(Encoding.UTF8.GetBytes(reply), IsText: false)
            : new WebSocketMessage([0x1A, 2, 0x0A, 9, 0x20, 1], IsText: false);
        Task<Response<GetBotReply>> call = invoker.XCall<GetBotReply>(GetBot, args, null);
        Until(invoker, () => call.IsCompleted);
        // The failure keeps request ID 1, unlike one that happens before sending.
        Assert.Equal((500, 1), ((await call).Code, (await call).RequestID));
        Assert.StartsWith(error, (await call).Error);
    }

    [Fact]
    public async Task WhatCannotBeSentFailsTheCallOnce()
    {
        // An object that contains itself, which the JSON serializer refuses. It has no Protobuf
        // codec either.
        var broken = new Looped();
        broken.Self = broken;
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        int answers = 0;
        Assert.Throws<JsonSerializationException>(() => invoker.CallAsync<GetBotReply>(GetBot, broken, _ => answers++, null));
        await Assert.ThrowsAsync<JsonSerializationException>(() => invoker.XCall<GetBotReply>(GetBot, broken, null));
        // Goes past the default time-out. Had the failed calls stayed pending, the callback would
        // now get a 408 on top of the exception.
        invoker.Update(10);
        Assert.Equal(0, answers);

        // With Protobuf the same mistake comes back as a 500 response instead of an exception, and
        // without any Update.
        Response<GetBotReply> encoded =
            await invoker.XCall<GetBotReply>(GetBot, broken, CallOptions.build(CallOptions.WithProtocol(Protocol.Protobuf)));
        Assert.Equal(
            (500, $"[SDK] MessageCodec: unregistered message type: {typeof(Looped).FullName}"), (encoded.Code, encoded.Error));

        // A queued call is serialized only when the connection opens, long after the caller has
        // gone on, so the error arrives as a response. Nothing pumps after Connect, so it must be
        // there by then.
        var waiting = new WebSocketServiceInvoker();
        Task<Response<GetBotReply>> queued = waiting.XCall<GetBotReply>(GetBot, broken, null);
        Connect(waiting);
        Assert.StartsWith("[SDK] Self referencing loop", (await queued).Error);
    }

    [Theory]
    [InlineData("time-out")]
    [InlineData("cut")]
    [InlineData("closed before it opened")]
    public void ACallbackThatThrowsCostsNoOtherItsAnswer(string end)
    {
        // Left unattached in the last case, so the calls end while still queued rather than while
        // waiting for replies.
        WebSocketServiceInvoker invoker = end == "closed before it opened"
            ? new WebSocketServiceInvoker()
            : Connect(new WebSocketServiceInvoker());
        Server.Gateway.OnSending = _ => null;
        var codes = new List<int>();
        for (int i = 0; i < 3; i++)
        {
            invoker.CallAsync<GetBotReply>(
                GetBot,
                args,
                response =>
                {
                    codes.Add(response.Code);
                    throw new InvalidOperationException("thrown by a callback");
                },
                null);
        }

        // Exceptions from callbacks are written to the console, so it is captured here and put
        // back before the asserts.
        TextWriter output = Console.Out;
        using var written = new StringWriter();
        Console.SetOut(written);
        if (end == "time-out")
        {
            invoker.Update(10);
        }
        else
        {
            invoker.Close();
        }

        Console.SetOut(output);
        Assert.Contains("thrown by a callback", written.ToString());
        // Three codes mean that each callback ran once, although every one of them threw.
        Assert.Equal(Enumerable.Repeat(end == "time-out" ? 408 : 502, 3), codes);
    }

    private sealed class Looped
    {
        public Looped? Self { get; set; }
    }
}
