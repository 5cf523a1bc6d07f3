using System.Collections.Concurrent;
using System.Net.WebSockets;
using DevServer.Calls;
using Engine.Net;
using Tavu;
using Tavu.Scheme;

namespace DevServer.Gateway;

/// <summary>
/// The backend's WebSocket gateway. The hooks let a test see what arrives and spoil what is sent; to delay, reorder or
/// drop a reply, let its route's handler wait.
/// </summary>
public sealed class WebSocketGateway(ServiceRoutes services, string appKey)
{
    private readonly ConcurrentDictionary<GatewayConnection, bool> connections = new();

    /// <summary>Connections whose handshake was accepted.</summary>
    public ICollection<GatewayConnection> Connections => connections.Keys;

    /// <summary>Answers a handshake with a valid token; none leaves the client waiting.</summary>
    public Func<Handshake, HandshakeAck?> OnHandshake { get; set; } = handshake => new HandshakeAck
    {
        ClientTS = handshake.ClientTS,
        ServerTS = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
    };

    /// <summary>Answers a keepalive; none leaves it unanswered.</summary>
    public Func<Keepalive, KeepaliveAck?> OnKeepalive { get; set; } = _ => new KeepaliveAck();

    /// <summary>Sees every frame that arrives.</summary>
    public Action<WebSocketMessage>? OnReceived { get; set; }

    /// <summary>May change a frame on its way out, or drop it by returning none.</summary>
    public Func<WebSocketMessage, WebSocketMessage?> OnSending { get; set; } = frame => frame;

    /// <summary>Sends a message to every connected client.</summary>
    public void Push(object message, Protocol protocol = Protocol.Json)
    {
        foreach (GatewayConnection connection in Connections)
        {
            connection.Push(message, protocol);
        }
    }

    internal ServiceRoutes Services { get; } = services;

    internal async Task Serve(HttpContext context)
    {
        if (!context.WebSockets.IsWebSocketRequest)
        {
            context.Response.StatusCode = StatusCodes.Status426UpgradeRequired;
            return;
        }

        using WebSocket socket = await context.WebSockets.AcceptWebSocketAsync();
        var connection = new GatewayConnection(this, socket, context);
        try
        {
            await connection.Run();
        }
        finally
        {
            connections.TryRemove(connection, out _);
        }
    }

    internal TokenClaims? Accept(GatewayConnection connection, string? token)
    {
        var claims = TokenClaims.Check(token, appKey);
        if (claims is not null)
        {
            connections[connection] = true;
        }

        return claims;
    }
}
