/*
 * Checks a WebSocket invoker over its whole life against a gateway that runs in the test:
 * handshake, keepalive, token renewal, close reasons, reconnecting, shutdown and what gets logged.
 * The tests script the gateway through its OnHandshake, OnKeepalive and OnSending hooks, and
 * Connect returns an invoker that is already Opened. The invoker's clock is the sum of the seconds
 * passed to Update, so delays are crossed by passing numbers, while Until waits for what really
 * travels over the socket. Hooks that withhold frames are mostly set after Connect, because the
 * first handshake still needs its answer.
 */
using DevServer;
using DevServer.Gateway;
using Engine.Net;
using Tavu;
using Tavu.Scheme;
using static Tavu.WebSocketServiceInvoker;

namespace Sdk.Tests.Runtime;

public sealed class ConnectionTests : BackendTest
{
    [Fact]
    public void ShakesHandsAndKeepsTheConnectionAlive()
    {
        // Doubles as the ServerTS of the acknowledgement, so the invoker's RemoteTimestampMS can
        // be checked as this value plus whatever time has passed since.
        long now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        Server.Gateway.OnHandshake = handshake => new HandshakeAck
        {
            ClientTS = handshake.ClientTS,
            ServerTS = now,
            Token = Token + "2",
            TokenVersion = 2,
        };
        // The first keepalive carries version 2 and gets a new token with version 3. The second
        // carries version 3 and gets an empty token, which means there is nothing to renew.
        Server.Gateway.OnKeepalive = keepalive => new KeepaliveAck
        {
            Token = keepalive.TokenVersion < 3 ? Token + "3" : "",
            TokenVersion = 3,
        };
        var invoker = new WebSocketServiceInvoker();
        Assert.Equal((ConnState.None, CloseReason.GoingAway, 0), (invoker.State, invoker.Reason, invoker.RemoteTimestampMS));

        Connect(invoker);
        // Three dollar signs leave the JSON braces literal, so only the token in triple braces is
        // filled in. It goes in unescaped and is therefore read as part of the pattern; clientTS
        // differs on each run and is matched as digits.
        Assert.Matches(
            $$$"""^{"header":{"velk-velk-client-token":\["{{{Token}}}"\]},"path":"/","requestID":0,"data":{"clientTS":"\d+"}}$""",
            Received.Single().Text);
        Assert.Equal(Token + "2", invoker.Token);
        Assert.InRange(invoker.RemoteTimestampMS, now, now + 20_000);

        // The keepalive falls due between these two updates: after 2.9 s the handshake is still
        // the only frame received, and 2.9 + 0.2 = 3.1 s sends the next one.
        invoker.Update(2.9f);
        Assert.Single(Received);
        invoker.Update(0.2f);
        Until(invoker, () => invoker.Token == Token + "3");
        // Another 3 s brings the second keepalive, the third frame in all. It must carry version
        // 3, which shows that the invoker took over the version as well as the token.
        invoker.Update(3);
        Until(invoker, () => Received.Count == 3);
        Assert.Equal(
            [
                """{"header":{},"path":"/keepalive","requestID":0,"data":{"tokenVersion":2}}""",
                """{"header":{},"path":"/keepalive","requestID":0,"data":{"tokenVersion":3}}""",
            ],
            Received.Skip(1).Select(frame => frame.Text));
        Assert.Contains("sdk token renew, tokenVer: 2 -> 3", Log);
    }

