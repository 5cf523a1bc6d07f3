/*
 * Follows the guide's blocks in a temporary folder, with a real content server and a screen of its
 * own. The constructor prepares the folder, the screen and the environment that the terminals
 * share. The test starts the server, then twice lets FollowToTheStart work through one queue of
 * blocks up to a start command, which Play runs and photographs. The second round is the hot
 * update; last, a catalog of the wrong version must be refused.
 */
using System.Buffers.Binary;
using System.Reflection.PortableExecutable;
using System.Text;
using System.Text.RegularExpressions;
using App.Tests.Play;
using Engine;
using SkiaSharp;
using static App.Tests.Play.FramebufferScreen;

namespace Pack.Tests.OwnGame;

/// <summary>Does what <c>docs/own-game.md</c> says, block by block, and looks at the screen where it starts the game.</summary>
public sealed class GuideTests : IDisposable
{
    // Around the window, the desktop keeps some room.
    private const int Left = 50, Top = 60;

    /// <summary>
    /// The repository is four folders above the one the tests run from, so another output depth
    /// needs another path.
    /// </summary>
    private static readonly string Root = Path.GetFullPath("../../../..", AppContext.BaseDirectory);
    private static readonly SKColor Blue = new(94, 186, 242), Red = new(255, 153, 115), Paper = new(255, 245, 232);

    private readonly string folder = Directory.CreateTempSubdirectory("guide").FullName;
    private readonly Dictionary<string, string> environment = [];
    private readonly FramebufferScreen screen;
    private readonly string work;

    public GuideTests()
    {
        work = Directory.CreateDirectory(Path.Combine(folder, "work")).FullName;
        // The screen is the 540 by 960 window plus the margin on both sides: 640 by 1080.
        screen = new FramebufferScreen(folder, 540 + (2 * Left), 960 + (2 * Top));
        // The space makes a shell command fail if it uses the variable without quotes.
        environment["CLIENT"] = Path.Combine(folder, "the client");
        environment["DISPLAY"] = screen.Display;
        environment["SDL_VIDEO_DRIVER"] = "x11";
        // Downloads land in the temporary folder, where the test counts them.
        environment["XDG_DATA_HOME"] = Path.Combine(folder, "data");
        // Without this Python would hold back output that goes to a pipe, and the port would not
        // be seen in time.
        environment["PYTHONUNBUFFERED"] = "1";
        // MSBuild's worker processes would otherwise outlive the build.
        environment["MSBUILDDISABLENODEREUSE"] = "1";

        // Other tests build and run in the repository meanwhile.
        Copy(new DirectoryInfo(Root), environment["CLIENT"]);
    }

