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

    private readonly string folder = Directory.CreateTempSubdirectory("startup").FullName;
    private readonly ECDsa key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
    private readonly Dictionary<string, int> failures = [];
    private readonly List<string> requests = [];
    private readonly List<string> transcript = [];
    private readonly LocalServer server;
    private readonly GameLoop loop;
    private string version = """{"cdnVersion":"1.2.0"}""";
    private string branch = "main";
    private readonly int mainThread = Environment.CurrentManagedThreadId;

    public StartupTests()
    {
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(AnsweringHelper));
        AnsweringHelper.InitResult = QXSDKHelper.QXSDKConst.RET_OK;
        typeof(Launcher).GetField("s_IsStarted", BindingFlags.Static | BindingFlags.NonPublic)!.SetValue(null, false);
        AppFacts.DataFolder = Path.Combine(folder, "data");
        server = LocalServer.StartAsync(more: endpoints => endpoints.MapGet("{**path}", Answer)).GetAwaiter().GetResult();

        string resources = Directory.CreateDirectory(Path.Combine(folder, "resources")).FullName;
        File.WriteAllText(Path.Combine(resources, AssetCatalogs.SigningKeyFile), key.ExportSubjectPublicKeyInfoPem());
        File.WriteAllText(Path.Combine(resources, "GameConfig.json"), $$"""
            { "AppVersion": "1.1.9", "Branch": "main", "BuildType": "dev", "CDNUrl": "{{server.Address}}/cdn",
              "ResVersionUrl": "{{server.Address}}/version/{0}/{1}.json?timestamp={2}" }
            """);
        Resources.AddFolder(resources);
        Pack("Table", "gameprotocol", "GameLogicProto", "gamelogic", "GameApp");

        loop = new GameLoop();
        EngineConsole.Written += Note;
    }

    public void Dispose()
    {
        EngineConsole.Written -= Note;
        GameConfig.Instance?.Destroy();
        loop.Dispose();
        server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(folder, recursive: true);
    }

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
        AnsweringHelper.InitResult = null;
        RunToGame();
        Assert.StartsWith("10% Warning The publisher's SDK didn't answer", transcript[0]);
    }

    [Fact]
    public void ThreeFailedVersionsEndTheStart()
    {
        failures["/version"] = 3;
        Run($"""
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 1/3): HTTP 503 Service Unavailable
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 2/3): HTTP 503 Service Unavailable
            GET /version/Android/dev.json?timestamp=#
            10% Error GetGameResVersion failed (attempt 3/3): HTTP 503 Service Unavailable
            {Failed}
            """);
        Assert.Single(requests.Distinct());
    }

    [Fact]
    public void TwoFailedCatalogsAreTriedAgain()
    {
        failures["/cdn"] = 2;
        RunToGame();
        string[] attempts = [.. requests.Where(r => r.Contains("catalog"))];
        Assert.Equal(3, attempts.Distinct().Count());
        Assert.Equal(2, transcript.Count(l => l.StartsWith("10% Error 热更 catalog 加载失败: url=")));
    }

    [Fact]
    public void AnEmptyBranchIsAnEmptyPartOfTheAddress()
    {
        GameConfig.Instance!.Branch = branch = "";
        Pack("GameApp");
        RunToGame();
        Assert.StartsWith("/cdn//Android/dev/1.2.0/StreamingAssets/code-", requests[^1]);
    }

    [Fact]
    public void ABusyServerCostsNoModule()
    {
        failures["bundle"] = 1;
        RunToGame();
        Assert.Equal(5, transcript.Count(l => l.Contains("Dll 加载成功")));
    }

    [Theory]
    [InlineData("the game logic", "Table gameprotocol GameLogicProto GameApp", "30% Warning Dll 加载失败：gamelogic", "50%")]
    [InlineData("the game itself", "Table gameprotocol GameLogicProto gamelogic", "50% Error GameApp.dll 加载失败", Failed)]
    public void AMissingModuleIsPassedOver(string what, string modules, string line, string end)
    {
        Pack(modules.Split(' '));
        Run();
        Assert.True(
            transcript.Contains(line) || transcript.Contains(line.Replace("50%", Failed)), $"{what}: {string.Join('\n', transcript)}");
        Assert.Equal(end, transcript[^1]);
    }

    [Theory]
    [InlineData("no main type", "GameApp.Other", "x", "Error GameApp.dll 中没有 GameMain")]
    [InlineData("a main type that fails", "GameApp.GameMain", null, "Exception NotImplementedException")]
    public void AGameThatCannotStartIsReported(string what, string mainType, string? line, string log)
    {
        Pack("GameApp", TestModules.Make("GameApp", mainType, line));
        Run();
        Assert.True(transcript[^2].Contains(log), $"{what}: {transcript[^2]}");
        Assert.Equal(Failed, transcript[^1]);
    }

    [Theory]
    [InlineData("""{"cdnVersion":"1.2.0/../../evil"}""", "is no version number")]
    [InlineData("""{"cdnVersion":"1"}""", "Version")]
    [InlineData("""{"version":"1.2.0"}""", "no \"cdnVersion\"")]
    [InlineData("""["1.2.0"]""", "no \"cdnVersion\"")]
    [InlineData("""{"cdnVersion":null}""", "ResVersion: ")]
    public void ABadVersionReachesNoAddress(string answer, string log)
    {
        version = answer;
        Run();
        Assert.Contains(log, transcript[^2]);
        Assert.Equal(Failed, transcript[^1]);
        Assert.Single(requests);
    }

    [Fact]
    public void AVersionThatAnybodyCouldForgeIsNotAskedFor()
    {
        GameConfig.Instance!.ResVersionUrl = "http://config.example/{0}/{1}.json?timestamp={2}";
        Run();
        Assert.Contains("no https address", transcript[^2]);
        Assert.Equal(Failed, transcript[^1]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NoRedirectLeadsToPlainHttp(bool ofVersion)
    {
        (ofVersion ? ref GameConfig.Instance!.ResVersionUrl : ref GameConfig.Instance!.CDNUrl) = $"{server.Address}/moved/away";
        Run();
        Assert.Contains("not followed to http://config.example/", transcript[^2]);
        Assert.Equal(Failed, transcript[^1]);
    }

    [Fact]
    public void ATamperedBundleNeverRuns()
    {
        string bundle = Directory.GetFiles(Path.Combine(folder, "content"), "*.bundle").Single();
        byte[] content = File.ReadAllBytes(bundle);
        content[content.Length / 2] ^= 1;
        File.WriteAllBytes(bundle, content);
        Run();
        Assert.Equal(5, transcript.Count(l => l.Contains("Warning Dll 加载失败：")));
        Assert.DoesNotContain(transcript, l => l.Contains("started"));
        Assert.Equal(Failed, transcript[^1]);
    }

    [Fact]
    public void AnUnsignedCatalogIsNotUsed()
    {
        new CatalogPacker("unsigned").Write(Path.Combine(folder, "content", "catalog_1.0.json"), key: null);
        Run();
        Assert.Equal(3, transcript.Count(l => l.Contains("The catalog is not signed.")));
        Assert.Equal(Failed, transcript[^1]);
    }

    [Fact]
    public void ACatalogOfAnotherVersionIsNotUsed()
    {
        version = """{"cdnVersion":"1.2.1"}""";
        Run();
        Assert.Equal(3, transcript.Count(l => l.Contains("The catalog is \"main/Android/dev/1.2.0/")));
        Assert.Equal(Failed, transcript[^1]);
    }

    [Fact]
    public void ACacheThatCantBeCleanedOrWrittenStopsNothing()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Needs a folder whose files nobody can delete.");
        Directory.CreateSymbolicLink(Path.Combine(folder, "data", "Bundles"), "/proc/self/fdinfo");
        RunToGame();
        Assert.Contains("10% Warning Packfile 缓存清理失败: ", transcript);
    }

    [Theory]
    [InlineData("1.3", "1.3")]
    [InlineData("1.2", "1.2.0")]
    public void TheNewerVersionIsTaken(string appVersion, string chosen)
    {
        GameConfig.Instance!.AppVersion = appVersion;
        failures["/cdn"] = 3;
        Run();
        Assert.Equal(chosen, GameConfig.Instance.GameResVersion);
        Assert.Contains($"/Android/dev/{chosen}/StreamingAssets/", requests[^1]);
    }

    [Fact]
    public void ASecondLauncherRemovesItself()
    {
        RunToGame();
        IReadOnlyList<SceneObject> objects = SceneFile.Parse("""
            { "objects": [ { "name": "second", "components": [ { "type": "Launcher", "m_StaticNode": "companion" } ] },
                           { "name": "companion" } ] }
            """, "test").Build(loop.World);
        int before = requests.Count;
        loop.RunFrame(0.1f);
        Assert.All(objects, o => Assert.True(o.IsDestroyed));
        Assert.Equal(before, requests.Count);
    }

    private void RunToGame()
    {
        Run();
        Assert.Equal(["50% Info the game has started", "50%"], transcript[^2..]);
    }

    private void Run(string? expected = null)
    {
        Task load = loop.World.LoadScene("launch");
        loop.RunUntil(() => load.IsFaulted || Screen() == Failed || transcript.Exists(l => l.EndsWith("the game has started")));
        load.GetAwaiter().GetResult();
        loop.RunFrame(0.1f);
        transcript.Add(Screen());
        if (expected != null)
        {
            Assert.Equal(expected.ReplaceLineEndings("\n"), string.Join('\n', transcript));
        }
    }

    private string Screen() =>
        loop.World.Find("Launch Screen/Card/Progress")?.GetComponent<RichText>()!.Text.Replace("正在进入游戏", "") ?? "";

    private void Note(ConsoleMessage message)
    {
        string screen = Environment.CurrentManagedThreadId == mainThread ? $"{Screen()} " : "";
        transcript.Add($"{screen}{message.Level} {Changing().Replace(message.Text.Replace(server.Address, ""), "$1#")}");
    }

    private IResult Answer(HttpContext context)
    {
        string path = context.Request.Path;
        string request = $"{path}{context.Request.QueryString}";
        requests.Add(request);
        transcript.Add($"GET {Changing().Replace(request, "$1#")}");
        string kind = path.EndsWith(".bundle") ? "bundle" : path[..path.IndexOf('/', 1)];
        if (failures.TryGetValue(kind, out int left) && left > 0)
        {
            failures[kind] = left - 1;
            return Results.StatusCode(StatusCodes.Status503ServiceUnavailable);
        }

        if (kind == "/moved")
        {
            return Results.Redirect("http://config.example/");
        }

        string file = Path.Combine(folder, "content", Path.GetFileName(path));
        return kind == "/version" ? Results.Text(version) : File.Exists(file) ? Results.File(file) : Results.NotFound();
    }

    private void Pack(params string[] modules)
    {
        foreach (string name in modules)
        {
            Write(name, name == "GameApp" ? TestModules.Make(name, "GameApp.GameMain", "the game has started") : TestModules.Make(name));
        }

        PackFiles(modules);
    }

    private void Pack(string module, byte[] code)
    {
        Write(module, code);
        PackFiles(module);
    }

    private void Write(string module, byte[] code) => WholeFile.Write(Path.Combine(folder, "modules", module), code);

    private void PackFiles(params string[] modules)
    {
        string content = Path.Combine(folder, "content");
        if (Directory.Exists(content))
        {
            Directory.Delete(content, recursive: true);
        }

        var packer = new CatalogPacker($"{branch}/Android/dev/1.2.0/StreamingAssets/catalog_1.0.json");
        foreach (string name in modules)
        {
            packer.Add("code", $"Assemblies/{name}.dll.bytes", Path.Combine(folder, "modules", name));
        }

        packer.Write(Path.Combine(content, "catalog_1.0.json"), key);
    }

    /// <summary>Time stamps and hashes.</summary>
    [GeneratedRegex("(timestamp=|t=|code)(\\d+|-[0-9a-f]+)")]
    private static partial Regex Changing();
}
