using System.Diagnostics;
using System.Runtime.InteropServices;
using DevServer;
using Engine;
using Engine.Desktop;
using Engine.Java;
using Engine.Rendering;
using PublisherSdk.Desktop;
using Render.Pipeline;

namespace Player;

/// <summary>Opens the window and runs the first scene: <c>--scene NAME</c> another one, <c>--offline</c> without a network.</summary>
internal static class Program
{
    private const string FirstScene = "launch";

    private static int Main(string[] arguments)
    {
        try
        {
            (string scene, bool isOffline) = arguments switch
            {
                [] => (FirstScene, false),
                ["--offline"] => (FirstScene, true),
                ["--scene", var name] => (name, false),
                _ => throw new FormatException("It takes either --offline or --scene NAME."),
            };
            Run(scene, isOffline);
        }
        catch (Exception e) when (e is PlatformNotSupportedException or FormatException or IOException or UnauthorizedAccessException)
        {
            // No fault of the code, so its place there would tell nothing.
            Console.Error.WriteLine($"The game can't start. {e.Message}");
            return 1;
        }
        return AppExit.Restarts ? StartAgain() : 0;
    }

    private static void Run(string scene, bool isOffline)
    {
        // Ctrl+C closes the window like its own button does.
        using PosixSignalRegistration interrupt = CloseOn(PosixSignal.SIGINT), termination = CloseOn(PosixSignal.SIGTERM);

        // Without a place for its files, the game would only fail later and blame the network.
        _ = AppFacts.DataFolder;

        // The server starts while the window opens.
        bool isSample = scene == FirstScene && Resources.FindFile("GameConfig.json") == null;
        Task<LocalServer>? server = isSample && !isOffline ? Task.Run(SampleGame.Serve) : null;
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));
        using (var loop = new GameLoop())
        using (var window = new DesktopWindow("塔洛比谷", 540, 960))
        {
            GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset))
                ?? throw new FileNotFoundException($"There is no {nameof(Simple2DRPAsset)}.");
            var driver = new WindowDriver(loop, window);
            if (isSample)
            {
                SampleGame.Install(server?.GetAwaiter().GetResult());
            }

            Task loading = loop.World.LoadScene(scene);
            driver.RunUntil(() => window.IsCloseRequested || AppExit.IsRequested || loading.IsFaulted);
            if (loading.IsFaulted)
            {
                loading.GetAwaiter().GetResult();
            }
        }

        server?.Result.DisposeAsync().AsTask().Wait();
    }

    private static PosixSignalRegistration CloseOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, context =>
    {
        context.Cancel = true;
        AppExit.Request();
    });

    // Whoever started the game keeps it in the foreground.
    private static int StartAgain()
    {
        string[] command = [Environment.ProcessPath!, .. Environment.GetCommandLineArgs()[1..]];
        if (!OperatingSystem.IsWindows())
        {
            // The new start takes over this process; only a failure returns.
            ReplaceProcess(command[0], [.. command, null]);
        }

        using Process game = Process.Start(command[0], command[1..]);
        game.WaitForExit();
        return game.ExitCode;
    }

    [DllImport("libc", EntryPoint = "execv")]
    private static extern int ReplaceProcess(string file, string?[] arguments);
}
