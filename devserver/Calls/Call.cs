using System.Text;
using DevServer.Gateway;
using Tavu;
using Tavu.Scheme;

namespace DevServer.Calls;

/// <summary>One call of a client, whichever way it came.</summary>
public sealed class Call(
    string path,
    Protocol protocol,
    byte[] data,
    IReadOnlyDictionary<string, string> headers,
    TokenClaims claims,
    GatewayConnection? connection = null)
{
    /// <summary>The package, service and method, such as <c>club.ClubService.GetClub</c>.</summary>
    public string Route { get; } = path.Split('/', 2)[0];

    /// <summary>What follows the route's "/"; empty for a plain method.</summary>
    public string ResID { get; } = path.Split('/', 2) is [_, var resID] ? resID : "";

    public Protocol Protocol { get; } = protocol;

    /// <summary>The call's own headers, without those of the transport.</summary>
    public IReadOnlyDictionary<string, string> Headers { get; } = headers;

    public TokenClaims Claims { get; } = claims;

    /// <summary>The WebSocket connection that the call came over, to push to or to cut.</summary>
    public GatewayConnection? Connection { get; } = connection;

    internal object? ReadArguments(Type type) => Protocol == Protocol.Json
        ? JsonUtils.DeserializeObject(Encoding.UTF8.GetString(data), type)
        : MessageCodec.Decode(type, data);
}
