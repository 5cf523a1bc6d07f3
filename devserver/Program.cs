/*
 * Starts the local server on the port given by the command line, adds the sample chat, prints the
 * addresses and waits until the process is asked to stop.
 */
using DevServer.Calls;

namespace DevServer;

internal static class Program
{
    private const int DefaultPort = 5080;

    private static async Task<int> Main(string[] args)
    {
        IConfigurationRoot settings = new ConfigurationBuilder().AddCommandLine(args).Build();
        try
        {
            // A port already in use surfaces here as an IOException, hence the hint below.
            await using LocalServer server = await LocalServer.StartAsync(settings.GetValue("port", DefaultPort));
            await Run(server);
            return 0;
        }
        catch (IOException exception)
        {
            Console.Error.WriteLine($"{exception.Message} Another port can be given with --port.");
            return 1;
        }
    }

    private static async Task Run(LocalServer server)
    {
        // Handlers may be added while the server runs, since routes are looked up at each call.
        server.AddChat();
        Console.WriteLine($"""
            WebSocket gateway  {server.GatewayAddress}
            HTTP gateway       {server.ApiAddress}
            app key of tokens  {LocalServer.AppKey}
            """);
        await server.WaitForShutdown();
    }
}
