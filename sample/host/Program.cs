using System.Runtime.Loader;
using System.Text.Json.Nodes;
using DevServer;
using DevServer.Calls;
using DevServer.Content;
using Player;

namespace Sample;

/// <summary>
/// Starts the player with the sample game and a stand-in for everything remote: <c>--offline</c> without that,
/// <c>--scene NAME</c> with one of the client's scenes or of the game's pages.
/// </summary>
internal static class Program
{
    // Nothing listens there.
    private const string NoServer = "http://127.0.0.1:9";

    private static readonly string s_Content = Path.Combine(AppContext.BaseDirectory, "content");

    private static int Main(string[] arguments) => GamePlayer.Run(() =>
    {
        // Unlike a published player, this isn't precompiled, so spare cores compile in advance what the last start needed.
        AssemblyLoadContext.Default.SetProfileOptimizationRoot(AppContext.BaseDirectory);
        AssemblyLoadContext.Default.StartProfileOptimization("start.profile");

        (string scene, bool isOnline) = arguments switch
        {
            [] => (GamePlayer.FirstScene, true),
            ["--offline"] => (GamePlayer.FirstScene, false),

            // A page has to be downloaded first; the game then finds its name on the command line.
            ["--scene", var name] => (IsPage(name) ? GamePlayer.FirstScene : name, true),
            _ => throw new FormatException("It takes either --offline or --scene NAME."),
        };

        // The server starts while the window opens.
        Task<LocalServer>? server = isOnline ? Task.Run(Serve) : null;
        GamePlayer.FindGame();
        GamePlayer.Play(scene, opened: () => PointAt(server?.GetAwaiter().GetResult()));
        server?.Result.DisposeAsync().AsTask().Wait();
    });

    private static bool IsPage(string name) => Directory.EnumerateFiles(s_Content, "catalog_*.json", SearchOption.AllDirectories)
        .Any(file => JsonNode.Parse(File.ReadAllBytes(file))?["catalog"]?["assets"]?[$"scenes/{name}.json"] != null);

    private static async Task<LocalServer> Serve()
    {
        LocalServer server = await LocalServer.StartAsync(more: endpoints => endpoints.MapContent(s_Content));
        server.AddChat();
        return server;
    }

    // The server's port is only known now.
    private static void PointAt(LocalServer? server)
    {
        string content = (server?.Address ?? NoServer) + "/content";
        GameConfig config = GameConfig.Instance!;
        config.CDNUrl = content;
        config.ResVersionUrl = content + "/common/{0}/{1}.json?timestamp={2}";
        config.InternalServers[0].url = server?.GatewayAddress;
        config.InternalServers[0].token = LocalServer.AppKey;
    }
}
