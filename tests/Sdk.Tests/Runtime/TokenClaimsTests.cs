/*
 * Holds TokenClaims.Check, the server's side, against tokens minted by JwtUtils, the client's
 * side. Good tokens must give back their claims, while malformed, altered, expired or wrongly
 * keyed ones must give null and not throw. Sign makes tokens with a valid signature around any
 * payload, so that a refusal can only come from the payload.
 */
using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using DevServer.Calls;
using Tavu;

namespace Sdk.Tests.Runtime;

/// <summary>The stand-in backend must refuse what a real one refuses.</summary>
public sealed class TokenClaimsTests
{
    [Fact]
    public void OnlySignedTokensThatHaveNotExpiredAreTrusted()
    {
        string token = JwtUtils.genClientJwtToken("key", 5, 6, 7, 8, 1);
        Assert.Equal((RoleType.Viewer, 5, 6, 7, 8), TokenClaims.Check(token, "key") is { } claims
            ? (claims.Role, claims.AccountId, claims.UserId, claims.Zone, claims.Server)
            : default);
        // A lifetime of 0 is accepted here, as the server's maker then sets no expiry.
        Assert.NotNull(TokenClaims.Check(JwtUtils.genServerJwtToken("key", 5, 6, 7, 8, 0), "key"));

        string[] parts = token.Split('.');
        string[] other = JwtUtils.genClientJwtToken("key", 5, 9, 7, 8, 1).Split('.');
        string expired = Sign($$"""{"uid":6,"exp":{{DateTimeOffset.UtcNow.ToUnixTimeSeconds() - 1}}}""");
        // The sixth joins one token's signature to the claims of another user; the last two are
        // signed properly, but their payload is no JSON object.
        string?[] tokens = [null, "", "a.b", "a.b.c", "a.b.!", $"{parts[0]}.{other[1]}.{parts[2]}", expired, Sign("[]"), Sign("null")];
        foreach (string? wrong in tokens)
        {
            Assert.Null(TokenClaims.Check(wrong, "key"));
        }

        Assert.Null(TokenClaims.Check(token, "another key"));
    }

    private static string Sign(string payload)
    {
        string signed = $"e30.{Base64Url.EncodeToString(Encoding.UTF8.GetBytes(payload))}";
        return $"{signed}.{Base64Url.EncodeToString(HMACSHA256.HashData("key"u8, Encoding.ASCII.GetBytes(signed)))}";
    }
}
