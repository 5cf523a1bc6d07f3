/*
 * Loads the real launch scene against a local server and checks the requests, the log and the
 * progress text. The constructor resets static state, starts the server, writes a configuration
 * that points to it, and packs five modules into a signed catalog. A test then changes the
 * failures, the version answer, the packed content or GameConfig.Instance before it calls Run. Run
 * turns the loop until the game starts or the failure text appears; meanwhile Answer and Note
 * append to one transcript, and the final screen text becomes its last line.
 */
using System.Reflection;
using System.Security.Cryptography;
using System.Text.RegularExpressions;
using DevServer;
using Engine;
using Engine.Assets;
using Engine.Java;
using Engine.Ui;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;

namespace App.Tests.Launch;

/// <summary>
/// The whole start on the real launch screen, against a server that behaves as each case says. A case's transcript holds
/// the requests, the log, and before each line what the screen showed then.
/// </summary>
public sealed partial class StartupTests : IDisposable
{
    private const string Failed = "资源加载失败，请检查网络连接";

    private readonly string m_Folder = Directory.CreateTempSubdirectory("startup").FullName;
    private readonly ECDsa m_Key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
    /// <summary>
    /// How many requests of a kind are still to fail. A kind is the first part of the path, such as
    /// "/version" or "/cdn", but "bundle" for a path that ends so; "damaged bundle" spoils the
    /// content instead of refusing it.
    /// </summary>
    private readonly Dictionary<string, int> m_Failures = [];
    /// <summary>
    /// Requests are kept here with their time stamps and hashes, which the transcript masks.
    /// </summary>
    private readonly List<string> m_Requests = [];
    private readonly List<string> m_Transcript = [];
    private readonly LocalServer m_Server;
    private readonly GameLoop m_Loop;
    private string m_Version = """{"cdnVersion":"1.2.0"}""";
    /// <summary>
    /// Goes into the name the catalog is signed under, so it must equal the Branch of the
    /// configuration; see the test with an empty branch.
    /// </summary>
    private string m_Branch = "main";
    /// <summary>
    /// Taken on the thread that creates the test, which is also the one that turns the loop.
    /// </summary>
    private readonly int m_MainThread = Environment.CurrentManagedThreadId;

    public StartupTests()
    {
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(AnsweringHelper));
        AnsweringHelper.InitResult = QXSDKHelper.QXSDKConst.RET_OK;
        // The flag is static and outlasts a test. Left set, it would make the launcher of the next
        // case a second one, which removes itself.
        typeof(Launcher).GetField("s_IsStarted", BindingFlags.Static | BindingFlags.NonPublic)!.SetValue(null, false);
        AppFacts.DataFolder = Path.Combine(m_Folder, "data");
        // The server must run before the configuration is written, because its address goes into
        // that file.
        m_Server = LocalServer.StartAsync(more: endpoints => endpoints.MapGet("{**path}", Answer)).GetAwaiter().GetResult();

        string resources = Directory.CreateDirectory(Path.Combine(m_Folder, "resources")).FullName;
        // The app gets only the public half; PackFiles signs with the private half of the same
        // key.
        File.WriteAllText(Path.Combine(resources, AssetCatalogs.SigningKeyFile), m_Key.ExportSubjectPublicKeyInfoPem());
        // With two dollar signs only double braces are filled in here, so {0}, {1} and {2} stay
        // for the app. The version 1.1.9 is older than the server's 1.2.0, so the server's is used
        // by default.
        File.WriteAllText(Path.Combine(resources, "GameConfig.json"), $$"""
            { "AppVersion": "1.1.9", "Branch": "main", "BuildType": "dev", "CDNUrl": "{{m_Server.Address}}/cdn",
              "ResVersionUrl": "{{m_Server.Address}}/version/{0}/{1}.json?timestamp={2}" }
            """);
        Resources.AddFolder(resources);
        Pack("Table", "gameprotocol", "GameLogicProto", "gamelogic", "GameApp");

