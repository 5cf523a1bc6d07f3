namespace DevServer;

internal static class Program
{
    private static async Task Main(string[] args)
    {
        await WebApplication.CreateBuilder(args).Build().RunAsync();
    }
}
