/*
 * Starts the built sample from the shell as a user would and judges it by its window, its log and
 * its exit code. A Desk per test brings a separate X server and data folder, so no test finds
 * another's cache. Input goes to window coordinates, and after it a test waits for certain colours
 * or log text before it goes on, since the game answers some frames later. The long test walks
 * through the pages in one process; the others cover starting by scene name, starting offline and
 * starts that fail.
 */
using Engine;
using SkiaSharp;

namespace Player.Tests;

/// <summary>What a newcomer does: <c>./play</c>, on a screen of its own, with real clicks and keys.</summary>
[Collection("the built sample")]
public sealed class PlayTests : IDisposable
{
    private const string Paper = "#fff6e9", Ink = "#3b2f4a", White = "#ffffff", Accent = "#ff7a45", Leaf = "#3cb878", Sky = "#3f8cff";

    private static readonly Spot s_LaunchSky = new(20, 20, "#5fbaf2");
    private static readonly Spot s_Back = new(40, 26, Ink);
    /// <summary>
    /// The last spot has a second use: the exit dialog is recognised by its colour being gone.
    /// </summary>
    private static readonly Spot[] s_Menu = [new(8, 6, "#77499a"), new(400, 440, White), new(8, 950, Paper)];

    private readonly Desk m_Desk = new();

    public void Dispose() => m_Desk.Dispose();

    /// <summary>
    /// The steps build on each other: each page is opened from the menu, and Leave waits until the
    /// menu is back, or the next click would land on the page that is closing.
    /// </summary>
    [Fact]
    public async Task EveryPageAndTestScreenShowsAndAnswersAndTheLogStaysClean()
    {
        using Terminal game = m_Desk.Run("./play");
        await See("menu", s_Menu);

        // The second row, by keys.
        await m_Desk.Press("Down Down Return");
        await See("widgets", s_Back, new(8, 100, "#d6ecff"), new(110, 385, Accent));
        await m_Desk.Click(485, 757);
        await See("widgets-night", new Spot(8, 100, Ink));
        await Leave();

        await Open(row: 0, "chat", new Spot(470, 900, Accent), new Spot(30, 140, White));
        await m_Desk.Press("h i Return");
        await See("chat-said", new Spot(495, 203, Accent));
        await Leave();

        await Open(row: 2, "controls", new Spot(40, 120, Ink), new Spot(220, 615, Accent));
        await m_Desk.Press("Right");
        await See("controls-next", new Spot(240, 615, Accent));
        await m_Desk.Click(270, 120);
        await See("controls-card", new Spot(200, 120, Ink), new Spot(150, 724, Accent));
        await Leave();

        await Open(row: 3, "cameras", new Spot(8, 6, "#5ab6e9"), new Spot(530, 6, "#131949"));
        await m_Desk.Press("3");
        await See("cameras-day", new Spot(530, 6, "#5ab6e9"));
        await Leave();

        await Open(row: 4, "crowd", new Spot(45, 861, Leaf), new Spot(440, 870, Accent));
        // A count over an area needs no fixed place for the foxes: more than 300 of the 220 × 540
        // = 118,800 pixels in rows 220 to 439 must have their colour.
        await game.Until("foxes in the meadow", () =>
        {
            using SKBitmap picture = m_Desk.Look();
            return Desk.Count(picture, fromRow: 220, toRow: 440, "#ff822d") > 300;
        });
        await m_Desk.Click(210, 861);
        await m_Desk.Click(210, 913);
        await See("crowd-attack", new(170, 861, Leaf), new(170, 913, Sky));
        await Leave();

        await Open(row: 5, "sdk", new Spot(45, 112, Ink));
        await m_Desk.Click(80, 196);
        // The answer to this click is looked for in the log instead of the picture.
        await game.Says("login:{");
        await m_Desk.Click(270, 112);
        await See("sdk-unified", new Spot(215, 112, Ink));
        await m_Desk.Click(450, 112);
        await See("sdk-tracking", new(45, 112, Paper), new(100, 163, White), new(100, 585, White));
        await m_Desk.Click(270, 585);
        await game.Says("track ups_delay");
        await m_Desk.Click(270, 163);
        await See("sdk-again", new Spot(45, 112, Ink));
        await Leave();

        // The footer's link, then the dialog's button.
        await m_Desk.Click(340, 932);
        // The negated spot waits until (8, 950) shows anything but the menu's paper colour, so the
        // next click comes after the dialog has appeared.
        await See("exit", !s_Menu[^1]);
        await m_Desk.Click(375, 550);
        // Waits for the game to exit by itself with code 0, so the log checked next is complete.
        await game.Succeeds();

        // A tab group tells of every change at error level.
        Assert.DoesNotMatch(@"Warning|Error(?! +\[LayoutTabGroup\] DoChangeTab)|Exception", game.Output);

        Task See(string what, params Spot[] spots) => m_Desk.See(game, what, spots);

        async Task Open(int row, string page, params Spot[] spots)
        {
            // The rows are 80 pixels apart, with row 0 at y = 440; row 5 is clicked at 440 + 400 =
            // 840.
            await m_Desk.Click(270, 440 + (80 * row));
            await See(page, [s_Back, .. spots]);
        }

        async Task Leave()
        {
            await m_Desk.Click(40, 40);
            // Each return writes the same menu.png again, so the last one stays.
            await See("menu", s_Menu);
        }
    }

