namespace zorv.log;

/// <summary>Operations errors, logged with a code that monitoring can watch for.</summary>
public static class LogDevOps
{
    public const int ERROR_SYS = 1;
    public const int ERROR_MEMORY = 2;
    public const int ERROR_DB = 20;
    public const int ERROR_REDIS = 21;
    public const int ERROR_MONGO = 22;
    public const int ERROR_MYSQL = 23;
    public const int ERROR_KAFKA = 24;
    public const int ERROR_ZK = 25;
    public const int ERROR_NET = 50;
    public const int ERROR_TCP = 51;
    public const int ERROR_UDP = 52;
    public const int ERROR_HTTP = 53;
    public const int ERROR_WEBSOCKET = 54;
    public const int ERROR_LOGIC = 60;

    /// <summary>
    /// The back end is chosen when this field is initialized, so LogManager.Init has to come before
    /// the first use.
    /// </summary>
    private static readonly FieldLogger log = new("LogDevOps");

    public static void Info(int code, string? desc) => log.Info().With("code", code).Log(desc);

    public static void Warn(int code, string? desc) => log.Warn().With("code", code).Log(desc);

    public static void Error(int code, string? desc) => log.Error().With("code", code).Log(desc);
}
