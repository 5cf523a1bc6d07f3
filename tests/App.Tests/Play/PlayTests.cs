/*
 * Starts the real ./play command on a virtual screen and steers it with xdotool, as a player would
 * with mouse and keys. Each test starts the process with Play, then alternates between WaitFor,
 * which captures the screen until a chosen pixel has the right colour, and Click or Xdo, which
 * send input. Positions are given within the 540 by 960 window, and Left and Top shift them to the
 * desktop. Every test has its own data folder, so runs don't see each other's saved state.
 */
using System.Diagnostics;
using Engine;
using SkiaSharp;
using static App.Tests.Play.FramebufferScreen;

namespace App.Tests.Play;

/// <summary>What a newcomer does: <c>./play</c>, on a screen of its own, from the launch picture to the game's menu and out again.</summary>
public sealed class PlayTests : IDisposable
{
    // Around the window, the desktop keeps some room.
    private const int Left = 50, Top = 60;

    /// <summary>
    /// The limit holds for one wait, not for a whole test.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);
    private static readonly SKColor Sky = SKColor.Parse("#5fbaf2");
    private static readonly SKColor Paper = SKColor.Parse("#fff6e9");
    private static readonly SKColor Ink = SKColor.Parse("#3b2f4a");

    private readonly string folder = Directory.CreateTempSubdirectory("play").FullName;
    private readonly string root = FindRoot();
    private readonly FramebufferScreen screen;

    /// <summary>
    /// The screen has the margin on both sides: 540 + 2 × 50 = 640 wide and 960 + 2 × 60 = 1080
    /// high.
    /// </summary>
    public PlayTests() => screen = new FramebufferScreen(folder, 540 + (2 * Left), 960 + (2 * Top));

