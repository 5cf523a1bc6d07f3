using System.Buffers;
using System.Net.WebSockets;
using System.Text;
using System.Text.Unicode;

namespace Engine.Net;

/// <summary>
/// One WebSocket connection. Its events run where the owner calls <see cref="DispatchEvents"/>, so the owner needs no
/// locks; what arrives in between waits in the socket. Connecting, sending and closing return at once.
/// </summary>
public sealed class WebSocketClient(string url)
{
    private const ushort GoingAway = 1001;
    private const ushort ConnectionLost = 1006;
    private const ushort MessageTooBig = 1009;
    private const int MaxReasonBytes = 123;
    private const int KeptBufferBytes = 1 << 20;

    /// <summary>A peer that sends without pause must not hold the owner in one dispatch.</summary>
    private const int MostReads = 1000;

    /// <summary>How long a closed connection waits for the peer's answer before it is cut.</summary>
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(5);

    private static readonly HttpMessageInvoker connector = new(new SocketsHttpHandler
    {
        // A redirect would send the caller's token to an address that the caller never named.
        AllowAutoRedirect = false,
        UseCookies = false,
        Proxy = new SystemProxy(),
        PooledConnectionLifetime = TimeSpan.Zero,
        PlaintextStreamFilter = (context, _) => ValueTask.FromResult<Stream>(new ReadToEndStream(context.PlaintextStream)),
    });

    private readonly ClientWebSocket socket = new();
    private readonly CancellationTokenSource lifetime = new();
    private readonly Queue<Frame> waitingFrames = new();
    private readonly Lock sendGate = new();
    private ArrayBufferWriter<byte> buffer = new(4096);
    private Task? connecting;
    private ValueTask<ValueWebSocketReceiveResult>? receiving;
    private bool isSending;
    private volatile bool isClosedByOwner;

    public event Action? Opened;

    public event Action<WebSocketMessage>? MessageReceived;

    /// <summary>The connection could not be made, or the peer broke the protocol.</summary>
    public event Action<string, Exception?>? Failed;

    /// <summary>
    /// The peer closed, the connection was lost (1006), or a message was too large (1009). Not raised after <see cref="Close"/>.
    /// </summary>
    public event Action<ushort, string>? Closed;

    /// <summary>A larger message ends the connection with 1009.</summary>
    public int MaxMessageBytes { get; init; } = 1 << 30;

    public bool IsOpen => !isClosedByOwner && socket.State == WebSocketState.Open;

    /// <summary>The first steps, up to the proxy's choice, may take long: they too belong on another thread.</summary>
    public void Connect() => connecting = Task.Run(Open);

    /// <summary>Runs the handlers of all that happened since the last call.</summary>
    public void DispatchEvents()
    {
        if (connecting is { IsCompleted: true } attempt)
        {
            connecting = null;
            if (!attempt.IsCompletedSuccessfully)
            {
                Exception exception = attempt.Exception?.InnerException ?? new TaskCanceledException(attempt);
                socket.Dispose();
                Failed?.Invoke(exception.Message, exception);
                return;
            }

            Opened?.Invoke();
        }

        for (int reads = 0; reads < MostReads && connecting is null && receiving is { IsCompleted: true } read; reads++)
        {
            receiving = null;
            Take(read);
        }
    }

    public void Send(string text)
    {
        byte[] data = ArrayPool<byte>.Shared.Rent(Encoding.UTF8.GetMaxByteCount(text.Length));
        int length = Encoding.UTF8.GetBytes(text, data);
        Send(new Frame(WebSocketMessageType.Text, data, length, IsPooled: true));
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
        if (connecting is not null)
        {
            lifetime.Cancel();
            connecting.ContinueWith(
                attempt =>
                {
                    _ = attempt.Exception; // Nobody waits for it any more.
                    socket.Dispose();
                },
                TaskScheduler.Default);
        }
        else if (receiving is { } read)
        {
            receiving = null;
            lifetime.CancelAfter(closeTimeout);
            Utf8.FromUtf16(reason, stackalloc byte[MaxReasonBytes], out int fitting, out _);
            Send(new Frame(WebSocketMessageType.Close, [], 0, CanTravel(code) ? code : GoingAway, reason[..fitting]));

            // Reads from a peer that sends without pause complete at once and would hold this thread.
            _ = Task.Run(() => AwaitAnswer(read));
        }
    }

