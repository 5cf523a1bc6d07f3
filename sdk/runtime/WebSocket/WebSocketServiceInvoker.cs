using Engine.Net;
using Tavu.Scheme;

namespace Tavu;

/// <summary>
/// Carries calls and pushes over one WebSocket connection that it keeps alive and reopens. It owns no thread and no
/// timer: the socket's events and all timing happen in <see cref="Update"/>, on the thread that calls it.
/// </summary>
/// <remarks>
/// Lock order: this object (while the state changes), then the send queue or the pending table, never both of these.
/// Answers, hooks and push handlers run outside the latter two. They may attach or close anew while an outer attach or
/// close answers them: what was started last holds.
/// </remarks>
public partial class WebSocketServiceInvoker : ServiceInvoker
{
    private readonly float mHeartbeatInterval = 3;
    private readonly float mDetectAliveTime = 6;
    private readonly float mConnectInterval = 2;

    private volatile WebSocketClient? mSocket;
    private float mHeartbeatTime;
    private float mConnectTime;
    private float mIdleTime;
    private int mTokenVersion;
    private long mInitTimeTicks;
    private long mHandshakeTicks;
    private long mServerTicks;

    /// <summary>Raised with the new state after each change.</summary>
    public event ConnStateChanged? OnStateChanged;

    public ConnState State { get; private set; } = ConnState.None;

    /// <summary>Why the connection was last closed; <see cref="CloseReason.GoingAway"/> while it is alive.</summary>
    public CloseReason Reason { get; private set; } = CloseReason.GoingAway;

    /// <summary>What caused the last close.</summary>
    public Exception? Exception { get; private set; }

    /// <summary>Kept for callers that set it; the platform resolves host names.</summary>
    public bool EnableDnsOverHttp { get; set; }

    /// <summary>The server's clock now, in ms; 0 until the connection is open.</summary>
    public long RemoteTimestampMS =>
        mServerTicks < 1 ? 0 : mServerTicks + Environment.TickCount64 - mInitTimeTicks - mHandshakeTicks;

    /// <summary>Closes a current connection and starts a new one.</summary>
    public override void Attach(string url, string token)
    {
        Close(CloseReason.GoingAway, Exception);
        if (IsOvertaken)
        {
            return;
        }

        mTokenVersion = 0;
        Reason = CloseReason.GoingAway;
        Log($"websocket connecting... url: {url}");
        base.Attach(url, token);
        SetState(ConnState.Opening);
        if (IsOvertaken)
        {
            if (mSocket is null)
            {
                SetState(ConnState.Closed);
            }

            return;
        }

        WatchNotices();
        Log("create websocket...");
        var socket = new WebSocketClient(url) { MaxMessageBytes = MaxReceivedBytes };
        mSocket = mLastSocket = socket;
        mCloseNotice = null;
        socket.Opened += OnOpen;
        socket.MessageReceived += OnMessage;
        socket.Failed += OnError;
        socket.Closed += OnClose;
        socket.Connect();
    }

    public override void Update(float deltaTime)
    {
        mSocket?.DispatchEvents();
        CheckPendingRequestTimeout(deltaTime);
        if (string.IsNullOrEmpty(URL) || string.IsNullOrEmpty(Token))
        {
            return;
        }

        if (IsOpened)
        {
            mHeartbeatTime += deltaTime;
            if (mHeartbeatTime >= mHeartbeatInterval)
            {
                mHeartbeatTime = 0;
                SendKeepalive();
            }

            mIdleTime += deltaTime;
        }

        if (!IsReconnectRequire(fromUpdate: true))
        {
            return;
        }

        mConnectTime += deltaTime;
        bool hasSocket = mSocket is not null;
        if (mConnectTime < (hasSocket ? mDetectAliveTime : mConnectInterval))
        {
            return;
        }

        if (CloseAsAnnounced())
        {
            return;
        }

        Log(FormattableString.Invariant(
            $"{(hasSocket ? "hanshake" : "connect")} timeout, elapsed: {mConnectTime}s, try reconnecting..."));
        mConnectTime = 0;
        Attach(URL, Token);
    }

    /// <summary>Closes for good: no reconnect until the next <see cref="Attach"/>.</summary>
    public void Close()
    {
        CloseAndReset(CloseReason.NormalClosed, null);
        if (mSocket is null)
        {
            ExecutePendingSendTasks(canSend: false);
        }
    }