    public void Dispose()
    {
        // The screen was given the folder, so it ends before the folder is deleted.
        screen.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task OneCommandStartsTheGame()
    {
        using Process game = Play();
        // Both streams are read from the start, because a pipe that nobody empties fills up and
        // would block the game.
        Task<string> output = game.StandardOutput.ReadToEndAsync(), errors = game.StandardError.ReadToEndAsync();
        try
        {
            // The sky of the launch picture, then the menu's paper below its rows.
            await WaitFor(game, "launch", picture => IsNear(picture.GetPixel(Left + 20, Top + 20), Sky), errors);
            await WaitFor(game, "menu", picture => IsNear(picture.GetPixel(Left + 8, Top + 900), Paper), errors);

            // The footer's link, then the dialog's button.
            Click(340, 932);
            // The dialog shows itself by changing a pixel that was paper before; which colour it
            // takes doesn't matter.
            await WaitFor(game, "exit", picture => !IsNear(picture.GetPixel(Left + 8, Top + 900), Paper), errors);
            Click(375, 550);
            await game.WaitForExitAsync().WaitAsync(Patience);
            Assert.Equal(0, game.ExitCode);
        }
        finally
        {
            // After a good run the game has left by itself, so this serves only a test that failed
            // halfway.
            if (!game.HasExited)
            {
                game.Kill(entireProcessTree: true);
            }
        }

        // These reads end when the game's pipes close, so they can be awaited only after it has
        // exited or been killed.
        Assert.Equal("", await errors);
        Assert.DoesNotContain("Exception", await output);
    }

    [Fact]
    public async Task TheWayBackToTheMenuOutlastsTestScreensThatReplaceEachOther()
    {
        using Process game = Play();
        Task<string> errors = game.StandardError.ReadToEndAsync();
        try
        {
            await WaitFor(game, "menu", IsMenu, errors);

            // The menu's row, by keys; then the second tab; then the way back.
            string pages = File.ReadAllText(Path.Combine(root, "sample/content/remote/game/Tables/pages.json"));
            // The "scene" entries before the demo's name are counted to know how often to press
            // Down, so the test follows the table when rows are added above. If the name is
            // missing, IndexOf gives -1 and AsSpan raises an exception.
            int row = pages.AsSpan(0, pages.IndexOf("QXUnionSDKEngineDemo", StringComparison.Ordinal)).Count("\"scene\"");
            // With --sync, xdotool waits until the window has the focus; keys sent earlier could
            // be lost.
            Xdo($"search --onlyvisible --name . windowfocus --sync key --window 0 --repeat {row} Down");
            Xdo("key Return");
            await WaitFor(game, "sdk", picture => IsNear(picture.GetPixel(Left + 45, Top + 112), Ink), errors);
            Click(270, 112);
            await WaitFor(game, "sdk-unified", picture => IsNear(picture.GetPixel(Left + 215, Top + 112), Ink), errors);
            Click(40, 40);
            await WaitFor(game, "menu-again", IsMenu, errors);
        }
        finally
        {
            // This test never leaves the game by its own exit. Killing it also closes the error
            // stream, which lets the read below finish.
            game.Kill(entireProcessTree: true);
        }

        Assert.Equal("", await errors);

        // Paper near the foot isn't enough, as an empty paper screen has that too. The second
        // point must show something else, where the menu has content.
        static bool IsMenu(SKBitmap picture) =>
            IsNear(picture.GetPixel(Left + 8, Top + 900), Paper) && !IsNear(picture.GetPixel(Left + 8, Top + 112), Paper);
    }

    [Fact]
    public async Task TheLaunchScreenEmptiesTheCacheAndStartsAnew()
    {
        const string StartEnded = "attempt 3/3";
        string bundle = Path.Combine(folder, "data", "Tallowby", "Bundles", "old");
        // The file is planted where the game will keep its bundles, since Play points
        // XDG_DATA_HOME at this data folder.
        WholeFile.Write(bundle, []);
        using Process game = Play("--offline");
        try
        {
            // Reading uses up the stream through the matching line, so the same text found again
            // further down must come from the second start.
            await ReadTo(StartEnded);
            await WaitFor(game, "offline", picture => IsNear(picture.GetPixel(Left + 20, Top + 20), Sky));
            Click(297, 899);
            await WaitFor(game, "clean-cache", picture => !IsNear(picture.GetPixel(Left + 20, Top + 20), Sky));
            // Opening the dialog must not delete anything yet; only its button may.
            Assert.True(File.Exists(bundle));
            Click(375, 550);
            await ReadTo(StartEnded);
            Assert.False(File.Exists(bundle));
            // Starting anew must not end the process that the test launched.
            Assert.False(game.HasExited);
        }
        finally
        {
            game.Kill(entireProcessTree: true);
        }

        async Task ReadTo(string text)
        {
            // A null line means that the stream has ended, so the game is gone and the loop raises
            // an exception instead of spinning forever. The time limit starts again with each
            // line.
            while (!(await game.StandardError.ReadLineAsync().WaitAsync(Patience) ?? throw new EndOfStreamException()).Contains(text))
            {
            }
        }
    }

    /// <summary>
    /// The first value of each row is the expected reason, and the rest become the command's
    /// arguments. The misspelt option must be refused, not ignored.
    /// </summary>
    [Theory]
    [InlineData("There is no scene \"nowhere\".", "--scene", "nowhere")]
    [InlineData("It takes either --offline or --scene NAME.", "--ofline")]
    public async Task AStartThatFailsSaysWhyInOneLine(string reason, params string[] arguments)
    {
        using Process game = Play(arguments);
        string errors = await game.StandardError.ReadToEndAsync().WaitAsync(Patience);
        await game.WaitForExitAsync().WaitAsync(Patience);

        // The whole error stream is compared, so a stack trace or a second line would fail the
        // test.
        Assert.Equal($"The game can't start. {reason}\n", errors);
        Assert.Equal(1, game.ExitCode);
    }

    /// <summary>
    /// Looks about every 50 ms and stops when the picture fits, the game has exited or the time is
    /// up. In all three cases the last picture is saved before the assert, so a failed wait leaves
    /// one too.
    /// </summary>
    private async Task WaitFor(Process game, string what, Func<SKBitmap, bool> isThere, Task<string>? errors = null)
    {
        var clock = Stopwatch.StartNew();
        while (true)
        {
            using SKBitmap picture = screen.Capture();
            bool isDone = isThere(picture);
            if (isDone || game.HasExited || clock.Elapsed > Patience)
            {
                // For people to look at.
                using FileStream file = File.Create(Path.Combine(root, "artifacts", $"play-{what}.png"));
                picture.Encode(file, SKEncodedImageFormat.Png, 100);
                // The error text is awaited only once the game has exited, because the read can't
                // finish while the game holds the stream open.
                Assert.True(isDone, $"The screen never showed \"{what}\". {(game.HasExited && errors != null ? await errors : "")}");
                return;
            }

            await Task.Delay(50);
        }
    }

    private Process Play(params string[] arguments)
    {
        if (!OperatingSystem.IsLinux())
        {
            // Skip raises an exception, so nothing below runs on other systems.
            Assert.Skip("The virtual screen is one of Linux.");
        }

        var start = new ProcessStartInfo(Path.Combine(root, "play"), arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DISPLAY"] = screen.Display;
        start.Environment["SDL_VIDEO_DRIVER"] = "x11";
        // This keeps the player's own saved data out of the test, and the test's out of theirs.
        start.Environment["XDG_DATA_HOME"] = Path.Combine(folder, "data");
        return Process.Start(start)!;
    }

    /// <summary>
    /// Click(375, 550) moves the pointer to 425, 610 on the desktop. The pauses give the game time
    /// to notice the move, the press and the release as separate steps.
    /// </summary>
    private void Click(int x, int y) => Xdo($"mousemove {Left + x} {Top + y} sleep 0.1 mousedown 1 sleep 0.1 mouseup 1");

    private void Xdo(string commands)
    {
        var start = new ProcessStartInfo("xdotool", commands);
        start.Environment["DISPLAY"] = screen.Display;
        using Process tool = Process.Start(start)!;
        // Waiting here keeps inputs in order: the next step begins only after xdotool has sent
        // this one.
        tool.WaitForExit();
    }

    private static string FindRoot()
    {
        // Climbs from the folder of the test binaries until one holds a file named play. At the
        // root GetDirectoryName gives null, which ends the search with an exception.
        string folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "play")))
        {
            folder = Path.GetDirectoryName(folder) ?? throw new FileNotFoundException("There is no ./play above the tests.");
        }

        return folder;
    }
}
