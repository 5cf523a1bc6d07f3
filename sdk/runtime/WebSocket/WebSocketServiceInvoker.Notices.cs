using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine.Net;
using Tavu.Scheme;

namespace Tavu;

/// <summary>What the server says about the connection itself. It comes as pushes do.</summary>
public partial class WebSocketServiceInvoker
{
    /// <summary>
    /// Where the connection's own notices came from. One that waited in a queue must not touch the next connection.
    /// </summary>
    private readonly ConditionalWeakTable<object, WebSocketClient> mNoticeSources = [];

    /// <summary>The last connection, kept behind its end for notices that still wait.</summary>
    private WebSocketClient? mLastSocket;

    /// <summary>The close notice of the current connection, from its arrival on: its handler may run updates later.</summary>
    private CloseMessage? mCloseNotice;

    private void WatchNotices()
    {
        Log("register internal events...");
        Watch<HandshakeAck>(OnHandshakeAck);
        Watch<RenewalToken>(OnRenewalToken);
        Watch<KeepaliveAck>(OnKeepaliveAck);
        Watch<CloseMessage>(OnCloseMessage);
    }

    private void Watch<T>(Action<T> handler)
        where T : class
    {
        Off<T>();
        On<T>(notice =>
        {
            if (!mNoticeSources.TryGetValue(notice, out WebSocketClient? source) || source == mLastSocket)
            {
                handler(notice);
            }
        });
    }

    private void RememberSource(object? payload)
    {
        if (payload is HandshakeAck or RenewalToken or KeepaliveAck or CloseMessage && mSocket is { } socket)
        {
            mNoticeSources.Add(payload, socket);
            mCloseNotice ??= payload as CloseMessage;
        }
    }

    /// <summary>A connection that ends while its close notice waits ends for that reason, or a logout would reconnect.</summary>
    private bool CloseAsAnnounced()
    {
        if (mSocket is null || mCloseNotice is not { } notice)
        {
            return false;
        }

        Close((CloseReason)notice.Code, new Exception(notice.Reason ?? ""));
        return true;
    }

    private void OnHandshakeAck(HandshakeAck cmd)
    {
        if (mSocket is null)
        {
            // It was lost while the notice waited.
            return;
        }

        long roundTrip = Environment.TickCount64 - cmd.ClientTS;
        mHandshakeTicks = roundTrip / 2;
        mServerTicks = cmd.ServerTS;
        if (!string.IsNullOrEmpty(cmd.Token))
        {
            mTokenVersion = cmd.TokenVersion;
            base.Attach(URL!, cmd.Token);
        }

        Log($"websocket handshaked, tokenVer: {mTokenVersion}, rtt: {roundTrip}ms");
        SetState(ConnState.Opened);
    }

    /// <summary>A notice that waited must not bring back the token that a logout has emptied since.</summary>
    private bool Renews([NotNullWhen(true)] string? token) => !string.IsNullOrEmpty(token) && !IsClosedForGood;

    private void OnKeepaliveAck(KeepaliveAck cmd)
    {
        if (!Renews(cmd.Token))
        {
            return;
        }

        Log($"sdk token renew, tokenVer: {mTokenVersion} -> {cmd.TokenVersion}");
        mTokenVersion = cmd.TokenVersion;
        base.Attach(URL!, cmd.Token);
    }

    private void OnRenewalToken(RenewalToken cmd)
    {
        if (!Renews(cmd.Token))
        {
            return;
        }

        Log("sdk token renew(old)");
        base.Attach(string.IsNullOrEmpty(cmd.Url) ? URL! : cmd.Url, cmd.Token);
    }

    private void OnCloseMessage(CloseMessage cmd)
    {
        var reason = (CloseReason)cmd.Code;
        Log($"sdk received server close message: reason: {reason}, ex: {cmd.Reason}");
        Close(reason, new Exception(cmd.Reason ?? ""));
    }
}
