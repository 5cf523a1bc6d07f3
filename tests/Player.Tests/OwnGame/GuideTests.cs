/*
 * Works through a guide's fenced blocks in a temporary folder, up to a published game and then a
 * hot update of it. The block that starts the server runs first, and the port it reports is
 * written into the other blocks, which form a queue. FollowToTheStart takes blocks off that queue
 * up to a command that starts the game, and Play runs this command and checks the log and the
 * picture. The second half goes on with the same queue, folder and server, so it depends on what
 * the first half left behind.
 */
using System.Buffers.Binary;
using System.Reflection.PortableExecutable;
using System.Text;
using System.Text.RegularExpressions;
using Engine;
using SkiaSharp;

namespace Player.Tests.OwnGame;

/// <summary>Does what <c>docs/own-game.md</c> says, block by block, and looks at the screen where it starts the game.</summary>
public sealed class GuideTests : IDisposable
{
    private const string Blue = "#5ebaf2", Red = "#ff9973", Paper = "#fff5e8";

    private readonly Desk m_Desk = new();
    private readonly string m_Work;

    public GuideTests()
    {
        m_Work = Directory.CreateDirectory(Path.Combine(m_Desk.Folder, "work")).FullName;
        m_Desk.Environment["CLIENT"] = Path.Combine(m_Desk.Folder, "the client");
        m_Desk.Environment["PYTHONUNBUFFERED"] = "1";
        m_Desk.Environment["MSBUILDDISABLENODEREUSE"] = "1";

        // Other tests build and run in the repository meanwhile.
        Copy(new DirectoryInfo(Desk.Repository), m_Desk.Environment["CLIENT"]);
    }

    public void Dispose() => m_Desk.Dispose();

    [Fact]
    public async Task TheGuideLeadsToAPublishedGameAndItsHotUpdate()
    {
        // The server comes first, so that it can take a free port in place of the guide's.
        List<GuideBlock> guide = [.. GuideBlock.Parse(File.ReadAllText(Path.Combine(Desk.Repository, "docs", "own-game.md")))];
        GuideBlock serve = guide.Single(b => b.Text.StartsWith("python3"));
        using Terminal server = Start(serve.Text.Replace("8000", "0"));
        string port = "";
        // The condition also stores the port: while the line is not printed yet, the failed match
        // gives an empty group, and the wait goes on.
        await server.Until("its port", () => (port = Regex.Match(server.Output, @"port (\d+) ").Groups[1].Value) != "");
        var blocks = new Queue<GuideBlock>(guide.Where(b => b != serve).Select(b => b with { Text = b.Text.Replace("8000", port) }));

        string play = await FollowToTheStart(blocks);
        using SKBitmap first = await Play(play, "Something is knocking.", Blue, "first");
        Assert.Equal(["art", "code", "fonts", "home", "sky"], Fetched(server, "1.0.0"));
        Assert.Equal(5, Directory.GetFiles(Path.Combine(m_Desk.DataFolder, "MyGame", "Bundles")).Length);
        using var engine = new PEReader(File.OpenRead(Path.Combine(m_Work, "player", "Engine.dll")));
        // This directory is filled in for ReadyToRun images and has size zero in an assembly of
        // plain IL.
        Assert.True(engine.PEHeaders.CorHeader!.ManagedNativeHeaderDirectory.Size > 0, "The player is not precompiled.");

        // Changes the font between the two releases, so that the second title shows whether the
        // updated file reached the player.
        HalveGlyphs(Path.Combine(m_Work, "game/content/remote/fonts/title.ttf"));
        play = await FollowToTheStart(blocks);
        Assert.Empty(blocks);
        using SKBitmap second = await Play(play, "Good morning!", Red, "second");
        // The server's log keeps both runs apart by the version in the path. No "home" here: the
        // update fetches four of the five bundles.
        Assert.Equal(["art", "code", "fonts", "sky"], Fetched(server, "1.0.1"));
        // Glyphs of half the width and height cover about a quarter of the area, so at most half
        // the ink leaves room for another greeting and for soft edges. The lower bound of 1
        // demands that a title is drawn at all.
        Assert.InRange(TitleInk(second), 1, TitleInk(first) / 2);
        Assert.Equal((false, true), (ShowsChick(first), ShowsChick(second)));

        // Puts the old catalog in the new version's place, so the one served for 1.0.1 names 1.0.0
        // in its paths. The game has to refuse it three times and load no code.
        File.Copy(Catalog("1.0.0"), Catalog("1.0.1"), overwrite: true);
        using Terminal refused = Start(play);
        await refused.Until("three refusals", () => Regex.Count(refused.Output, "The catalog is \"main/Android/release/1.0.0/") == 3);
        Assert.DoesNotContain("Dll", refused.Output);

        string Catalog(string version) => $"{m_Work}/release/content/main/Android/release/{version}/StreamingAssets/catalog_1.0.json";
    }

