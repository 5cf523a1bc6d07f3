using System.Text.Json;

namespace GameProtocol;

/// <summary>What the publisher's SDK tells after a login.</summary>
public sealed record LoginAnswer(string AccountId, string Account, string OpenId, string Token)
{
    private static readonly JsonSerializerOptions s_Json = new(JsonSerializerDefaults.Web);

    public static LoginAnswer Read(string json) => JsonSerializer.Deserialize<LoginAnswer>(json, s_Json) ?? throw new JsonException("The login's answer is empty.");
}