    public void Dispose()
    {
        // The screen was given the folder, so it is closed before the folder is deleted.
        screen.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task TheGuideLeadsToAPublishedGameAndItsHotUpdate()
    {
        // The server comes first, so that it can take a free port in place of the guide's.
        List<GuideBlock> guide = [.. GuideBlock.Parse(File.ReadAllText(Path.Combine(Root, "docs", "own-game.md")))];
        GuideBlock serve = guide.Single(b => b.Text.StartsWith("python3"));
        using Terminal server = Start(serve.Text.Replace("8000", "0"));
        string port = "";
        // A failed match gives an empty group, so the wait goes on until the server has printed
        // its port.
        await server.Until("its port", () => (port = Regex.Match(server.Output, @"port (\d+) ").Groups[1].Value) != "");
        // The system chose the port, so the other blocks get it in place of 8000. The order of the
        // guide is kept.
        var blocks = new Queue<GuideBlock>(guide.Where(b => b != serve).Select(b => b with { Text = b.Text.Replace("8000", port) }));

        string play = await FollowToTheStart(blocks);
        using SKBitmap first = await Play(play, "Something is knocking.", Blue, "first");
        Assert.Equal(["art", "code", "fonts", "home", "sky"], Fetched(server, "1.0.0"));
        // One file for each of the five bundles fetched above.
        Assert.Equal(5, Directory.GetFiles(Path.Combine(folder, "data", "MyGame", "Bundles")).Length);
        using var engine = new PEReader(File.OpenRead(Path.Combine(work, "player", "Engine.dll")));
        // Precompiled (ReadyToRun) assemblies have this header; in plain IL assemblies its size is
        // 0.
        Assert.True(engine.PEHeaders.CorHeader!.ManagedNativeHeaderDirectory.Size > 0, "The player is not precompiled.");

        // The font has to change before the next blocks pack the update, or its bundle would not
        // be fetched again.
        HalveGlyphs(Path.Combine(work, "game/content/remote/fonts/title.ttf"));
        play = await FollowToTheStart(blocks);
        // Blocks after the second start command would never have been tried.
        Assert.Empty(blocks);
        using SKBitmap second = await Play(play, "Good morning!", Red, "second");
        // The home bundle is not fetched a second time.
        Assert.Equal(["art", "code", "fonts", "sky"], Fetched(server, "1.0.1"));
        // Half the width and half the height leave about a quarter of the ink. Half is the
        // generous limit, and at least one pixel shows that there is a title.
        Assert.InRange(TitleInk(second), 1, TitleInk(first) / 2);
        Assert.Equal((false, true), (ShowsChick(first), ShowsChick(second)));

        // The older catalog is itself unaltered, but it lies where the newer one belongs. The game
        // must refuse it and load no module.
        File.Copy(Catalog("1.0.0"), Catalog("1.0.1"), overwrite: true);
        using Terminal refused = Start(play);
        await refused.Until("three refusals", () => Regex.Count(refused.Output, "The catalog is \"main/Android/release/1.0.0/") == 3);
        Assert.DoesNotContain("Dll", refused.Output);

        string Catalog(string version) => $"{work}/release/content/main/Android/release/{version}/StreamingAssets/catalog_1.0.json";
    }

    private static void Copy(DirectoryInfo from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (FileInfo file in from.GetFiles())
        {
            file.CopyTo(Path.Combine(to, file.Name));
        }

        // Build results and hidden folders are skipped at every depth, hidden files are not.
        foreach (DirectoryInfo inner in from.GetDirectories().Where(d => d.Name is not ("artifacts" or "TestResults" or ['.', ..])))
        {
            Copy(inner, Path.Combine(to, inner.Name));
        }
    }

    /// <summary>
    /// Names come from the server's log, without the part after the hyphen. A bundle requested
    /// twice appears twice and fails the comparison.
    /// </summary>
    private static string[] Fetched(Terminal server, string version) =>
        [.. Regex.Matches(server.Output, $@"/{version}/StreamingAssets/(\w+)-\w+\.bundle").Select(m => m.Groups[1].Value).Order()];

    // Another font, made from the only one at hand: twice as many units go to its em.
    private static void HalveGlyphs(string file)
    {
        const int TableOffsetField = 8, UnitsPerEmField = 18;
        byte[] font = File.ReadAllBytes(file);
        // The table directory comes before the tables, so the first "head" is its entry there. The
        // entry holds the tag, a checksum and then the offset, four bytes each, hence 8.
        int head = BinaryPrimitives.ReadInt32BigEndian(font.AsSpan(font.AsSpan().IndexOf("head"u8) + TableOffsetField));
        Span<byte> units = font.AsSpan(head + UnitsPerEmField);
        // An em of 1000 units becomes 2000. The result must fit into 16 bits.
        BinaryPrimitives.WriteUInt16BigEndian(units, (ushort)(2 * BinaryPrimitives.ReadUInt16BigEndian(units)));
        File.WriteAllBytes(file, font);
    }

    private static int TitleInk(SKBitmap picture) => Count(picture, 140, 260, SKColor.Parse("#3b2f4a"));

    private static bool ShowsChick(SKBitmap picture) => Count(picture, 330, 630, SKColor.Parse("#fcd53f")) > 5000;

    /// <summary>
    /// Rows count from the top of the window: 140 to 260 are rows 200 to 320 of the screen. The
    /// margins at the sides are counted too.
    /// </summary>
    private static int Count(SKBitmap picture, int fromRow, int toRow, SKColor color) =>
        picture.Pixels[((Top + fromRow) * picture.Width)..((Top + toRow) * picture.Width)].Count(c => IsNear(c, color));

    /// <returns>The command that starts the game.</returns>
    private async Task<string> FollowToTheStart(Queue<GuideBlock> blocks)
    {
        // The start command is the way out. If the blocks run out first, Dequeue throws and the
        // test fails.
        while (true)
        {
            GuideBlock block = blocks.Dequeue();
            string file = Path.Combine(work, block.File);
            switch (block.Language)
            {
                // This case must stand before the general one, which would run the game as a
                // command that has to end.
                case "sh" when block.Text.StartsWith("dotnet player/"):
                    return block.Text;
                case "sh":
                    using (Terminal terminal = Start(block.Text))
                    {
                        await terminal.Succeeds();
                        Assert.DoesNotMatch(@"warning \w+:", terminal.Output);
                    }

                    break;
                case "diff":
                    // Replace does nothing when the old lines are missing, so a guide that no
                    // longer fits the file would pass unnoticed.
                    Assert.Contains(block.Lines('-'), File.ReadAllText(file));
                    File.WriteAllText(file, File.ReadAllText(file).Replace(block.Lines('-'), block.Lines('+')));
                    break;
                default:
                    WholeFile.Write(file, Encoding.UTF8.GetBytes(block.Text));
                    break;
            }
        }
    }

    /// <summary>
    /// The game is closed on return; the caller disposes the picture.
    /// </summary>
    private async Task<SKBitmap> Play(string command, string greeting, SKColor sky, string name)
    {
        using Terminal game = Start(command);
        await game.Until("the greeting", () => game.Output.Contains(greeting));

        // The launch screen has a blue sky too, but no paper at its foot. A frame may be caught half copied, hence both ends.
        await game.Until("the scene", () =>
        {
            using SKBitmap now = screen.Capture();
            return IsNear(now.GetPixel(Left + 5, Top + 5), sky) && IsNear(now.GetPixel(Left + 5, Top + 955), Paper);
        });
        // Five modules must report that they were loaded.
        Assert.Equal(5, Regex.Count(game.Output, "Dll 加载成功"));
        Assert.DoesNotMatch("Warning|Error|Exception", game.Output);

        // For people to look at.
        SKBitmap picture = screen.Capture();
        using FileStream file = File.Create(Path.Combine(Root, "artifacts", $"own-game-{name}.png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
        return picture;
    }

    private Terminal Start(string commands) => new(commands, work, environment);
}