    /// <summary>Closes the current connection; it is reopened later if the reason allows that.</summary>
    public void Close(CloseReason reason, Exception? exception)
    {
        Reason = reason;
        Exception = exception;
        if (mSocket is not { } socket)
        {
            if (!IsReconnectRequire(fromUpdate: false))
            {
                ExecutePendingSendTasks(canSend: false);
            }

            return;
        }

        socket.Opened -= OnOpen;
        socket.MessageReceived -= OnMessage;
        socket.Failed -= OnError;
        socket.Closed -= OnClose;
        socket.Close(reason == CloseReason.NormalClosed ? 1000 : (int)reason, exception?.Message ?? "Normal Closure");
        mSocket = null;
        Log($"websocket closed: reason: {reason}, ex: {exception?.Message}");

        mHeartbeatTime = mConnectTime = mIdleTime = 0;
        CancelPendingRequests();
        if (mSocket is not null)
        {
            return;
        }

        SetState(ConnState.Closed);
        if (!IsReconnectRequire(fromUpdate: false))
        {
            mTokenVersion = 0;
            base.Attach(URL!, "");
        }
    }

    /// <summary>Closes for good and removes every push handler.</summary>
    public void Shutdown()
    {
        Log("sdk shutdown...");
        Close();
        if (mSocket is null)
        {
            Clear();
        }

        Log("sdk shutdown...finished");
    }

    private bool IsOpened => mSocket is { IsOpen: true } && State == ConnState.Opened;

    private bool IsClosedForGood => Reason is CloseReason.NormalClosed or CloseReason.InvalidArguments
        or CloseReason.HandshakeToken or CloseReason.SessionLogout;

    /// <summary>Whether a callback attached anew or closed for good while an attach was at work.</summary>
    private bool IsOvertaken => mSocket is not null || IsClosedForGood;

    private void OnOpen()
    {
        mHeartbeatTime = mConnectTime = mIdleTime = 0;
        mInitTimeTicks = Environment.TickCount64;
        mHandshakeTicks = mServerTicks = 0;
        Log("websocket connected, send handshake requests...");
        Exception = null;
        Reason = CloseReason.GoingAway;
        SendPacket(new WsPacket<Handshake>
        {
            Header = new Dictionary<string, List<string>> { ["velk-velk-client-token"] = [Token!] },
            Path = "/",
            Data = new Handshake { ClientTS = mInitTimeTicks },
        });
    }

    private void SendKeepalive() => SendPacket(new WsPacket<Keepalive>
    {
        Header = new Dictionary<string, List<string>>(),
        Path = "/keepalive",
        Data = new Keepalive { TokenVersion = mTokenVersion },
    });

    private void OnError(string message, Exception? exception)
    {
        Log($"websocket callback on-error: msg: {message}, ex: {exception?.Message}");
        if (!CloseAsAnnounced())
        {
            Close(CloseReason.GoingAway, exception ?? (message.Length > 0 ? new Exception(message) : null));
        }
    }

    private void OnClose(ushort code, string reason)
    {
        var closeReason = (CloseReason)code;
        Log($"websocket callback on-close: reaons: {closeReason}, ex: {reason}");
        if (!CloseAsAnnounced())
        {
            Close(code == 0 ? CloseReason.GoingAway : closeReason, new Exception(reason));
        }
    }

    private void CloseAndReset(CloseReason reason, Exception? exception)
    {
        Close(reason, exception);
        if (mSocket is not null)
        {
            return;
        }

        Reason = reason;
        Exception = exception;
        mLastSocket = null;
        mTokenVersion = 0;
        base.Attach("", "");
        Log($"closed and reset state: reason: {reason}, ex: {exception?.Message}");
    }

    /// <summary>
    /// Whether a connection will come, so that a call may wait for it. From <see cref="Update"/> it also finds an open
    /// connection that has fallen silent.
    /// </summary>
    private bool IsReconnectRequire(bool fromUpdate)
    {
        if (IsOpened)
        {
            return fromUpdate && mIdleTime > mDetectAliveTime;
        }

        return State == ConnState.Opening || !IsClosedForGood;
    }

    private void SetState(ConnState state)
    {
        lock (this)
        {
            if (State == state)
            {
                return;
            }

            Log($"update state: from: {State}, to: {state}, reason: {Reason}, ex: {Exception?.Message}");
            State = state;
            Invoke(() => NotifyState(state));
        }
    }

    private void NotifyState(ConnState state)
    {
        try
        {
            OnStateChanged?.Invoke(state);
        }
        finally
        {
            if (State == state && state == ConnState.Opened)
            {
                ExecutePendingSendTasks(canSend: true);
            }
            else if (State == state && state == ConnState.Closed && !IsReconnectRequire(fromUpdate: false))
            {
                ExecutePendingSendTasks(canSend: false);
            }
        }
    }
}
