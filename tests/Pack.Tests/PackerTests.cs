/*
 * Runs the packer inside the test process on a small game in a temporary folder, and judges it by
 * exit code, messages and files. The constructor writes the game and packs version 1.0.0 with a
 * new key, so each test starts from one published version. The tests then run the command for
 * 1.0.1, often with a part replaced. AssertRefused covers the failures: one line of error and no
 * file changed.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Engine;

namespace Pack.Tests;

/// <summary>The packer's command line on a small game. In a command, "~" is the folder that holds everything.</summary>
public sealed class PackerTests : IDisposable
{
    private const string First = "~/game --modules ~/bin --version 1.0.0 --output ~/out --key ~/key.pem";
    /// <summary>
    /// Tests replace parts of this text. A part that doesn't occur is silently left, so the test
    /// data has to follow changes made here.
    /// </summary>
    private const string Usual = "~/game --modules ~/bin --version 1.0.1 --output ~/out --key ~/key.pem";
    /// <summary>
    /// Names the version that players are sent to.
    /// </summary>
    private const string VersionFile = "out/content/common/Android/dev.json";
    /// <summary>
    /// Tests replace "dev" and https in this text; the latter stands in both addresses.
    /// </summary>
    private const string Config = """
        { "AppVersion": "1.0.0", "BuildType": "dev", "CDNUrl": "https://cdn.example", "ResVersionUrl": "https://cdn.example/{0}/{1}" }
        """;

    private readonly string m_Folder = Directory.CreateTempSubdirectory("pack").FullName;

    /// <summary>
    /// xUnit makes a new instance for each case, so no case sees the files of another.
    /// </summary>
    public PackerTests()
    {
        Write("game/GameConfig.json", Config);
        Write("game/PlayerSettings.json", """{ "Title": "Game", "DataFolder": "Game" }""");
        Write("game/content/remote/texts/one.txt", "one");
        // A hidden file directly under remote must not stop the packer, although another loose
        // file there does.
        Write("game/content/remote/.gitkeep", "");
        foreach (string module in "Table gameprotocol GameLogicProto gamelogic GameApp".Split(' '))
        {
            // Each module has its own name as content, which is no real assembly.
            Write($"bin/{module}.dll", module);
        }

        // This also creates key.pem, which later runs must use again.
        Assert.Equal((0, ""), Run($"{First} --new-key"));
    }

    public void Dispose() => Directory.Delete(m_Folder, recursive: true);

    [Fact]
    public void EarlierVersionsAndOtherPeoplesFilesStayAndNothingPilesUp()
    {
        Write("out/app/notes.txt", "mine");
        // The name has the form of a packed bundle, with twelve hex digits, yet the file must
        // stay.
        Write("out/content/Android/dev/1.0.1/StreamingAssets/mine-000000000000.bundle", "mine");
        Write("out/content/mine.part", "mine");
        // Leftovers are told by a GUID as their name: these two go, while mine.part stays.
        Write($"out/app/{Guid.NewGuid():N}.part", "left by an interrupted run");
        Write($"out/content/Android/dev/1.0.2/StreamingAssets/{Guid.NewGuid():N}.part", "left by an interrupted run");
        // The second round replaces the same version with other content, so bundles of the first
        // would pile up if they were not removed.
        foreach (string text in new[] { "two", "three" })
        {
            Write("game/content/remote/texts/one.txt", text);
            Write("game/content/packaged/first/one.txt", text);
            Assert.Equal((0, ""), Run($"{Usual} --replace"));
        }

        // The hashes are cut from the names, since they depend on the content. Two texts bundles
        // in one version would still show as two equal lines.
        Assert.Equal(
            """
            app/GameConfig.json
            app/PlayerSettings.json
            app/catalog-key.pem
            app/catalog.json
            app/first.bundle
            app/notes.txt
            content/Android/dev/1.0.0/StreamingAssets/catalog_1.0.json
            content/Android/dev/1.0.0/StreamingAssets/code.bundle
            content/Android/dev/1.0.0/StreamingAssets/texts.bundle
            content/Android/dev/1.0.1/StreamingAssets/catalog_1.0.json
            content/Android/dev/1.0.1/StreamingAssets/code.bundle
            content/Android/dev/1.0.1/StreamingAssets/mine.bundle
            content/Android/dev/1.0.1/StreamingAssets/texts.bundle
            content/common/Android/dev.json
            content/mine.part
            """,
            string.Join('\n', Files("out").Select(f => Regex.Replace(Path.GetRelativePath(At("out"), f), "-[0-9a-f]{12}", ""))));
        Assert.Equal("""{"cdnVersion":"1.0.1"}""", File.ReadAllText(At(VersionFile)));
        // In ordinal order the last catalog is the one of 1.0.1.
        Assert.Contains("\"id\": \"/Android/dev/1.0.1/", File.ReadAllText(Files("out").Last(f => f.EndsWith("catalog_1.0.json"))));
        // The modules are the same in both versions, so their bundle has the same name, hash
        // included.
        Assert.Single(Files("out").Select(Path.GetFileName).Where(f => f!.StartsWith("code-")).Distinct());
        // On Unix the key is readable and writable for its owner alone. Windows has no such modes,
        // and the call would throw there.
        Assert.True(OperatingSystem.IsWindows() || File.GetUnixFileMode(At("key.pem")) == (UnixFileMode.UserRead | UnixFileMode.UserWrite));
    }

    /// <summary>
    /// The first text is replaced by the second in the usual command; the third must be in the
    /// error. An empty text in place of the key leaves a space at the end, which becomes an empty
    /// argument. Version 1.0 counts as below 1.0.0.
    /// </summary>
    [Theory]
    [InlineData("~/out", "~/game", "overlaps")]
    [InlineData("~/out", "~/game/out", "overlaps")]
    [InlineData("~/out", "~", "overlaps")]
    [InlineData("~/out", "~/link/out", "overlaps")]
    [InlineData("~/out", "~/made/remote/texts/out --content ~/made", "overlaps the content folder")]
    [InlineData("1.0.1", "1.0.0", "Version 1.0.0 is in")]
    [InlineData("1.0.1", "0.9", "below the \"AppVersion\" 1.0.0")]
    [InlineData("1.0.1", "1.0", "below")]
    [InlineData("1.0.1", "1.0/../2", "no version number")]
    [InlineData("--version 1.0.1 ", "", "'--version' is required")]
    [InlineData("~/bin", "~/nowhere", "nowhere")]
    [InlineData("~/key.pem", "", "empty")]
    [InlineData("~/key.pem", "~/lost.pem", "There is no key")]
    [InlineData("~/key.pem", "~/key.pem --new-key", "is there already")]
    [InlineData("~/key.pem", "~/new.pem --new-key", "packed with another key")]
    [InlineData("~/key.pem", "~/other.pem", "packed with another key")]
    [InlineData("~/key.pem", "~/public.pem", "no private ECDSA key")]
    [InlineData("~/key.pem", "~/out/content/key.pem --new-key", "files that players get")]
    [InlineData("~/key.pem", "~/key.pem --content ~/linked", "two.txt leads to the key")]
    public void AWrongCommandChangesNothing(string usual, string instead, string line)
    {
        using var other = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        // A valid key, but not the one that packed 1.0.0. The next file has just its public half.
        Write("other.pem", other.ExportPkcs8PrivateKeyPem());
        Write("public.pem", other.ExportSubjectPublicKeyInfoPem());
        // Through this link ~/link/out lies inside the game, which the path alone doesn't show.
        Directory.CreateSymbolicLink(At("link"), "game");
        Directory.CreateDirectory(At("made"));
        Directory.CreateDirectory(At("linked/remote/texts"));
        // Packed as content, this link would hand the private key to players.
        File.CreateSymbolicLink(At("linked/remote/texts/two.txt"), At("key.pem"));
        AssertRefused(Usual.Replace(usual, instead), line);
    }

    [Theory]
    [InlineData("bin/gamelogic.dll", null, "no module gamelogic.dll")]
    [InlineData("bin/Sixth.dll", "", "Sixth.dll would be dropped")]
    [InlineData("game/PlayerSettings.json", null, "There is no")]
    [InlineData("game/PlayerSettings.json", """{ "Title": "Game" }""", "\"DataFolder\" in")]
    [InlineData("game/GameConfig.json", "{", "is no JSON")]
    [InlineData("game/content/remote/loose.txt", "", "loose.txt would be dropped")]
    [InlineData("game/content/remoet/texts/two.txt", "", "two.txt would be dropped")]
    [InlineData("game/Content/remote/texts/two.txt", "", "Content would be dropped")]
    [InlineData("game/content/remote/more/one.txt", "", "has the key \"one.txt\" too")]
    [InlineData("game/content/remote/a#b/two.txt", "", "needs a name")]
    [InlineData(VersionFile, """{ "mine": 1 }""", "\"cdnVersion\" in")]
    [InlineData("out/app/catalog.json", "[]", "in the way")]
    [InlineData("out/app/catalog.json", null, "GameConfig.json is in the way")]
    public void AWrongFileChangesNothing(string file, string? content, string line)
    {
        Write(file, content ?? "");
        // Null means that the file is missing, an empty text that it is there and empty.
        if (content == null)
        {
            File.Delete(At(file));
        }

        AssertRefused(Usual, line);
    }

    [Theory]
    [InlineData("\"dev\"", "\"\"", "is missing")]
    [InlineData("\"dev\"", "3", "must be a text")]
    [InlineData("\"dev\"", "\"..\"", "can't name a folder")]
    [InlineData("\"dev\"", "\"dev\", \"Branch\": \"../../game\"", "can't name a folder")]
    [InlineData("\"dev\"", "\"dev\", \"Branch\": \"other\"", "no version of this \"Branch\"")]
    [InlineData("https", "http", "no https address")]
    public void AWrongSettingChangesNothing(string usual, string instead, string line)
    {
        // A replacement can also add a setting, as "Branch" behind "dev".
        Write("game/GameConfig.json", Config.Replace(usual, instead));
        AssertRefused(Usual, line);
    }

    [Fact]
    public void AnotherKeyIsRefusedAlsoAfterTheAppHasMovedIntoThePlayer()
    {
        using var other = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        Write("other.pem", other.ExportPkcs8PrivateKeyPem());
        // The app folder with its catalog-key.pem is no longer in the output, and still another
        // key must be noticed.
        Directory.Move(At("out/app"), At("player"));
        AssertRefused(Usual.Replace("key.pem", "other.pem"), "packed with another key");
        AssertRefused(Usual.Replace("key.pem", "new.pem --new-key"), "packed with another key");
        // The refusals have not spoilt anything: the right key still packs.
        Assert.Equal((0, ""), Run(Usual));
    }

    [Fact]
    public void PlayersAreNotSentToAVersionThatCouldNotBeWritten()
    {
        // The version's folder can't be created. As AssertRefused compares the files, the version
        // file must still name 1.0.0 afterwards.
        Write("out/content/Android/dev/1.0.1", "a file in the folder's place");
        AssertRefused(Usual, "1.0.1");
    }

    /// <summary>
    /// Version 1.0.1 is packed first. An older version is refused even with unchanged content, as
    /// in the second case. In the last case players were sent back to 1.0.0, but 1.0.1 may not get
    /// other content.
    /// </summary>
    [Theory]
    [InlineData("1.0.1", First, "changed")]
    [InlineData("1.0.1", First, "one")]
    [InlineData("1.0.1", Usual, "changed")]
    [InlineData("1.0.0", Usual, "changed")]
    public void AVersionThatIsOutOrWasTakenBackIsNotPackedAgain(string served, string command, string text)
    {
        Assert.Equal((0, ""), Run(Usual));
        Write(VersionFile, $$"""{"cdnVersion":"{{served}}"}""");
        Write("game/content/remote/texts/one.txt", text);
        AssertRefused(command, "raise --version");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnInterruptedRunCanBeRepeated(bool hadWrittenTheCatalog)
    {
        string before = File.ReadAllText(At(VersionFile));
        Write("game/content/remote/texts/one.txt", "two");
        Assert.Equal((0, ""), Run(Usual));
        string[] whole = [.. Files("out")];
        // With the old version file back, the output looks as if the run had stopped just before
        // its last step; without the catalog, one step earlier.
        Write(VersionFile, before);
        if (!hadWrittenTheCatalog)
        {
            File.Delete(At("out/content/Android/dev/1.0.1/StreamingAssets/catalog_1.0.json"));
        }

        // The content is the same as before, so the version may be packed again, unlike one whose
        // content has changed.
        Assert.Equal((0, ""), Run(Usual));
        // The names are compared, which include the hashes of the bundles.
        Assert.Equal(whole, Files("out"));
        Assert.Contains("1.0.1", File.ReadAllText(At(VersionFile)));
    }

    [Fact]
    public void HiddenFilesAreLeftOutAndNamed()
    {
        // The folder .git holds two files but is named once, as a whole.
        foreach (string file in new[] { ".env", ".git/HEAD", ".git/refs/main", "deep/two.txt" })
        {
            Write($"game/content/remote/texts/{file}", "text");
        }

        var output = new StringWriter();
        Assert.Equal((0, ""), Run(Usual, output));
        // The cut drops the packer's last line and the empty text behind the final line break.
        Assert.Equal(
            new[] { ".env", ".git" }.Select(name => $"{At("game/content/remote/texts")}/{name} is hidden and was left out."),
            output.ToString().Split('\n')[..^2]);
        string catalog = File.ReadAllText(At("out/content/Android/dev/1.0.1/StreamingAssets/catalog_1.0.json"));
        // The key is the path below the bundle's folder, with "/" between its parts.
        Assert.Contains("\"deep/two.txt\"", catalog);
        Assert.DoesNotMatch(@"\.env|\.git", catalog);
    }

    [Fact]
    public void WhatABuildHasMadeIsPackedWithTheGamesOwnContent()
    {
        // A content folder that doesn't exist is refused, not taken as empty.
        AssertRefused($"{Usual} --content ~/made", "There is no folder");
        Write("made/remote/texts/two.txt", "two");
        Assert.Equal((0, ""), Run($"{Usual} --content ~/made"));
        string catalog = File.ReadAllText(At("out/content/Android/dev/1.0.1/StreamingAssets/catalog_1.0.json"));
        // Both files go into texts: the second folder adds to the game's content and doesn't
        // replace it.
        Assert.Contains("one.txt", catalog);
        Assert.Contains("two.txt", catalog);
    }

    [Fact]
    public void HelpNeedsNoOtherArgument()
    {
        var help = new StringWriter();
        // Help goes to the output, not to the errors, and succeeds without a game folder.
        Assert.Equal(0, Packer.Program.Run(["--help"], help, TextWriter.Null));
        Assert.Contains("--new-key", help.ToString());
    }

    private void AssertRefused(string command, string line)
    {
        string[] before = Snapshot();
        (int code, string errors) = Run(command);
        Assert.Equal(1, code);
        // The error must be a single line, so a stack trace fails here.
        Assert.Contains(line, Assert.Single(errors.TrimEnd().Split('\n')));
        Assert.Equal(before, Snapshot());

        // Path and hash together reveal files that were added, removed, renamed or changed. Empty
        // folders don't show.
        string[] Snapshot() => [.. Files("").Select(f => $"{f} {Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(f)))}")];
    }

    private (int Code, string Errors) Run(string command, TextWriter? output = null)
    {
        var errors = new StringWriter();
        // The command is split before "~" is replaced, so a space in the temporary path does no
        // harm. An argument itself can't contain one.
        int code = Packer.Program.Run([.. command.Split(' ').Select(a => a.Replace("~", m_Folder))], output ?? TextWriter.Null, errors);
        return (code, errors.ToString());
    }

    /// <summary>
    /// Ordinal order is the same in every culture, which the expected lists rely on. An empty path
    /// means the whole folder.
    /// </summary>
    private IEnumerable<string> Files(string path) =>
        Directory.GetFiles(At(path), "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal);

    private string At(string path) => Path.Combine(m_Folder, path);

    /// <summary>
    /// Missing folders are created on the way; the constructor relies on that.
    /// </summary>
    private void Write(string path, string text) => WholeFile.Write(At(path), Encoding.UTF8.GetBytes(text));
}
