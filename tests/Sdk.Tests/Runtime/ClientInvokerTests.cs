/*
 * Checks what ClientServiceInvoker adds to the plain invoker: callbacks and state events are held
 * back and run inside Update, in order, on the thread that calls it. Several tests make a callback
 * or subscriber throw, or call again from within one, to pin down what still runs afterwards. The
 * last test goes through the TavuManager facade, from Init to Destroy, with a service call and a
 * pushed event.
 */
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

public sealed class ClientInvokerTests : BackendTest
{
    private static readonly GetBotArgs args = new() { BotId = 7 };

    [Fact]
    public void CallbacksRunInUpdateInTheirOrder()
    {
        var invoker = new ClientServiceInvoker();
        // A closed invoker fails calls at once, so the callbacks are ready without any server
        // traffic.
        invoker.Close();
        invoker.Update(0);
        var ran = new List<string>();
        invoker.CallAsync<GetBotReply>(GetBot, args, First, null);
        invoker.RawCallAsync(GetBot, "{}", _ => throw new InvalidOperationException("mine"), null);
        invoker.RawCallAsync(GetBot, "{}", _ => ran.Add("third"), null);
        Assert.Empty(ran);

        // The exception leaves Update after the first two callbacks. The third stays queued for
        // the next Update instead of being lost.
        Assert.Equal("mine", Assert.Throws<InvalidOperationException>(() => invoker.Update(0)).Message);
        Assert.Equal(["500 [SDK] websocket not connected"], ran);
        invoker.Update(0);
        Assert.Equal(["500 [SDK] websocket not connected", "third", "nested"], ran);

        void First(Response<GetBotReply> response)
        {
            ran.Add($"{response.Code} {response.Error}");
            // Queued behind the callbacks already waiting, so "nested" runs after "third" although
            // it was requested before "third" ran.
            invoker.CallAsync<GetBotReply>(GetBot, args, _ => ran.Add("nested"), null);
        }
    }

    [Fact]
    public void CallsMadeBeforeTheQueueGoesOutOvertakeIt()
    {
        var invoker = new ClientServiceInvoker();
        var answers = new List<string>();
        Call("queued");
        invoker.OnStateChanged += state =>
        {
            if (state == ConnState.Opened)
            {
                // Runs before the waiting calls are sent, so this one gets request ID 1 and
                // "queued" gets 2: IDs are given out on sending, not when the call is made.
                Call("direct");
            }
        };
        Connect(invoker);
        Until(invoker, () => answers.Count == 2);
        Assert.Equal(["direct 1", "queued 2"], answers);

        void Call(string name) => invoker.CallAsync<GetBotReply>(
            GetBot, args, response => answers.Add($"{name} {response.RequestID}"), null);
    }

    [Fact]
    public void ASubscriberThatThrowsDoesNotHoldBackTheQueue()
    {
        var invoker = new ClientServiceInvoker();
        int code = -1;
        invoker.CallAsync<GetBotReply>(GetBot, args, response => code = response.Code, null);
        Connect(invoker);
        // Connect returns as soon as the state is Opened, but the event is still to be raised by
        // the next Update, so a subscriber added now receives it.
        invoker.OnStateChanged += _ => throw new InvalidOperationException("mine");
        Assert.Equal("mine", Assert.Throws<InvalidOperationException>(() => invoker.Update(0)).Message);
        // The queued call must still go out and be answered with 0, despite the exception.
        Until(invoker, () => code == 0);
    }

    [Fact]
    public async Task DestroyingAnswersOnlyAwaitedCalls()
    {
        ClientServiceInvoker invoker = Connect(new ClientServiceInvoker());
        Server.Gateway.OnSending = _ => null;
        bool called = false;
        invoker.CallAsync<GetBotReply>(GetBot, args, _ => called = true, null);
        Task<Response<GetBotReply>> awaited = invoker.XCall<GetBotReply>(GetBot, args, null);
        invoker.Shutdown();
        // Far beyond any time-out, to show that the callback stays silent for good. The awaited
        // call gets 502, as its task would otherwise never complete.
        invoker.Update(100);

        Assert.False(called);
        Assert.Equal(502, (await awaited).Code);
    }

    [Fact]
    public void TheFacadeConnectsCallsAndListens()
    {
        // One instance is shared by the whole process, hence the Destroy in the finally block even
        // when an assert fails.
        TavuManager facade = TavuManager.Instance;
        var got = new List<object?>();
        facade.Init(Server.GatewayAddress, Token);
        try
        {
            ChattingService service = facade.Service<ChattingService>("lobby");
            Assert.Equal((facade, "lobby"), (service.Invoker, service.ResID));
            Assert.Null(facade.Service<ChattingService>().ResID);
            Assert.NotSame(facade.Service<ChattingService>(), facade.Service<ChattingService>());

            Server.Services.On<SendChatMsgArgs, SendChatMsgReply>(ChattingService.RouteSendChatMsg(""), (args, call) =>
            {
                // Pushed before the reply is returned, so the event is expected first in got. The
                // text joins the service's ResID, the user ID 42 from the token and the message.
                call.Connection!.Push(new OnChatEvent { Alias = $"{call.ResID} {call.Claims.UserId} {args.Text}" });
                return new SendChatMsgReply { Ver = 3 };
            });
            facade.Register<OnChatEvent>(got.Add);
            // Had this handler survived, the push would be recorded twice and got[1] would be an
            // event instead of the version.
            facade.Unregister<OnChatEvent>();
            facade.xLuaOn(nameof(OnChatEvent), got.Add);
            service.SendChatMsgAsync(1, "你好", "", "", 0, response => got.Add(response.Data!.Ver));
            Until(facade, () => got.Count == 2);
            Assert.Equal("lobby 42 你好", Assert.IsType<OnChatEvent>(got[0]).Alias);
            Assert.Equal(3L, got[1]);

            // Handlers are kept under the type's name, so the string forms and the generic ones
            // reach the same entry.
            facade.Unregister(nameof(OnChatEvent));
            Assert.False(facade.IsRegistered(nameof(OnChatEvent)));
        }
        finally
        {
            facade.Destroy();
        }
    }
}
