using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Engine;
using Engine.Assets;
using Engine.Net;

/// <summary>
/// Starts the app: the publisher's SDK, the resource version, the remote catalog, the game's downloaded modules, and the
/// hand-over to the game. It runs once in a process.
/// </summary>
public sealed class Launcher : Component
{
    private const string AssembliesPath = "Assemblies/{0}.dll.bytes";
    private const string PdbPath = "Assemblies/{0}.pdb.bytes";
    private const string Platform = "Android";
    private const int NetworkTimeoutSeconds = 8;
    private const int NetworkRetryCount = 2;
    private const int MaxVersionBytes = 64 << 10;
    private const int SDKInitTimeoutSeconds = 15;

    private static readonly List<string> m_HotAssemblies = ["Table", "gameprotocol", "GameLogicProto", "gamelogic", "GameApp"];
    private static bool s_IsStarted;
    private static HotUpdateResourceLocator? s_HotUpdateLocator;

    [Stored]
    private SceneObject? m_StaticNode;

    private static long NowMilliseconds => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    protected override void OnCreate()
    {
        if (s_IsStarted)
        {
            Owner.Destroy();
            m_StaticNode?.Destroy();
            return;
        }

        s_IsStarted = true;
        StartupAsync().Forget();
    }

    private async Task StartupAsync()
    {
        try
        {
            await RunStartup();
        }
        catch
        {
            // Nothing goes on from here: a bar that stands still would only keep the player waiting.
            UILaunch.ShowDownloadFialed();
            throw;
        }
    }

    private async Task RunStartup()
    {
        UILaunch.SetProgress(0.1f);
        await WaitInitQXSDK();

        string resVersion = await GetGameResVersion();
        if (resVersion.Length == 0)
        {
            UILaunch.ShowDownloadFialed();
            return;
        }

        GameConfig config = GameConfig.Instance!;
        if (ParseVersion(config.AppVersion) > ParseVersion(resVersion))
        {
            resVersion = config.AppVersion;
        }

        config.GameResVersion = resVersion;
        string catalogPath = $"{config.CDNUrl}/{config.Branch}/{Platform}/{config.BuildType}/{resVersion}/StreamingAssets/catalog_1.0.json";
        EngineConsole.Info($"catlogPath={catalogPath}");

        bool isCatalogLoaded = false;
        for (int attempt = 0; attempt <= NetworkRetryCount && !isCatalogLoaded; attempt++)
        {
            isCatalogLoaded = await LoadRemoteCatalog(catalogPath);
        }

        if (!isCatalogLoaded)
        {
            UILaunch.ShowDownloadFialed();
            return;
        }

        Assembly? gameApp = null;
        float progress = 0;
        foreach (string name in m_HotAssemblies)
        {
            if (await LoadHotUpdateDll(name) is { } module)
            {
                string moduleName = module.GetName().Name!;
                EngineConsole.Info($"Dll 加载成功：{moduleName}");
                if (moduleName == "GameApp")
                {
                    gameApp = module;
                }
            }
            else
            {
                EngineConsole.Warning($"Dll 加载失败：{name}");
            }

            progress += 0.1f;
            UILaunch.SetProgress(progress);
        }

        HandOver(gameApp);
    }

