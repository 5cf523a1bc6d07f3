/*
 * Checks a signed token of three parts, header.payload.signature, and reads the caller's identity
 * from its payload. CheckBearer takes the token from an HTTP Authorization header, while the
 * WebSocket handshake hands its own to Check. Both give null for a refusal, which callers must
 * handle before they serve anything.
 */
using System.Buffers.Text;
using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using Tavu;

namespace DevServer.Calls;

/// <summary>Who calls, as a token says that was signed with the app key and has not expired.</summary>
public sealed record TokenClaims(
    [property: JsonProperty("role")] RoleType Role,
    [property: JsonProperty("aid")] long AccountId,
    [property: JsonProperty("uid")] long UserId,
    [property: JsonProperty("zone")] int Zone,
    [property: JsonProperty("server")] int Server,
    [property: JsonProperty("exp")] long? Expires)
{
    internal static TokenClaims? CheckBearer(HttpContext context, string appKey) =>
        AuthenticationHeaderValue.TryParse(context.Request.Headers.Authorization, out AuthenticationHeaderValue? sent)
        && sent.Scheme == "Bearer"
            ? Check(sent.Parameter, appKey)
            : null;

    /// <summary>None for a token that is not to be trusted.</summary>
    public static TokenClaims? Check(string? token, string appKey)
    {
        if (token?.Split('.') is not [var header, var payload, var signature])
        {
            return null;
        }

        try
        {
            // The signature covers the two encoded parts as they were sent, so it is computed
            // before anything is decoded.
            byte[] expected = HMACSHA256.HashData(
                Encoding.UTF8.GetBytes(appKey), Encoding.UTF8.GetBytes($"{header}.{payload}"));
            // The comparison takes equally long wherever the bytes differ; another length counts
            // as unequal.
            if (!CryptographicOperations.FixedTimeEquals(expected, Base64Url.DecodeFromChars(signature)))
            {
                return null;
            }

            TokenClaims? claims = JsonUtils.DeserializeObject<TokenClaims>(
                Encoding.UTF8.GetString(Base64Url.DecodeFromChars(payload)));
            // A token is refused from the very second of exp on. Without exp the comparison with
            // null is false, so the claims are returned.
            return claims?.Expires <= DateTimeOffset.UtcNow.ToUnixTimeSeconds() ? null : claims;
        }
        catch (Exception exception) when (exception is FormatException or JsonException)
        {
            return null;
        }
    }
}
