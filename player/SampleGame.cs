using DevServer;
using DevServer.Calls;
using DevServer.Content;
using Engine;

namespace Player;

/// <summary>The small game that starts when the app is packaged with no other, with everything remote that it needs.</summary>
internal static class SampleGame
{
    // Nothing listens there.
    private const string NoServer = "http://127.0.0.1:9";

    private static readonly string s_Folder = Path.Combine(AppContext.BaseDirectory, "sample");

    public static async Task<LocalServer> Serve()
    {
        LocalServer server = await LocalServer.StartAsync(more: endpoints => endpoints.MapContent(Path.Combine(s_Folder, "content")));
        server.AddChat();
        return server;
    }

    /// <summary>Packages the game with the app.</summary>
    /// <param name="server">None for a start without a network.</param>
    public static void Install(LocalServer? server)
    {
        Resources.AddFolder(Path.Combine(s_Folder, "app"));
        string content = (server?.Address ?? NoServer) + "/content";
        GameConfig config = GameConfig.Instance!;
        config.CDNUrl = content;
        config.ResVersionUrl = content + "/common/{0}/{1}.json?timestamp={2}";
        config.InternalServers[0].url = server?.GatewayAddress;
        config.InternalServers[0].token = LocalServer.AppKey;
    }
}
