namespace DevServer;

/// <summary>
/// The stand-in for everything remote, on a loopback port. Each folder beside this file holds one kind of remote
/// service; to add another, write its <c>Map…</c> method and call it from <see cref="StartAsync"/>.
/// </summary>
public sealed class LocalServer : IAsyncDisposable
{
    private readonly WebApplication application;

    private LocalServer(WebApplication application) => this.application = application;

    /// <summary>Such as <c>http://127.0.0.1:5000</c>, without a "/" at the end.</summary>
    public string Address => application.Urls.Single();

    /// <param name="port">0 takes a free one.</param>
    /// <param name="more">Endpoints of the caller's own.</param>
    public static async Task<LocalServer> StartAsync(int port = 0, Action<IEndpointRouteBuilder>? more = null)
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.UseUrls($"http://127.0.0.1:{port}");
        var application = builder.Build();
        application.UseWebSockets();
        more?.Invoke(application);

        await application.StartAsync();
        return new LocalServer(application);
    }

    public async ValueTask DisposeAsync() => await application.DisposeAsync();
}
