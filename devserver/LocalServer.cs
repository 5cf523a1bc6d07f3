using DevServer.Calls;
using DevServer.Files;
using DevServer.Gateway;

namespace DevServer;

/// <summary>
/// The stand-in for everything remote, on a loopback port. Each folder beside this file holds one kind of remote
/// service. Those that every caller needs are mapped in <see cref="StartAsync"/>, the others by their callers.
/// </summary>
public sealed class LocalServer : IAsyncDisposable
{
    /// <summary>What the tokens that it accepts are signed with.</summary>
    public const string AppKey = "devserver";

    private const string GatewayPath = "/gateway";
    private const string ApiPath = "/api";

    private readonly WebApplication application;

    private LocalServer(WebApplication application, ServiceRoutes services, WebSocketGateway gateway)
    {
        this.application = application;
        Services = services;
        Gateway = gateway;
    }

    /// <summary>The backend's services: add handlers for the routes that a client calls.</summary>
    public ServiceRoutes Services { get; }

    public WebSocketGateway Gateway { get; }

    /// <summary>Such as <c>http://127.0.0.1:5000</c>, without a "/" at the end.</summary>
    public string Address => application.Urls.Single();

    /// <summary>For the WebSocket invokers.</summary>
    public string GatewayAddress => Address.Replace("http", "ws") + GatewayPath;

    /// <summary>For the HTTP invokers and the file store.</summary>
    public string ApiAddress => Address + ApiPath;

    /// <param name="port">0 takes a free one.</param>
    /// <param name="more">Endpoints of the caller's own.</param>
    public static async Task<LocalServer> StartAsync(int port = 0, Action<IEndpointRouteBuilder>? more = null)
    {
        WebApplicationBuilder builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        // Clients stay connected: waiting for them to leave would only hold up the end.
        builder.Services.Configure<HostOptions>(host => host.ShutdownTimeout = TimeSpan.Zero);
        builder.WebHost.UseUrls($"http://127.0.0.1:{port}");
        WebApplication application = builder.Build();
        application.UseWebSockets();

        var services = new ServiceRoutes();
        var gateway = new WebSocketGateway(services, AppKey);
        var server = new LocalServer(application, services, gateway);
        application.Map(GatewayPath, gateway.Serve);
        application.MapPost(ApiPath + "/{**route}", context => new HttpGateway(services, AppKey).Serve(context, ApiPath));
        var files = new FileStore();
        application.MapFileTransfer(ApiPath, files, AppKey);
        files.AddTo(services, () => server.ApiAddress);
        more?.Invoke(application);

        await application.StartAsync();
        return server;
    }

    /// <summary>Completes when the process is asked to stop.</summary>
    public Task WaitForShutdown() => application.WaitForShutdownAsync();

    public async ValueTask DisposeAsync() => await application.DisposeAsync();
}
