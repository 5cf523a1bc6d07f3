using DevServer.Calls;

namespace DevServer;

internal static class Program
{
    private const int DefaultPort = 5080;

    private static async Task Main(string[] args)
    {
        var settings = new ConfigurationBuilder().AddCommandLine(args).Build();
        await using var server = await LocalServer.StartAsync(settings.GetValue("port", DefaultPort));
        server.AddChat();
        Console.WriteLine($"""
            WebSocket gateway  {server.GatewayAddress}
            HTTP gateway       {server.ApiAddress}
            app key of tokens  {LocalServer.AppKey}
            """);
        await server.WaitForShutdown();
    }
}