    /// <summary>
    /// A reason that allows reconnecting keeps the token for the next attempt; one that forbids it
    /// clears the token and the invoker stays closed. Code 4999 has no name in CloseReason, so the
    /// log shows the bare number, and the invoker reconnects.
    /// </summary>
    [Theory]
    [InlineData(4000, "InvalidArguments", false)]
    [InlineData(4003, "HandshakeToken", false)]
    [InlineData(4005, "SessionRefresh", true)]
    [InlineData(4006, "SessionLogout", false)]
    [InlineData(4007, "BackendUnavailable", true)]
    [InlineData(4999, "4999", true)]
    public void ReconnectsWhenTheReasonAllows(int code, string name, bool reconnects)
    {
        // Runs each code twice, once announced by a notice and once only through the closing of
        // the socket. Both ways must leave the same reason, message, token and log line.
        foreach (bool hasNotice in new[] { true, false })
        {
            WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
            GatewayConnection connection = Server.Gateway.Connections.Single();
            if (hasNotice)
            {
                connection.Close((CloseReason)code, "told so");
            }
            else
            {
                connection.CloseSilently(code, "told so");
            }

            Until(invoker, () => invoker.State == ConnState.Closed);
            Assert.Equal((code, "told so"), ((int)invoker.Reason, invoker.Exception?.Message));
            Assert.Contains($"websocket closed: reason: {name}, ex: told so", Log);
            Assert.Equal(reconnects ? Token : "", invoker.Token);
            Assert.Equal(Server.GatewayAddress, invoker.URL);

            // The retry waits about 2 s: 1.9 s leaves the invoker closed, and 1.9 + 0.2 = 2.1 s
            // starts the attempt. That is why the log line is matched only up to "elapsed: 2.".
            invoker.Update(1.9f);
            Assert.Equal(ConnState.Closed, invoker.State);
            invoker.Update(0.2f);
            Assert.Equal(reconnects ? ConnState.Opening : ConnState.Closed, invoker.State);
            Assert.Equal(reconnects, Log.Any(line => line.StartsWith("connect timeout, elapsed: 2.", StringComparison.Ordinal)));
            if (reconnects)
            {
                Until(invoker, () => invoker.State == ConnState.Opened);
            }

            // Cleans up for the second pass. Connections.Single() would throw if the old
            // connection were still listed, and a log line left from the first pass would satisfy
            // the check of the second.
            invoker.Close();
            Log.Clear();
            Wait.Until(() => Server.Gateway.Connections.Count == 0);
        }
    }