    /// <summary>Some close codes are only for local reporting and must not be sent in a frame.</summary>
    private static bool CanTravel(int code) => code is >= 1000 and < 5000 and not (1004 or 1005 or 1006 or 1015);

    private async Task Open()
    {
        // The owner's protocol has its own heartbeat.
        socket.Options.KeepAliveInterval = TimeSpan.Zero;
        await socket.ConnectAsync(new Uri(url), connector, lifetime.Token).ConfigureAwait(false);
        Read();
    }

    private void Read() => receiving = socket.ReceiveAsync(buffer.GetMemory(1024), lifetime.Token);

    private void Take(ValueTask<ValueWebSocketReceiveResult> read)
    {
        ValueWebSocketReceiveResult part;
        try
        {
            part = read.GetAwaiter().GetResult();
        }
        catch (Exception exception)
        {
            socket.Dispose();
            if (exception is OperationCanceledException or ObjectDisposedException or IOException or WebSocketException
                {
                    WebSocketErrorCode: WebSocketError.ConnectionClosedPrematurely or WebSocketError.InvalidState,
                })
            {
                Closed?.Invoke(ConnectionLost, exception.Message);
            }
            else
            {
                Failed?.Invoke(exception.Message, exception);
            }

            return;
        }

        if (part.MessageType == WebSocketMessageType.Close)
        {
            ushort code = (ushort)(socket.CloseStatus ?? WebSocketCloseStatus.NormalClosure);
            string reason = socket.CloseStatusDescription ?? "";
            _ = AnswerClose(code);
            Closed?.Invoke(code, reason);
            return;
        }

        if (part.Count > MaxMessageBytes - buffer.WrittenCount)
        {
            string reason = $"Message is larger than {MaxMessageBytes} bytes";
            buffer = new ArrayBufferWriter<byte>(4096);
            Read();
            Close(MessageTooBig, reason);
            Closed?.Invoke(MessageTooBig, reason);
            return;
        }

        buffer.Advance(part.Count);
        if (!part.EndOfMessage)
        {
            Read();
            return;
        }

        byte[] data = buffer.WrittenSpan.ToArray();
        if (buffer.Capacity <= KeptBufferBytes)
        {
            buffer.ResetWrittenCount();
        }
        else
        {
            buffer = new ArrayBufferWriter<byte>(4096);
        }

        // Start the next read before the handler runs, since the handler may close, dispatch or throw.
        Read();
        MessageReceived?.Invoke(new WebSocketMessage(data, part.MessageType == WebSocketMessageType.Text));
    }

    private async Task AnswerClose(ushort code)
    {
        try
        {
            lifetime.CancelAfter(closeTimeout);
            await socket.CloseOutputAsync(
                (WebSocketCloseStatus)(CanTravel(code) ? code : GoingAway), null, lifetime.Token).ConfigureAwait(false);
        }
        catch (Exception)
        {
            // The peer closed and disconnected before we could answer its close frame.
        }
        finally
        {
            lifetime.CancelAfter(Timeout.Infinite);
            socket.Dispose();
        }
    }

    /// <summary>Reads on until the peer has answered the owner's close.</summary>
    private async Task AwaitAnswer(ValueTask<ValueWebSocketReceiveResult> read)
    {
        try
        {
            while ((await read.ConfigureAwait(false)).MessageType != WebSocketMessageType.Close)
            {
                read = socket.ReceiveAsync(buffer.GetMemory(1024), lifetime.Token);
            }
        }
        catch (Exception)
        {
            // It was cut, by the peer or by the time-out.
        }
        finally
        {
            lifetime.CancelAfter(Timeout.Infinite);
            socket.Dispose();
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
                // The connection has ended. The read side reports that, after the frames received before.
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

    private readonly record struct Frame(
        WebSocketMessageType Type, byte[] Data, int Length, int Code = 0, string? Reason = null, bool IsPooled = false);
}