        m_Loop = new GameLoop();
        // Attached only after the loop exists, so what its creation logs stays out of the
        // transcript.
        EngineConsole.Written += Note;
    }

    public void Dispose()
    {
        EngineConsole.Written -= Note;
        // The configuration holds the address of this case's server, so it must not live on into
        // the next case.
        GameConfig.Instance?.Destroy();
        m_Loop.Dispose();
        m_Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(m_Folder, recursive: true);
    }

    /// <summary>
    /// Each log line starts with the progress shown at that moment, and "#" stands for a masked
    /// stamp or hash. One bundle request serves five modules, as they are packed together. The last
    /// line is the screen one frame after the end.
    /// </summary>
    [Fact]
    public void StartsTheGame() => Run("""
        GET /version/Android/dev.json?timestamp=#
        10% Info ResVersion: 1.2.0
        10% Info catlogPath=/cdn/main/Android/dev/1.2.0/StreamingAssets/catalog_1.0.json
        GET /cdn/main/Android/dev/1.2.0/StreamingAssets/catalog_1.0.json?t=#
        10% Info 热更 catalog 生效, locator: HotUpdateResourceLocator
        GET /cdn/main/Android/dev/1.2.0/StreamingAssets/code#.bundle
        10% Info Dll 加载成功：Table
        10% Info Dll 加载成功：gameprotocol
        20% Info Dll 加载成功：GameLogicProto
        30% Info Dll 加载成功：gamelogic
        40% Info Dll 加载成功：GameApp
        50% Info the game has started
        50%
        """);

    [Fact]
    public void AFailedInitialisationOfTheSdkChangesNothing()
    {
        AnsweringHelper.InitResult = QXSDKHelper.QXSDKConst.RET_FAIL;
        RunToGame();
    }

    [Fact]
    public void ALostAnswerOfTheSdkIsWaitedForOnlyAWhile()
    {
        // With no result set, the helper never calls back. The warning is the first line of the
        // transcript, so even the version is asked for only after the wait.
        AnsweringHelper.InitResult = null;
        RunToGame();
        Assert.StartsWith("10% Warning The publisher's SDK didn't answer", m_Transcript[0]);
    }

    [Fact]
    public void ThreeFailedVersionsEndTheStart()
    {
        // Three is the number of attempts, so none is left to succeed.
        m_Failures["/version"] = 3;
        Run($"""
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 1/3): HTTP 503 Service Unavailable
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 2/3): HTTP 503 Service Unavailable
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 3/3): HTTP 503 Service Unavailable
            {Failed}
            """);
        // Requests are compared with their time stamps, so the attempts for a version share one
        // address. Those for a catalog differ, as the next test shows.
        Assert.Single(m_Requests.Distinct());
    }

    [Fact]
    public void TwoFailedCatalogsAreTriedAgain()
    {
        // Hits only the catalog here, since bundle requests are counted under a kind of their own.
        m_Failures["/cdn"] = 2;
        RunToGame();
        string[] attempts = [.. m_Requests.Where(r => r.Contains("catalog"))];
        Assert.Equal(3, attempts.Distinct().Count());
        Assert.Equal(2, m_Transcript.Count(l => l.StartsWith("10% Error 热更 catalog 加载失败: url=")));
    }

    [Fact]
    public void AnEmptyBranchIsAnEmptyPartOfTheAddress()
    {
        // Both branches change together, and the catalog is packed again because the constructor's
        // was signed under "main". The empty part leaves two slashes in a row in the address.
        GameConfig.Instance!.Branch = m_Branch = "";
        Pack("GameApp");
        RunToGame();
        Assert.StartsWith("/cdn//Android/dev/1.2.0/StreamingAssets/code-", m_Requests[^1]);
    }

    [Fact]
    public void ABusyServerCostsNoModule()
    {
        m_Failures["bundle"] = 1;
        RunToGame();
        Assert.Equal(5, m_Transcript.Count(l => l.Contains("Dll 加载成功")));
    }

    /// <summary>
    /// A refused bundle is asked for three times before the start fails. A damaged one fails at
    /// once: a second request would have got the sound file.
    /// </summary>
    [Theory]
    [InlineData("bundle", 3)]
    [InlineData("damaged bundle", 1)]
    public void AModuleThatIsLostOnTheLineEndsTheStart(string failure, int times)
    {
        m_Failures[failure] = times;
        Run();
        Assert.Equal([$"{Failed} Exception IOException: The module Table can't be fetched.", Failed], m_Transcript[^2..]);
    }

    /// <summary>
    /// Without the game logic there is only a warning and the game still starts; without GameApp
    /// the start fails.
    /// </summary>
    [Theory]
    [InlineData("the game logic", "Table gameprotocol GameLogicProto GameApp", "30% Warning Dll 加载失败：gamelogic", "50%")]
    [InlineData("the game itself", "Table gameprotocol GameLogicProto gamelogic", "50% Error GameApp.dll 加载失败", Failed)]
    public void AMissingModuleIsPassedOver(string what, string modules, string line, string end)
    {
        Pack(modules.Split(' '));
        Run();
        // The error may be logged before or after the screen changes to the failure text, so
        // either prefix will do.
        Assert.True(
            m_Transcript.Contains(line) || m_Transcript.Contains(line.Replace("50%", Failed)),
            $"{what}: {string.Join('\n', m_Transcript)}");
        Assert.Equal(end, m_Transcript[^1]);
    }

    [Theory]
    [InlineData("no main type", "GameApp.Other", "x", "Error GameApp.dll 中没有 GameMain")]
    [InlineData("a main type that fails", "GameApp.GameMain", null, "Exception NotImplementedException")]
    public void AGameThatCannotStartIsReported(string what, string mainType, string? line, string log)
    {
        // Packs GameApp alone. The other modules are then missing, which gives warnings but
        // doesn't keep the start from reaching the main type.
        Pack("GameApp", TestModules.Make("GameApp", mainType, line));
        Run();
        Assert.True(m_Transcript[^2].Contains(log), $"{what}: {m_Transcript[^2]}");
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Theory]
    [InlineData("""{"cdnVersion":"1.2.0/../../evil"}""", "is no version number")]
    [InlineData("""{"cdnVersion":"1"}""", "Version")]
    [InlineData("""{"version":"1.2.0"}""", "no \"cdnVersion\"")]
    [InlineData("""["1.2.0"]""", "no \"cdnVersion\"")]
    [InlineData("""{"cdnVersion":null}""", "ResVersion: ")]
    public void ABadVersionReachesNoAddress(string answer, string log)
    {
        m_Version = answer;
        Run();
        Assert.Contains(log, m_Transcript[^2]);
        Assert.Equal(Failed, m_Transcript[^1]);
        // The one request is that for the version, so a bad answer leads neither to another
        // attempt nor to a catalog address.
        Assert.Single(m_Requests);
    }

    [Fact]
    public void AVersionThatAnybodyCouldForgeIsNotAskedFor()
    {
        GameConfig.Instance!.ResVersionUrl = "http://config.example/{0}/{1}.json?timestamp={2}";
        Run();
        Assert.Contains("no https address", m_Transcript[^2]);
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NoRedirectLeadsToPlainHttp(bool ofVersion)
    {
        (ofVersion ? ref GameConfig.Instance!.ResVersionUrl : ref GameConfig.Instance!.CDNUrl) = $"{m_Server.Address}/moved/away";
        // Answer redirects any path under /moved to plain http, so one address serves both cases:
        // as the version's it is asked for directly, as the CDN's it is the front of the
        // catalog's.
        Run();
        Assert.Contains("not followed to http://config.example/", m_Transcript[^2]);
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Fact]
    public void ATamperedBundleNeverRuns()
    {
        string bundle = Directory.GetFiles(Path.Combine(m_Folder, "content"), "*.bundle").Single();
        byte[] content = File.ReadAllBytes(bundle);
        // Flips one bit in the middle and keeps the length, so only a check of the content can
        // notice. The catalog was written before and still describes the untouched bundle.
        content[content.Length / 2] ^= 1;
        File.WriteAllBytes(bundle, content);
        Run();
        Assert.Contains(m_Transcript, l => l.Contains("is not the bundle that the catalog names"));
        Assert.DoesNotContain(m_Transcript, l => l.Contains("Dll 加载成功") || l.Contains("started"));
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Fact]
    public void AnUnsignedCatalogIsNotUsed()
    {
        // Replaces the catalog that the constructor signed, under the same file name, so the
        // server hands out this one.
        new CatalogPacker("unsigned").Write(Path.Combine(m_Folder, "content", "catalog_1.0.json"), key: null);
        Run();
        // A refused catalog counts as a failed attempt, hence three messages.
        Assert.Equal(3, m_Transcript.Count(l => l.Contains("The catalog is not signed.")));
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Fact]
    public void ACatalogOfAnotherVersionIsNotUsed()
    {
        // Answer looks only at the file name, so the catalog signed for 1.2.0 is served under the
        // address of 1.2.1. Its signature is good, but the name it was signed under doesn't match.
        m_Version = """{"cdnVersion":"1.2.1"}""";
        Run();
        Assert.Equal(3, m_Transcript.Count(l => l.Contains("The catalog is \"main/Android/dev/1.2.0/")));
        Assert.Equal(Failed, m_Transcript[^1]);
    }

    [Fact]
    public void ACacheThatCantBeCleanedOrWrittenStopsNothing()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Needs a folder whose files nobody can delete.");
        // The cache folder becomes a link into the proc file system, where files can be neither
        // deleted nor created.
        Directory.CreateSymbolicLink(Path.Combine(m_Folder, "data", "Bundles"), "/proc/self/fdinfo");
        RunToGame();
        Assert.Contains("10% Warning Packfile 缓存清理失败: ", m_Transcript);
    }

    /// <summary>
    /// The server offers 1.2.0. An app of version 1.3 keeps its own, while 1.2 without a third part
    /// gives way to the server's.
    /// </summary>
    [Theory]
    [InlineData("1.3", "1.3")]
    [InlineData("1.2", "1.2.0")]
    public void TheNewerVersionIsTaken(string appVersion, string chosen)
    {
        GameConfig.Instance!.AppVersion = appVersion;
        // The catalog fails on all attempts, so the start ends soon after the choice and the last
        // request still shows the chosen version.
        m_Failures["/cdn"] = 3;
        Run();
        Assert.Equal(chosen, GameConfig.Instance.GameResVersion);
        Assert.Contains($"/Android/dev/{chosen}/StreamingAssets/", m_Requests[^1]);
    }

    [Fact]
    public void ASecondLauncherRemovesItself()
    {
        RunToGame();
        IReadOnlyList<SceneObject> objects = SceneFile.Parse("""
            { "objects": [ { "name": "second", "components": [ { "type": "Launcher", "m_StaticNode": "companion" } ] },
                           { "name": "companion" } ] }
            """, "test").Build(m_Loop.World);
        // An unchanged count after a frame shows that the second launcher asked for nothing. Its
        // static node must go with it.
        int before = m_Requests.Count;
        m_Loop.RunFrame(0.1f);
        Assert.All(objects, o => Assert.True(o.IsDestroyed));
        Assert.Equal(before, m_Requests.Count);
    }

    private void RunToGame()
    {
        Run();
        Assert.Equal(["50% Info the game has started", "50%"], m_Transcript[^2..]);
    }

    private void Run(string? expected = null)
    {
        Task load = m_Loop.World.LoadScene("launch");
        // Three things end the wait: a scene that can't load, the failure text, and the line that
        // the packed GameApp logs.
        m_Loop.RunUntil(() => load.IsFaulted || Screen() == Failed || m_Transcript.Exists(l => l.EndsWith("the game has started")));
        // Throws what made the loading fail, so the test reports that and not a missing line.
        load.GetAwaiter().GetResult();
        // One more frame lets the screen catch up with the last log line before its text is taken.
        m_Loop.RunFrame(0.1f);
        m_Transcript.Add(Screen());
        if (expected != null)
        {
            // The line ends of a raw literal are those of the source file, so they are made equal
            // first.
            Assert.Equal(expected.ReplaceLineEndings("\n"), string.Join('\n', m_Transcript));
        }
    }

    /// <summary>
    /// Leaves only the percentage, such as "10%", or the whole failure text; empty while there is
    /// no launch screen.
    /// </summary>
    private string Screen() =>
        m_Loop.World.Find("Launch Screen/Card/Progress")?.GetComponent<RichText>()!.Text.Replace("正在进入游戏", "") ?? "";

    private void Note(ConsoleMessage message)
    {
        // The scene is read only on the main thread; lines logged on another one go without the
        // screen's text.
        string screen = Environment.CurrentManagedThreadId == m_MainThread ? $"{Screen()} " : "";
        m_Transcript.Add($"{screen}{message.Level} {Changing().Replace(message.Text.Replace(m_Server.Address, ""), "$1#")}");
    }

    private IResult Answer(HttpContext context)
    {
        string path = context.Request.Path;
        string request = $"{path}{context.Request.QueryString}";
        m_Requests.Add(request);
        m_Transcript.Add($"GET {Changing().Replace(request, "$1#")}");
        // "/cdn/main/x.json" gives "/cdn". The path needs a second slash, so addresses in these
        // tests have at least two parts.
        string kind = path.EndsWith(".bundle") ? "bundle" : path[..path.IndexOf('/', 1)];
        if (Fails(kind))
        {
            return Results.StatusCode(StatusCodes.Status503ServiceUnavailable);
        }

        if (kind == "/moved")
        {
            return Results.Redirect("http://config.example/");
        }

        string file = Path.Combine(m_Folder, "content", Path.GetFileName(path));
        if (Fails($"damaged {kind}"))
        {
            // As long as the real file but all zeros, so the length gives nothing away.
            return Results.Bytes(new byte[new FileInfo(file).Length]);
        }

        // Files are found by their last name alone, whatever branch or version the address holds.
        return kind == "/version" ? Results.Text(m_Version) : File.Exists(file) ? Results.File(file) : Results.NotFound();

        // The count is compared before it goes down: with 2, two requests fail and the third
        // passes. Below zero they go on passing.
        bool Fails(string failure) => m_Failures.ContainsKey(failure) && m_Failures[failure]-- > 0;
    }

    private void Pack(params string[] modules)
    {
        foreach (string name in modules)
        {
            // Only GameApp gets a main type, whose line is the one that Run and RunToGame wait
            // for.
            Write(name, name == "GameApp" ? TestModules.Make(name, "GameApp.GameMain", "the game has started") : TestModules.Make(name));
        }

        PackFiles(modules);
    }

    private void Pack(string module, byte[] code)
    {
        Write(module, code);
        PackFiles(module);
    }

    private void Write(string module, byte[] code) => WholeFile.Write(Path.Combine(m_Folder, "modules", module), code);

    private void PackFiles(params string[] modules)
    {
        string content = Path.Combine(m_Folder, "content");
        // The old content goes first, so that just the bundle of this packing is there; the
        // tampering test relies on finding a single one.
        if (Directory.Exists(content))
        {
            Directory.Delete(content, recursive: true);
        }

        // The packer takes the path that the app will ask for below the CDN's address, since a
        // catalog signed under another name is refused.
        var packer = new CatalogPacker($"{m_Branch}/Android/dev/1.2.0/StreamingAssets/catalog_1.0.json");
        foreach (string name in modules)
        {
            // The shared group "code" puts the modules into one bundle.
            packer.Add("code", $"Assemblies/{name}.dll.bytes", Path.Combine(m_Folder, "modules", name));
        }

        packer.Write(Path.Combine(content, "catalog_1.0.json"), m_Key);
    }

    /// <summary>Time stamps and hashes.</summary>
    [GeneratedRegex("(timestamp=|t=|code)(\\d+|-[0-9a-f]+)")]
    private static partial Regex Changing();
}
