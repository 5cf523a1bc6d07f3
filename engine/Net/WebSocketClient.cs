using System.Buffers;
using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using System.Text.Unicode;

namespace Engine.Net;

/// <summary>
/// One WebSocket connection. Its events wait in a queue until the owner calls <see cref="DispatchEvents"/> and run
/// there, so the owner needs no locks. Connecting, sending and closing return at once.
/// </summary>
public sealed class WebSocketClient(string url)
{
    private const ushort GoingAway = 1001;
    private const ushort ConnectionLost = 1006;
    private const int MaxReasonBytes = 123;
    private const int KeptBufferBytes = 1 << 20;

    /// <summary>How long a closed connection waits for the peer's answer before it is cut.</summary>
    private static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(5);

    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource lifetime = new();
    private readonly ConcurrentQueue<SocketEvent> events = new();
    private readonly Queue<Frame> waitingFrames = new();
    private readonly Lock sendGate = new();
    private bool isSending;
    private bool hasEnded;
    private volatile bool isOpen;
    private volatile bool isClosedByOwner;

    public event Action? Opened;

    public event Action<WebSocketMessage>? MessageReceived;

    /// <summary>The connection could not be made, or the peer broke the protocol.</summary>
    public event Action<string, Exception?>? Failed;

    /// <summary>The peer closed, or the connection was lost (1006). Not raised after <see cref="Close"/>.</summary>
    public event Action<ushort, string>? Closed;

    private enum EventKind
    {
        Opened,
        Message,
        Failed,
        Closed,
    }

    public bool IsOpen => isOpen && !isClosedByOwner;

    /// <summary>The first steps, up to the proxy's choice, may take long: they too belong on another thread.</summary>
    public void Connect() => _ = Task.Run(Run);

    /// <summary>Runs the handlers of all that happened since the last call.</summary>
    public void DispatchEvents()
    {
        // Counted first: a peer that sends without pause must not hold the caller here.
        for (var count = events.Count; count > 0 && events.TryDequeue(out var next); count--)
        {
            switch (next.Kind)
            {
                case EventKind.Opened:
                    Opened?.Invoke();
                    break;
                case EventKind.Message:
                    MessageReceived?.Invoke(new WebSocketMessage(next.Data!, next.IsText));
                    break;
                case EventKind.Failed:
                    Failed?.Invoke(next.Text!, next.Exception);
                    break;
                case EventKind.Closed:
                    Closed?.Invoke(next.Code, next.Text!);
                    break;
            }
        }
    }

    public void Send(string text)
    {
        var buffer = ArrayPool<byte>.Shared.Rent(Encoding.UTF8.GetMaxByteCount(text.Length));
        var length = Encoding.UTF8.GetBytes(text, buffer);
        Send(new Frame(WebSocketMessageType.Text, buffer, length, IsPooled: true));
    }

    /// <param name="data">Must not change until it is sent.</param>
    public void Send(byte[] data) => Send(new Frame(WebSocketMessageType.Binary, data, data.Length));

    /// <summary>Closes after all that was sent before.</summary>
    public void Close(int code, string reason)
    {
        if (isClosedByOwner)
        {
            return;
        }

        isClosedByOwner = true;
        if (!isOpen)
        {
            lifetime.Cancel();
            return;
        }

        isOpen = false;
        lifetime.CancelAfter(CloseTimeout);
        Utf8.FromUtf16(reason, stackalloc byte[MaxReasonBytes], out var fitting, out _);
        Send(new Frame(WebSocketMessageType.Close, [], 0, CanTravel(code) ? code : GoingAway, reason[..fitting]));
    }

    /// <summary>Some codes only tell an owner what happened and may not stand in a frame.</summary>
    private static bool CanTravel(int code) => code is >= 1000 and < 5000 and not (1004 or 1005 or 1006 or 1015);