    private static void Copy(DirectoryInfo from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (FileInfo file in from.GetFiles())
        {
            file.CopyTo(Path.Combine(to, file.Name));
        }

        // The list pattern leaves out names that begin with a dot, such as .git. Without the
        // filter, build output would be copied too.
        foreach (DirectoryInfo inner in from.GetDirectories().Where(d => d.Name is not ("artifacts" or "TestResults" or ['.', ..])))
        {
            Copy(inner, Path.Combine(to, inner.Name));
        }
    }

    /// <summary>
    /// Sorted, as the order of downloads may vary, but with duplicates kept: a bundle fetched twice
    /// would fail the comparison.
    /// </summary>
    private static string[] Fetched(Terminal server, string version) =>
        [.. Regex.Matches(server.Output, $@"/{version}/StreamingAssets/(\w+)-\w+\.bundle").Select(m => m.Groups[1].Value).Order()];

    // Another font, made from the only one at hand: twice as many units go to its em.
    private static void HalveGlyphs(string file)
    {
        const int TableOffsetField = 8, UnitsPerEmField = 18;
        byte[] font = File.ReadAllBytes(file);
        // The font's table directory stands at its front, so the first "head" is that table's
        // record: a tag of 4 bytes, a checksum of 4, then the offset. The numbers are big-endian;
        // 1000 units per em would become 2000.
        int head = BinaryPrimitives.ReadInt32BigEndian(font.AsSpan(font.AsSpan().IndexOf("head"u8) + TableOffsetField));
        Span<byte> units = font.AsSpan(head + UnitsPerEmField);
        BinaryPrimitives.WriteUInt16BigEndian(units, (ushort)(2 * BinaryPrimitives.ReadUInt16BigEndian(units)));
        File.WriteAllBytes(file, font);
    }

    private static int TitleInk(SKBitmap picture) => Desk.Count(picture, 140, 260, "#3b2f4a");

    /// <summary>
    /// The rows from 330 to 629 hold 300 × 540 = 162,000 pixels, of which more than 5000 must have
    /// the colour.
    /// </summary>
    private static bool ShowsChick(SKBitmap picture) => Desk.Count(picture, 330, 630, "#fcd53f") > 5000;

    /// <returns>The command that starts the game.</returns>
    private async Task<string> FollowToTheStart(Queue<GuideBlock> blocks)
    {
        // Only a start command ends the loop. If the queue runs out before one, Dequeue throws and
        // the test fails.
        while (true)
        {
            GuideBlock block = blocks.Dequeue();
            string file = Path.Combine(m_Work, block.File);
            switch (block.Language)
            {
                // Has to stand before the plain "sh" case, which would run the game here and wait
                // for its end.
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
                    // Replace changes nothing when the old text is absent, so a guide that no
                    // longer fits its files has to be caught first. The removed lines must stand
                    // together in the file, as they are searched for as one text.
                    Assert.Contains(block.Lines('-'), File.ReadAllText(file));
                    File.WriteAllText(file, File.ReadAllText(file).Replace(block.Lines('-'), block.Lines('+')));
                    break;
                default:
                    WholeFile.Write(file, Encoding.UTF8.GetBytes(block.Text));
                    break;
            }
        }
    }

    private async Task<SKBitmap> Play(string command, string greeting, string sky, string name)
    {
        using Terminal game = Start(command);
        await game.Until("the greeting", () => game.Output.Contains(greeting));

        // The launch screen has a blue sky too, but no paper at its foot. A frame may be caught half copied, hence both ends.
        await m_Desk.See(game, $"own-game-{name}", new Spot(5, 5, sky), new Spot(5, 955, Paper));
        Assert.Equal(5, Regex.Count(game.Output, "Dll 加载成功"));
        Assert.DoesNotMatch("Warning|Error|Exception", game.Output);
        // The picture outlives the game, which ends with this method; the caller disposes of it.
        return m_Desk.Look();
    }

    private Terminal Start(string commands) => m_Desk.Run(commands, m_Work);
}
