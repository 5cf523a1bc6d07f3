using System.Text.Json;

namespace GameProtocol;

/// <summary>What the publisher's SDK tells after a login.</summary>
public sealed record LoginAnswer(string AccountId, string Account, string OpenId, string Token)
{
    public static LoginAnswer Read(string json) =>
        JsonSerializer.Deserialize<LoginAnswer>(json, JsonSerializerOptions.Web) ?? throw new JsonException("The login's answer is empty.");
}
