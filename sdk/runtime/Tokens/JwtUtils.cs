using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Tavu;

/// <summary>Mints the JSON Web Tokens (HS256) that the backend accepts.</summary>
public static class JwtUtils
{
    /// <summary>One generator for each thread. Not for secrets.</summary>
    public static readonly ThreadLocal<Random> random = new(() => new Random((int)DateTime.Now.Ticks));

    /// <summary>A signed token. With a <paramref name="tokenExpireHour"/> of 0 or less it never expires.</summary>
    public static string genJwtToken(
        string appKey,
        long accountId,
        long userId,
        RoleType role,
        DeviceType deviceType,
        int zone,
        int server,
        int tokenExpireHour)
    {
        if (deviceType is < DeviceType.DeviceAPI or >= DeviceType.DeviceMax)
        {
            throw new ArgumentException("invalid device");
        }

        if (zone < 0 || server < 0)
        {
            throw new ArgumentException("invalid zone/server");
        }

        DateTimeOffset now = DateTimeOffset.UtcNow;
        var claims = new OrderedDictionary<string, object>
        {
            ["iss"] = "tavu-sdk-client",
            ["role"] = (int)role,
            ["aid"] = accountId,
            ["uid"] = userId,
            ["device"] = (int)deviceType,
            ["zone"] = zone,
            ["server"] = server,
            ["x-iat"] = now.ToUnixTimeSeconds(),
            ["jti"] = Guid.NewGuid().ToString("N"),
        };
        if (tokenExpireHour > 0)
        {
            claims["exp"] = now.AddHours(tokenExpireHour).ToUnixTimeSeconds();
        }

        string signed = $"{Encode("""{"typ":"JWT","alg":"HS256"}""")}.{Encode(JsonUtils.SerializeObject(claims))}";
        byte[] signature = HMACSHA256.HashData(Encoding.UTF8.GetBytes(appKey), Encoding.ASCII.GetBytes(signed));
        return $"{signed}.{Base64Url.EncodeToString(signature)}";
    }

    /// <summary>For operator tools.</summary>
    public static string genOperatorJwtToken(
        string appKey, long accountId, long userId, int zone, int server, int tokenExpireHour) =>
        genJwtToken(
            appKey, accountId, userId, RoleType.Operator, DeviceType.DeviceAPI, zone, server, tokenExpireHour);

    /// <summary>For game servers.</summary>
    public static string genServerJwtToken(
        string appKey, long accountId, long userId, int zone, int server, int tokenExpireHour) =>
        genJwtToken(appKey, accountId, userId, RoleType.Editor, DeviceType.DeviceAPI, zone, server, tokenExpireHour);

    /// <summary>For game clients; always expires, after an hour at the least.</summary>
    public static string genClientJwtToken(
        string appKey, long accountId, long userId, int zone, int server, int tokenExpireHour) =>
        genJwtToken(
            appKey,
            accountId,
            userId,
            RoleType.Viewer,
            DeviceType.DevicePhone,
            zone,
            server,
            Math.Max(tokenExpireHour, 1));

    private static string Encode(string json) => Base64Url.EncodeToString(Encoding.UTF8.GetBytes(json));
}
