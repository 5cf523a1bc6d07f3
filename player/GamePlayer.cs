using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using Engine;
using Engine.Assets;
using Engine.Desktop;
using Engine.Java;
using Engine.Rendering;
using PublisherSdk.Desktop;
using Render.Pipeline;

namespace Player;

/// <summary>Plays the game that is packaged in the folder "game" beside the program.</summary>
public static class GamePlayer
{
    public const string FirstScene = "launch";

    /// <summary>Runs the program's main body and returns the exit code. A start that fails says why in one line.</summary>
    public static int Run(Action life)
    {
        UseUtf8();
        try
        {
            life();
        }
        catch (Exception e) when (e is PlatformNotSupportedException or FormatException or JsonException or InvalidDataException
            or IOException or UnauthorizedAccessException)
        {
            // These come from the machine or the game's files, not from a bug, so a stack trace wouldn't help.
            Console.Error.WriteLine($"The game can't start. {e.Message}");
            return 1;
        }

        return AppExit.Restarts ? Restart.Run() : 0;
    }

    /// <summary>Puts the game's folder first among the resource folders, and reads the title and data folder from its settings.</summary>
    public static void FindGame()
    {
        string folder = Path.Combine(AppContext.BaseDirectory, "game");
        Resources.AddFolder(folder);
        if (GameConfig.Instance == null || Resources.Load<PlayerSettings>(nameof(PlayerSettings)) is not { } settings)
        {
            throw new FileNotFoundException($"No game is packaged with it: {folder} needs GameConfig.json and PlayerSettings.json.");
        }

        if (settings is not { Title: [_, ..] title, DataFolder: [not '.', ..] name } || name.AsSpan().ContainsAny('/', '\\', ':'))
        {
            throw new FormatException("PlayerSettings.json needs a \"Title\", and the plain name of a folder as \"DataFolder\".");
        }

        AppFacts.Title = title;

        // Without a place for its files, the game would only fail later and blame the network.
        AppFacts.DataFolder = AppFacts.DataFolderOf(name);
    }

    /// <summary>Opens the window and runs a packaged scene until the game ends.</summary>
    /// <param name="scene">The scene's name.</param>
    /// <param name="opened">Called once the window is open, before the scene is loaded.</param>
    public static void Play(string scene, Action? opened = null)
    {
        // Ctrl+C closes the window like its own button does.
        using PosixSignalRegistration interrupt = CloseOn(PosixSignal.SIGINT), termination = CloseOn(PosixSignal.SIGTERM);
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));

        // Only scenes name the test screens, and the compiler drops the reference to an assembly that no code uses.
        GC.KeepAlive(typeof(Demo.UIMain));
        using var loop = new GameLoop();

        // The packaged catalog is read while the window opens; the first scene waits for it, and tells of its faults.
        _ = AssetCatalogs.Initialize();
        using var window = new DesktopWindow(AppFacts.Title, 540, 960);
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset))
            ?? throw new FileNotFoundException($"There is no {nameof(Simple2DRPAsset)}.");
        var driver = new WindowDriver(loop, window);
        opened?.Invoke();

        Task loading = loop.World.LoadScene(scene);
        driver.RunUntil(() => window.IsCloseRequested || AppExit.IsRequested || loading.IsFaulted);
        if (loading.IsFaulted)
        {
            loading.GetAwaiter().GetResult();
        }
    }

    // The log has Chinese texts, which a Windows console's own code page turns into "??".
    private static void UseUtf8()
    {
        try
        {
            Console.OutputEncoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
        }
        catch (IOException e)
        {
            // Windows may refuse it to a process without a console.
            EngineConsole.Warning($"The console can't be switched to UTF-8: {e.Message}");
        }
    }

    private static PosixSignalRegistration CloseOn(PosixSignal signal) => PosixSignalRegistration.Create(signal, context =>
    {
        context.Cancel = true;
        AppExit.Request();
    });
}
