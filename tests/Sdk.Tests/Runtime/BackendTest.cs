using System.Collections.Concurrent;
using DevServer;
using Engine.Net;
using Tavu;
using Tavu.Scheme;

namespace Sdk.Tests.Runtime;

/// <summary>A backend of its own and a client for each test. Time passes only by what the test gives to Update.</summary>
public abstract class BackendTest : IAsyncLifetime
{
    protected const string GetBot = "chatting.ChatBotService.GetBot";

    protected static readonly string Token = JwtUtils.genClientJwtToken(LocalServer.AppKey, 1, 42, 0, 0, 1);

    protected LocalServer Server { get; private set; } = null!;

    /// <summary>What the server received, keepalives included.</summary>
    protected ConcurrentQueue<WebSocketMessage> Received { get; } = new();

    protected List<string> Log { get; } = [];

    public async ValueTask InitializeAsync()
    {
        Server = await LocalServer.StartAsync();
        Server.Gateway.OnReceived = Received.Enqueue;
        Server.Services.On<GetBotArgs, GetBotReply>(
            GetBot, (args, _) => new GetBotReply { Bot = new BotInfo { Name = $"bot {args.BotId}" } });
    }

    public async ValueTask DisposeAsync()
    {
        await Server.DisposeAsync();
        GC.SuppressFinalize(this);
    }

    /// <summary>Lets the invoker work, without time passing, until the condition holds.</summary>
    protected static void Until(ServiceInvoker invoker, Func<bool> condition) => Wait.Until(condition, () => invoker.Update(0));

    protected T Connect<T>(T invoker)
        where T : WebSocketServiceInvoker
    {
        invoker.Logger = Log.Add;
        invoker.Attach(Server.GatewayAddress, Token);
        Until(invoker, () => invoker.State == ConnState.Opened);
        return invoker;
    }
}