    private async Task Run()
    {
        var wasOpen = false;
        try
        {
            // The owner's protocol has its own heartbeat.
            socket.Options.KeepAliveInterval = TimeSpan.Zero;
            await socket.ConnectAsync(new Uri(url), lifetime.Token).ConfigureAwait(false);
            wasOpen = true;
            isOpen = true;
            Raise(new SocketEvent(EventKind.Opened));
            await Receive().ConfigureAwait(false);
        }
        catch (Exception) when (hasEnded)
        {
            // The peer closed and was gone before the answer.
        }
        catch (Exception exception)
        {
            isOpen = false;
            var isLost = wasOpen && exception is OperationCanceledException or IOException
                or WebSocketException { WebSocketErrorCode: WebSocketError.ConnectionClosedPrematurely };
            Raise(isLost
                ? new SocketEvent(EventKind.Closed, exception.Message, Code: ConnectionLost)
                : new SocketEvent(EventKind.Failed, exception.Message, Exception: exception));
        }
        finally
        {
            socket.Dispose();
        }
    }

    private async Task Receive()
    {
        var buffer = new ArrayBufferWriter<byte>(4096);
        while (true)
        {
            var received = await socket.ReceiveAsync(buffer.GetMemory(1024), lifetime.Token).ConfigureAwait(false);
            if (received.MessageType == WebSocketMessageType.Close)
            {
                await AnswerClose().ConfigureAwait(false);
                return;
            }

            buffer.Advance(received.Count);
            if (!received.EndOfMessage)
            {
                continue;
            }

            Raise(new SocketEvent(
                EventKind.Message,
                Data: buffer.WrittenSpan.ToArray(),
                IsText: received.MessageType == WebSocketMessageType.Text));
            if (buffer.Capacity <= KeptBufferBytes)
            {
                buffer.ResetWrittenCount();
            }
            else
            {
                buffer = new ArrayBufferWriter<byte>(4096);
            }
        }
    }

    private async Task AnswerClose()
    {
        isOpen = false;
        hasEnded = true;
        var code = (ushort)(socket.CloseStatus ?? WebSocketCloseStatus.NormalClosure);
        Raise(new SocketEvent(EventKind.Closed, socket.CloseStatusDescription ?? "", Code: code));
        if (socket.State == WebSocketState.CloseReceived)
        {
            lifetime.CancelAfter(CloseTimeout);
            await socket.CloseOutputAsync(
                (WebSocketCloseStatus)(CanTravel(code) ? code : GoingAway), null, lifetime.Token).ConfigureAwait(false);
        }
    }

    private void Raise(SocketEvent happened)
    {
        if (!isClosedByOwner)
        {
            events.Enqueue(happened);
        }
    }

    private void Send(Frame frame)
    {
        lock (sendGate)
        {
            if (isSending)
            {
                waitingFrames.Enqueue(frame);
                return;
            }

            isSending = true;
        }

        _ = SendInOrder(frame);
    }

    private async Task SendInOrder(Frame frame)
    {
        while (true)
        {
            try
            {
                await (frame.Type == WebSocketMessageType.Close
                    ? new ValueTask(socket.CloseOutputAsync((WebSocketCloseStatus)frame.Code, frame.Reason, lifetime.Token))
                    : socket.SendAsync(frame.Data.AsMemory(0, frame.Length), frame.Type, true, lifetime.Token))
                    .ConfigureAwait(false);
            }
            catch (Exception)
            {
                // The receiving side notices the cut and tells the owner.
                socket.Abort();
            }

            if (frame.IsPooled)
            {
                ArrayPool<byte>.Shared.Return(frame.Data);
            }

            lock (sendGate)
            {
                if (!waitingFrames.TryDequeue(out frame))
                {
                    isSending = false;
                    return;
                }
            }
        }
    }

    private readonly record struct SocketEvent(
        EventKind Kind,
        string? Text = null,
        byte[]? Data = null,
        bool IsText = false,
        ushort Code = 0,
        Exception? Exception = null);

    private readonly record struct Frame(
        WebSocketMessageType Type, byte[] Data, int Length, int Code = 0, string? Reason = null, bool IsPooled = false);
}