    [Fact]
    public void ReconnectsAfterALostConnection()
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        Server.Gateway.Connections.Single().Cut();
        Until(invoker, () => invoker.State == ConnState.Closed);
        // 1006 is the WebSocket code for a connection that ended without a close frame. It counts
        // as a reason to reconnect, so 2 s later the invoker opens again.
        Assert.Equal(1006, (int)invoker.Reason);
        Assert.Contains(Log, line => line.StartsWith("websocket callback on-close: reaons: 1006, ex: ", StringComparison.Ordinal));
        invoker.Update(2);
        Until(invoker, () => invoker.State == ConnState.Opened);
    }

    [Fact]
    public void ReplacesAConnectionThatIsNotAcknowledged()
    {
        Server.Gateway.OnHandshake = _ => null;
        // Connect is not used here because it waits for an opened connection, which cannot come
        // about while the handshake goes unanswered.
        var invoker = new WebSocketServiceInvoker { Logger = Log.Add };
        invoker.Attach(Server.GatewayAddress, Token);
        Until(invoker, () => Received.Count == 1);
        // The limit lies above 5.5 s and is reached at 5.5 + 0.5 = 6 s. The second handshake
        // received at the end proves that a new connection was really made, not just logged.
        invoker.Update(5.5f);
        Assert.DoesNotContain(Log, line => line.Contains("timeout"));
        invoker.Update(0.5f);
        Assert.Contains("hanshake timeout, elapsed: 6s, try reconnecting...", Log);
        Until(invoker, () => Received.Count == 2);
    }

    [Fact]
    public void ReplacesAConnectionThatFellSilent()
    {
        // Only keepalives go unanswered. Handshakes still succeed, so the replacement connection
        // can open at the end.
        Server.Gateway.OnKeepalive = _ => null;
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        // The checks stand before each Update, so the first eleven seconds must pass without a
        // time-out and the twelfth must bring it. The log says 6s although 12 s have gone by, so
        // the silence is not counted from the opening.
        for (int second = 1; second <= 12; second++)
        {
            Assert.Equal(ConnState.Opened, invoker.State);
            Assert.DoesNotContain(Log, line => line.Contains("timeout"));
            invoker.Update(1);
        }

        Assert.Contains("hanshake timeout, elapsed: 6s, try reconnecting...", Log);
        Until(invoker, () => invoker.State == ConnState.Opened);
    }

    [Fact]
    public async Task AttachingAgainReplacesTheConnection()
    {
        var states = new List<ConnState>();
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        // Subscribed after Connect, so the list holds just the changes caused by the second
        // Attach.
        invoker.OnStateChanged += states.Add;
        // The handler never finishes, which leaves the replaced connection as the only thing that
        // can complete the call.
        Server.Services.On<GetBotArgs, GetBotReply>(GetBot, async (_, _) =>
        {
            await Task.Delay(Timeout.Infinite);
            return new GetBotReply();
        });
        Task<Response<GetBotReply>> call = invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);

        invoker.Attach(Server.GatewayAddress, Token);
        // No Update runs between Attach and this await, so Attach itself has to complete the
        // pending call with 502. If cancelling waited for an update, the test would hang here.
        Assert.Equal((502, "[SDK] request canceled"), ((await call).Code, (await call).Error));
        Until(invoker, () => invoker.State == ConnState.Opened);
        Assert.Equal([ConnState.Closed, ConnState.Opening, ConnState.Opened], states);
        Assert.Contains("websocket closed: reason: GoingAway, ex: ", Log);
    }

    /// <summary>
    /// Attach cancels the pending call, and the caller reacts by shutting the invoker down. The
    /// shutdown must win: no URL is left, and even 10 s later no new attempt starts.
    /// </summary>
    [Fact]
    public async Task ACanceledCallerMayCloseForGoodWhileTheConnectionIsReplaced()
    {
        ClientServiceInvoker invoker = Connect(new ClientServiceInvoker());
        // Drops what the gateway sends from now on, so the call stays pending until Attach cancels
        // it.
        Server.Gateway.OnSending = _ => null;
        // An async method runs up to its first incomplete await when it is called, so the request
        // is already pending when Attach follows.
        Task given = CloseWhenCanceled();
        invoker.Attach(Server.GatewayAddress, Token);
        await given;
        Assert.Equal((ConnState.Closed, CloseReason.NormalClosed, ""), (invoker.State, invoker.Reason, invoker.URL));
        invoker.Update(10);
        Assert.Equal(ConnState.Closed, invoker.State);

        async Task CloseWhenCanceled()
        {
            await invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);
            invoker.Shutdown();
        }
    }

    /// <summary>
    /// The caller whose call is cancelled attaches again with another token, and that attachment
    /// must prevail whichever way the old connection ended. "lost" has no branch in the switch:
    /// there the service handler cuts the line and the updates made by Until notice it.
    /// </summary>
    [Theory]
    [InlineData("attach")]
    [InlineData("close")]
    [InlineData("lost")]
    public async Task ACanceledCallerMayAttachAnew(string end)
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        Server.Services.On<GetBotArgs, GetBotReply>(GetBot, (_, call) =>
        {
            call.Connection!.Cut();
            return new GetBotReply();
        });
        // Lets acknowledgements through so that the new connection can open, but holds back the
        // reply to GetBot, which would complete the call normally.
        Server.Gateway.OnSending = frame => frame.Text.Contains("Ack") ? frame : null;
        // Differs from Token, so the token held at the end tells which of the two attachments won.
        string again = JwtUtils.genClientJwtToken(LocalServer.AppKey, 1, 43, 0, 0, 1);
        Task given = AttachWhenCanceled();
        switch (end)
        {
            case "attach":
                invoker.Attach(Server.GatewayAddress, Token);
                break;
            case "close":
                invoker.Shutdown();
                break;
        }

        Until(invoker, () => given.IsCompleted && invoker.State == ConnState.Opened);
        await given;
        Assert.Equal(again, invoker.Token);
        // In the "attach" case two connections may be started. One must remain on the gateway, so
        // the overtaken one has to be closed and not merely forgotten.
        Wait.Until(() => Server.Gateway.Connections.Count == 1);

        async Task AttachWhenCanceled()
        {
            await invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);
            invoker.Attach(Server.GatewayAddress, again);
        }
    }

    [Fact]
    public void ItMayBeClosedWhileItOpens()
    {
        var invoker = new WebSocketServiceInvoker();
        // The handler closes the invoker from within its own state change. The check follows
        // Attach without any waiting, so Attach must notice this and not carry on opening.
        invoker.OnStateChanged += state =>
        {
            if (state == ConnState.Opening)
            {
                invoker.Close();
            }
        };
        invoker.Attach(Server.GatewayAddress, Token);
        Assert.Equal((ConnState.Closed, ""), (invoker.State, invoker.URL));
    }

    [Theory]
    [InlineData(nameof(HandshakeAck))]
    [InlineData(nameof(CloseMessage))]
    public void ANoticeThatWaitedDoesNotTouchTheNextConnection(string name)
    {
        ArrivalProbe invoker = Connect(new ArrivalProbe());
        // Keeps the next connection in Opening, so a state of Opened could only come from the old
        // acknowledgement.
        Server.Gateway.OnHandshake = _ => null;
        invoker.Arrived = -1;

        // A protobuf push is delivered one update after it arrived.
        Server.Gateway.Push(
            name == nameof(HandshakeAck) ? new HandshakeAck() : new CloseMessage { Code = (int)CloseReason.SessionLogout },
            Protocol.Protobuf);
        Until(invoker, () => invoker.Arrived >= 0);
        // The notice has arrived but has not been delivered when the connection is replaced. The
        // two updates give it the chance to be delivered late: an old acknowledgement would open
        // the new connection, and an old logout would clear its token.
        invoker.Attach(Server.GatewayAddress, Token);
        invoker.Update(0);
        invoker.Update(0);
        Assert.Equal((ConnState.Opening, Token), (invoker.State, invoker.Token));
    }

    [Fact]
    public void ALogoutThatWaitsIsNotOvertakenByALongPause()
    {
        ArrivalProbe invoker = Connect(new ArrivalProbe());
        invoker.Arrived = -1;
        Server.Gateway.Push(new CloseMessage { Code = (int)CloseReason.SessionLogout }, Protocol.Protobuf);
        Until(invoker, () => invoker.Arrived >= 0);
        // 60 s is far beyond the silence limit. Were the time-out handled before the waiting
        // logout, the invoker would reconnect with its token instead of staying closed without
        // one.
        invoker.Update(60);
        Assert.Equal((ConnState.Closed, CloseReason.SessionLogout, ""), (invoker.State, invoker.Reason, invoker.Token));
    }

    [Fact]
    public void AMessageBeyondTheBoundClosesTheConnection()
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        // One byte over the bound is enough. 1009 is the WebSocket code for a message that is too
        // big.
        Server.Gateway.Connections.Single().Send(new WebSocketMessage(new byte[ServiceInvoker.MaxReceivedBytes + 1], IsText: false));
        Until(invoker, () => invoker.State == ConnState.Closed);
        Assert.Equal(1009, (int)invoker.Reason);
    }

    /// <summary>
    /// Two ways of recognising a token are covered. "opaque-token" has no telling shape and can be
    /// masked only because the handshake handed it out; with null, the echo holds a signed token
    /// that this invoker never held, so it has to be recognised by its form.
    /// </summary>
    [Theory]
    [InlineData("opaque-token", true)]
    [InlineData("opaque-token", false)]
    [InlineData(null, true)]
    public void ATokenThatTheServerEchoesIsNotLogged(string? renewed, bool hasNotice)
    {
        Server.Gateway.OnHandshake = _ => new HandshakeAck { Token = renewed };
        ClientServiceInvoker invoker = Connect(new ClientServiceInvoker());
        string echo = $"refused {renewed ?? JwtUtils.genClientJwtToken("another key", 1, 1, 0, 0, 1)}";
        GatewayConnection connection = Server.Gateway.Connections.Single();
        if (hasNotice)
        {
            connection.Close(CloseReason.HandshakeToken, echo);
        }
        else
        {
            connection.CloseSilently((int)CloseReason.HandshakeToken, echo);
        }

        Until(invoker, () => invoker.State == ConnState.Closed);
        // Attaching and closing once more adds log lines after the refusal, so the search for the
        // token covers these too.
        invoker.Attach(Server.GatewayAddress, Token);
        invoker.Close();
        Assert.Contains(Log, line => line.Contains("refused ***"));
        // The last 12 characters are the whole of "opaque-token" and the tail of the signed token,
        // so a token masked only at its front would still be caught.
        Assert.DoesNotContain(Log, line => line.Contains(echo[^12..]));
        Assert.Contains($"websocket connecting... url: {Server.GatewayAddress}", Log);
    }

    /// <summary>
    /// LONG stands for one and the same text in each position: kept as a host name, masked as a
    /// query, a password or a bare user part. In the last case the mask also swallows the two
    /// slashes before the user part.
    /// </summary>
    [Theory]
    [InlineData("ws://LONG.invalid/v1/gw", "ws://LONG.invalid/v1/gw")]
    [InlineData("wss://eu.LONG.invalid:8443/gw?LONG", "wss://eu.LONG.invalid:8443/gw?***")]
    [InlineData("ws://user:LONG@LONG.invalid/gw", "ws://user:***@LONG.invalid/gw")]
    [InlineData("ws://LONG@host.invalid/gw", "ws:***@host.invalid/gw")]
    public void TheLogShowsALongHostNameButNoSecretInTheAddress(string url, string shown)
    {
        // 44 characters without a dot, long enough to be taken for a token if the masking went by
        // length alone and not by the place in the address.
        const string LongText = "gateway-for-the-players-of-the-northern-zone";
        List<string> lines = [];
        var invoker = new WebSocketServiceInvoker { Logger = lines.Add };
        invoker.Attach(url.Replace("LONG", LongText), Token);
        invoker.Close();
        // Attach writes this line before anything else, so no server is needed and the unreachable
        // hosts do not matter.
        Assert.Equal($"websocket connecting... url: {shown.Replace("LONG", LongText)}", lines[0]);
    }

    [Fact]
    public async Task ARefusedTokenAnswersTheWaitingCalls()
    {
        var invoker = new WebSocketServiceInvoker();
        // Called before any Attach, so the request has to wait for a connection. When the token is
        // refused for good, the waiting call must be answered with 502 instead of being left
        // pending.
        Task<Response<GetBotReply>> call = invoker.XCall<GetBotReply>(GetBot, new GetBotArgs(), null);
        invoker.Attach(Server.GatewayAddress, JwtUtils.genClientJwtToken("another key", 1, 1, 0, 0, 1));
        Until(invoker, () => call.IsCompleted);
        Assert.Equal(502, (await call).Code);
        Assert.Equal((ConnState.Closed, CloseReason.HandshakeToken, ""), (invoker.State, invoker.Reason, invoker.Token));
    }

    [Fact]
    public void AnAddressThatCannotBeReachedIsTriedAgain()
    {
        var invoker = new WebSocketServiceInvoker { Logger = Log.Add };
        // Not a usable WebSocket address. The failure shows up as a closed state with an
        // Exception, not as a throw from Attach, and is retried after 2 s like a lost connection.
        invoker.Attach("nowhere", Token);
        Until(invoker, () => invoker.State == ConnState.Closed);
        Assert.NotNull(invoker.Exception);
        invoker.Update(2);
        Assert.Equal(ConnState.Opening, invoker.State);
    }

    [Fact]
    public void ShutdownForgetsEverything()
    {
        WebSocketServiceInvoker invoker = Connect(new WebSocketServiceInvoker());
        invoker.On<OnChatEvent>(_ => { });
        // The second pass shuts down an invoker that is already closed and has no handlers left.
        // It must end in the same state and still log its first and last line.
        for (int time = 0; time < 2; time++)
        {
            Log.Clear();
            invoker.Shutdown();
            Assert.Equal((ConnState.Closed, "", ""), (invoker.State, invoker.URL, invoker.Token));
            Assert.False(invoker.IsRegistered(nameof(OnChatEvent)));
            Assert.Equal(("sdk shutdown...", "sdk shutdown...finished"), (Log[0], Log[^1]));
        }

        // Far longer than the 2 s retry delay, so a reconnect left scheduled would show.
        invoker.Update(100);
        Assert.Equal(ConnState.Closed, invoker.State);
    }
}