    [Fact]
    public async Task ADownloadedPageIsOpenedByNameAndTheLogIsUtf8()
    {
        // Like a Windows console, this terminal's own character set has no Chinese.
        using Terminal game = m_Desk.Run("LANG=en_US.ISO-8859-1 LC_ALL= ./play --scene cameras");
        // Output is decoded as UTF-8, so the Chinese text is found afterwards only if the game
        // wrote UTF-8 in spite of the locale.
        await m_Desk.See(game, "cameras-by-name", s_Back, new Spot(530, 6, "#131949"));
        Assert.Contains("Dll 加载成功：GameApp", game.Output);
    }

    [Theory]
    [InlineData("./play --offline")]
    [InlineData("dotnet artifacts/bin/Sample/release/Sample.dll --offline")]
    public async Task TheLaunchScreenEmptiesTheCacheAndStartsAnew(string command)
    {
        // Logged when a start has used up its attempts. As the log keeps earlier text, the restart
        // is recognised by a second occurrence.
        const string StartEnded = "attempt 3/3";
        string bundle = Path.Combine(m_Desk.DataFolder, "Tallowby", "Bundles", "old");
        // An empty file stands in the cache before the game starts; only its presence is checked.
        WholeFile.Write(bundle, []);
        using Terminal game = m_Desk.Run(command);
        await game.Says(StartEnded);
        await m_Desk.See(game, "offline", s_LaunchSky);
        await m_Desk.Click(297, 899);
        await m_Desk.See(game, "clean-cache", !s_LaunchSky);
        // Opening the dialog must not delete anything yet; the cache is emptied only after the
        // click that confirms.
        Assert.True(File.Exists(bundle));
        await m_Desk.Click(375, 550);
        await game.Says(StartEnded, times: 2);
        Assert.False(File.Exists(bundle));
    }

    /// <summary>
    /// Standard output is thrown away, so the log holds standard error alone, and the reason must
    /// be its only line.
    /// </summary>
    [Theory]
    [InlineData("./play --scene nowhere", "There is no scene \"nowhere\".")]
    [InlineData("./play --ofline", "It takes either --offline or --scene NAME.")]
    [InlineData("dotnet artifacts/bin/Player/release/Player.dll --offline", "No game is packaged with it")]
    public async Task AStartThatFailsSaysWhyInOneLine(string command, string reason)
    {
        using Terminal game = m_Desk.Run($"{command} >/dev/null");
        // Ends is used here because Succeeds would fail on the expected exit code 1.
        Assert.Equal(1, await game.Ends());
        // TrimEnd takes off the final line break, which Split would turn into a second, empty
        // line. Single then returns the one line to compare.
        Assert.StartsWith($"The game can't start. {reason}", Assert.Single(game.Output.TrimEnd().Split('\n')));
    }
}
