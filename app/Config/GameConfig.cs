using Engine;

/// <summary>The settings of the app: where its content and its servers are. The game's logic reads them too.</summary>
public class GameConfig : ConfigurationAsset
{
    private static GameConfig? s_Instance;

    /// <summary>Written when the app is packed.</summary>
    [Stored]
    public string AppVersion = "0.0.1";

    /// <summary>The resource version in use, chosen at the start.</summary>
    [Stored]
    public string GameResVersion = "0.0.1";

    [Stored]
    public LoginMode LoginType = LoginMode.Internal;

    /// <summary>The mini-game's id on its platform.</summary>
    [Stored]
    public string GameAppId = "";

    [Stored]
    public string AdUnitId = "";

    [Stored]
    public string DouYInAdUnitId = "";

    [Stored]
    public string Branch = "";

    [Stored]
    public string BuildType = "";

    [Stored]
    public string Channel = "";

    [Stored]
    public string PublicTavuUrl = "wss://gateway.tallowby.example/wss/";

    [Stored]
    public string InternalTavuUrl = "wss://gateway-internal.tallowby.example/api/v1/ws/";

    [Stored]
    public string CDNUrl = "https://cdn.tallowby.example/Tallowby";

    /// <summary>{0} is the platform, {1} the build type, {2} the time in milliseconds.</summary>
    [Stored]
    public string ResVersionUrl = "https://config.tallowby.example/KWRT/4026153917/common/{0}/{1}.json?timestamp={2}";

    [Stored]
    public List<LoginServerInfo> PublicServers = [];

    [Stored]
    public List<LoginServerInfo> InternalServers = [];

    /// <summary>The packaged settings, loaded on first use; none when the app has none.</summary>
    public static GameConfig? Instance
    {
        get
        {
            if (!s_Instance.IsAlive())
            {
                s_Instance = Resources.Load<GameConfig>("GameConfig");
            }

            return s_Instance;
        }
    }

    public LoginServerInfo? MainPublicServer => PublicServers.FirstOrDefault();
}