    private static void HandOver(Assembly? gameApp)
    {
        if (gameApp == null)
        {
            UILaunch.ShowDownloadFialed();
            EngineConsole.Error("GameApp.dll 加载失败");
            return;
        }

        if (gameApp.GetType("GameApp.GameMain") is not { } gameMain)
        {
            UILaunch.ShowDownloadFialed();
            EngineConsole.Error("GameApp.dll 中没有 GameMain");
            return;
        }

        PropertyInfo instance = gameMain.GetProperty("Instance", BindingFlags.Public | BindingFlags.Static)
            ?? throw new MissingMemberException(gameMain.FullName, "Instance");
        MethodInfo startup = gameMain.GetMethod("Startup", BindingFlags.Public | BindingFlags.Instance, Type.EmptyTypes)
            ?? throw new MissingMethodException(gameMain.FullName, "Startup");
        startup.Invoke(instance.GetValue(null), BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    private async Task WaitInitQXSDK()
    {
        var callback = new SDKInitCallback();
        QXSDKHelper.init(callback);

        // Any other call to the SDK may take the answer away.
        float deadline = Time.UnscaledNow + SDKInitTimeoutSeconds;
        await Loop.Until(() => callback.SDKInitRet || Time.UnscaledNow >= deadline);
        if (!callback.SDKInitRet)
        {
            EngineConsole.Warning(
                $"The publisher's SDK didn't answer its initialisation within {SDKInitTimeoutSeconds} s; the start goes on without it.");
        }
    }

    private static async Task<string> GetGameResVersion()
    {
        GameConfig config = GameConfig.Instance ?? throw new InvalidOperationException("The app has no \"GameConfig\".");
        string url = string.Format(config.ResVersionUrl, Platform, config.BuildType, NowMilliseconds);
        for (int attempt = 1; attempt <= NetworkRetryCount + 1; attempt++)
        {
            using WebRequest request = SafeAddress.Get(url);
            request.TimeoutSeconds = NetworkTimeoutSeconds;
            request.MaxResponseBytes = MaxVersionBytes;
            await request.Send().Task;
            if (request.Outcome == WebRequestOutcome.Success)
            {
                string version = ReadVersion(request.Text);
                EngineConsole.Info($"ResVersion: {version}");
                return version;
            }

            EngineConsole.Error($"GetGameResVersion failed (attempt {attempt}/{NetworkRetryCount + 1}): {request.Error}");
        }

        return "";
    }

    private static string ReadVersion(string body) =>
        JsonNode.Parse(body) is JsonObject answer && answer.TryGetPropertyValue("cdnVersion", out JsonNode? version)
            ? version?.ToString() ?? ""
            : throw new JsonException("The answer for the resource version has no \"cdnVersion\".");

    // The text becomes part of an address.
    private static Version ParseVersion(string text) => text.All(c => char.IsAsciiDigit(c) || c == '.')
        ? Version.Parse(text)
        : throw new FormatException($"\"{text}\" is no version number.");

    private static async Task<bool> LoadRemoteCatalog(string catalogPath)
    {
        await AssetCatalogs.Initialize();
        IResourceLocator[] packaged = [.. AssetCatalogs.Locators];
        string url = $"{catalogPath}?t={NowMilliseconds}";

        // A catalog is signed for its place on the content network, and with it for its version.
        string place = catalogPath[(GameConfig.Instance!.CDNUrl.Length + 1)..];
        AssetOperation<IResourceLocator> load = AssetCatalogs.LoadCatalog(url, place);
        await load;
        if (load.Result is not { } remote)
        {
            EngineConsole.Error($"热更 catalog 加载失败: url={url}, error={load.Fault?.Message}");
            return false;
        }

        AssetOperation<bool> clean = AssetCatalogs.CleanBundleCache(remote.LocatorId);
        await clean;
        if (clean.Fault != null)
        {
            EngineConsole.Warning($"Packfile 缓存清理异常，继续启动: {clean.Fault.Message}");
        }
        else if (!clean.Result)
        {
            EngineConsole.Warning("Packfile 缓存清理失败: ");
        }

        s_HotUpdateLocator = new HotUpdateResourceLocator(remote, packaged);
        AssetCatalogs.AddLocator(s_HotUpdateLocator);
        foreach (IResourceLocator locator in packaged)
        {
            AssetCatalogs.RemoveLocator(locator);
        }

        AssetCatalogs.RemoveLocator(remote);
        EngineConsole.Info($"热更 catalog 生效, locator: {string.Join(" -> ", AssetCatalogs.Locators.Select(l => l.LocatorId))}");
        return true;
    }

    /// <summary>Null when the catalogs don't have the module.</summary>
    /// <exception cref="IOException">They have it, but it can't be fetched: the game must not start without it.</exception>
    private static async Task<Assembly?> LoadHotUpdateDll(string dllName)
    {
        AssetOperation<ByteAsset> code = AssetCatalogs.Load<ByteAsset>(string.Format(AssembliesPath, dllName));
        await code;
        if (code.Result == null)
        {
            return code.Fault is UnknownAssetException
                ? null
                : throw new IOException($"The module {dllName} can't be fetched.", code.Fault);
        }

        AssetOperation<ByteAsset> pdb = AssetCatalogs.Load<ByteAsset>(string.Format(PdbPath, dllName));
        await pdb;
        return CodeModules.Load(code.Result.Bytes, pdb.Result?.Bytes);
    }

    private sealed class SDKInitCallback : QXSDKHelper.IQXSDKEngineCallback
    {
        private volatile bool m_SDKInitRet;

        /// <summary>Set on the SDK's thread, read on the loop's.</summary>
        public bool SDKInitRet => m_SDKInitRet;

        public void onQXSDKResult(int requestCode, int resultCode, string? resultData)
        {
            if (requestCode == QXSDKHelper.QXSDKConst.REQ_INIT
                && resultCode is QXSDKHelper.QXSDKConst.RET_OK or QXSDKHelper.QXSDKConst.RET_FAIL)
            {
                m_SDKInitRet = true;
            }
        }

        public void onQXSDKResult(string requestCode, int resultCode, string? resultData)
        {
        }
    }
}
