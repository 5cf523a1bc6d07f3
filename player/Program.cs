using Engine;
using Engine.Desktop;
using Engine.Rendering;
using Render.Pipeline;

namespace Player;

internal static class Program
{
    private static void Main(string[] arguments)
    {
        string scene = Option(arguments, "--scene") ?? "widgets";
        using var loop = new GameLoop();
        using var window = new DesktopWindow("Game client", 540, 960);
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset));
        var driver = new WindowDriver(loop, window);
        loop.World.LoadScene(scene).Forget();
        driver.RunUntil(() => window.IsCloseRequested);
    }

    private static string? Option(string[] arguments, string name) =>
        Array.IndexOf(arguments, name) is >= 0 and var index && index + 1 < arguments.Length ? arguments[index + 1] : null;
}
