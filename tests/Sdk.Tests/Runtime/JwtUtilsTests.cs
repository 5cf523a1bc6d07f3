/*
 * Checks the tokens that JwtUtils mints by taking them apart again: the text is split at its dots,
 * Decode turns a part back into JSON, and the signature is computed anew with the platform's HMAC.
 * One test pins the general maker, one the three role makers that share a signature, and one the
 * arguments that are refused.
 */
using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Tavu;

namespace Sdk.Tests.Runtime;

public sealed class JwtUtilsTests
{
    [Fact]
    public void TokensAreSignedAndCarryTheirClaimsInOrder()
    {
        string[] token = JwtUtils.genJwtToken("密钥", long.MaxValue, -2, RoleType.Forbidden, DeviceType.DeviceTV, 0, 3, 2).Split('.');
        Assert.Equal("""{"typ":"JWT","alg":"HS256"}""", Decode(token[0]));
        Assert.Equal(
            HMACSHA256.HashData(Encoding.UTF8.GetBytes("密钥"), Encoding.ASCII.GetBytes($"{token[0]}.{token[1]}")),
            Base64Url.DecodeFromChars(token[2]));

        JsonObject claims = JsonNode.Parse(Decode(token[1]))!.AsObject();
        long minted = (long)claims["x-iat"]!;
        Assert.InRange(minted, DateTimeOffset.UtcNow.ToUnixTimeSeconds() - 20, DateTimeOffset.UtcNow.ToUnixTimeSeconds());
        // Compared as text, since parsed JSON would hide the order of the claims. The last
        // argument, 2, is in hours: 2 * 3600 = 7200 seconds between x-iat and exp.
        Assert.Equal(
            $$"""{"iss":"tavu-sdk-client","role":1073741824,"aid":9223372036854775807,"uid":-2,"device":7,"zone":0,"server":3,"x-iat":"""
                + $$"""{{minted}},"jti":"{{claims["jti"]}}","exp":{{minted + 7200}}}""",
            Decode(token[1]));
        Assert.Matches("^[0-9a-f]{32}$", (string?)claims["jti"]);
    }

    [Fact]
    public void EachMakerFixesItsRoleAndLifetime()
    {
        var makers = new Func<string, long, long, int, int, int, string>[]
        {
            JwtUtils.genOperatorJwtToken, JwtUtils.genServerJwtToken, JwtUtils.genClientJwtToken,
        };
        // Role, device and lifetime of each token. Given -5 hours, the first two makers leave out
        // exp, so the null difference prints as nothing, while the client's maker falls back to
        // 3600 seconds.
        Assert.Equal(
            ["3 1 ", "2 1 ", "1 4 3600"],
            makers.Select(make => JsonNode.Parse(Decode(make("key", 1, 2, 3, 4, -5).Split('.')[1]))!)
                .Select(claims => $"{claims["role"]} {claims["device"]} {(long?)claims["exp"] - (long)claims["x-iat"]!}"));
    }

    /// <summary>
    /// Device 9 with zone -1 shows that the device is checked before the zone.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "invalid device")]
    [InlineData(8, 0, "invalid device")]
    [InlineData(9, -1, "invalid device")]
    [InlineData(1, -1, "invalid zone/server")]
    public void RefusesWhatTheBackendWould(int device, int zone, string error) => Assert.Equal(
        error,
        Assert.ThrowsAny<Exception>(
            () => JwtUtils.genJwtToken("key", 1, 2, RoleType.Viewer, (DeviceType)device, zone, 0, 1)).Message);

    private static string Decode(string part) => Encoding.UTF8.GetString(Base64Url.DecodeFromChars(part));
}
