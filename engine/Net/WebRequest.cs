using System.Buffers;
using System.Net;
using System.Text;

namespace Engine.Net;

/// <summary>
/// One HTTP request with its answer. Redirects are followed and compressed bodies unpacked. Failures are outcomes,
/// never exceptions.
/// </summary>
public sealed class WebRequest(string method, string address) : IDisposable
{
    private const int MaxRedirects = 20;
    private const int ChunkBytes = 64 << 10;

    // The most that is preallocated for a Content-Length header, which a server may overstate.
    private const int MaxAnnouncedBytes = 64 << 20;

    private static readonly HttpClient client = new(new SocketsHttpHandler
    {
        // We follow redirects ourselves: the handler wouldn't let us check their targets.
        AllowAutoRedirect = false,
        Proxy = new SystemProxy(),
        AutomaticDecompression = DecompressionMethods.All,
        UseCookies = false,
        // Connections are renewed now and then, or a moved host would never be noticed.
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    private readonly Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
    private readonly CancellationTokenSource abort = new();
    private WebRequestOperation? operation;
    private Answer answer = Answer.None;

    public string Method { get; } = method;

    public string Address { get; } = address;

    /// <summary>Sent as it stands; none for a request without a body.</summary>
    public byte[]? Body { get; set; }

    /// <summary>For the whole request, its answer's body included; 0 for no time-out.</summary>
    public int TimeoutSeconds { get; set; }

    /// <summary>How long to wait for the answer's head, and then for each next piece of its body; 0 for ever.</summary>
    public int SilenceSeconds { get; set; }

    /// <summary>
    /// A larger answer, counted after unpacking, ends the request as <see cref="WebRequestOutcome.TooLarge"/>. An error's
    /// page is cut off there instead.
    /// </summary>
    public long MaxResponseBytes { get; set; } = Array.MaxLength;

    /// <summary>Takes a successful answer's body in place of <see cref="Data"/>, on a worker thread, until the request is done.</summary>
    public Stream? Destination { get; set; }

    /// <summary>Asked on a worker thread before a redirect is followed. One from https to plain http never is.</summary>
    public Func<Uri, bool>? AllowsRedirect { get; set; }

    public WebRequestOutcome Outcome => answer.Outcome;

    /// <summary>The HTTP status; 0 while no whole answer has come.</summary>
    public int ResponseCode => answer.Code;

    /// <summary>What went wrong, in a few words; empty after a success.</summary>
    public string Error => answer.Error;

    public byte[] Data => answer.Body;

    /// <summary>The answer's body read as UTF-8.</summary>
    public string Text
    {
        get
        {
            ReadOnlySpan<byte> body = answer.Body;
            return Encoding.UTF8.GetString(body.StartsWith(Encoding.UTF8.Preamble) ? body[3..] : body);
        }
    }

    internal TimeProvider Clock { get; init; } = TimeProvider.System;

    public static WebRequest Get(string address) => new("GET", address);

    /// <exception cref="ArgumentException">The name or the value holds a line break.</exception>
    public void SetHeader(string name, string value)
    {
        if (name.AsSpan().ContainsAny('\r', '\n', '\0') || value.AsSpan().ContainsAny('\r', '\n', '\0'))
        {
            throw new ArgumentException($"Header '{name.ReplaceLineEndings(" ")}' holds a line break.");
        }

        headers[name] = value;
    }

    /// <summary>A header of the answer, or none; several values are joined by ", ".</summary>
    public string? GetResponseHeader(string name) => answer.Headers.GetValueOrDefault(name);

    public WebRequestOperation Send()
    {
        if (operation is not null)
        {
            throw new InvalidOperationException("The request was already sent.");
        }

        operation = new WebRequestOperation();
        _ = Run(operation, SynchronizationContext.Current);
        return operation;
    }

    /// <summary>Ends a request in flight; it completes as <see cref="WebRequestOutcome.Aborted"/>.</summary>
    public void Abort() => abort.Cancel();

    public void Dispose() => Abort();

    private async Task Run(WebRequestOperation sent, SynchronizationContext? loop)
    {
        Answer result = await Exchange().ConfigureAwait(false);
        if (loop is null)
        {
            Complete();
        }
        else
        {
            loop.Post(_ => Complete(), null);
        }

        void Complete()
        {
            answer = result;
            sent.Complete();
        }
    }

    private async Task<Answer> Exchange()
    {
        try
        {
            using var total = new CancellationTokenSource(Span(TimeoutSeconds), Clock);
            using var silence = new CancellationTokenSource(Span(SilenceSeconds), Clock);
            using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort.Token, total.Token, silence.Token);
            using HttpResponseMessage response = await Follow(Heard, limit.Token).ConfigureAwait(false);
            return await Receive(response, Heard, limit.Token).ConfigureAwait(false);

            void Heard() => silence.CancelAfter(Span(SilenceSeconds));
        }
        catch (OperationCanceledException)
        {
            return abort.IsCancellationRequested
                ? Answer.Failed(WebRequestOutcome.Aborted, "Request aborted")
                : Answer.Failed(WebRequestOutcome.TimedOut, "Request timeout");
        }
        catch (HttpRequestException exception)
            when (exception.HttpRequestError == HttpRequestError.SecureConnectionError)
        {
            // The outer message only points to the inner one.
            return Answer.Failed(WebRequestOutcome.ConnectionError, exception.GetBaseException().Message);
        }
        catch (Exception exception)
        {
            return Answer.Failed(WebRequestOutcome.ConnectionError, exception.Message);
        }

        static TimeSpan Span(int seconds) => seconds > 0 ? TimeSpan.FromSeconds(seconds) : Timeout.InfiniteTimeSpan;
    }

    /// <summary>Follows redirects and returns the last response's headers; that is a redirect only if it was refused.</summary>
    private async Task<HttpResponseMessage> Follow(Action heard, CancellationToken limit)
    {
        var hop = new WebRequestHop(new HttpMethod(Method), new Uri(Address), Body);
        while (true)
        {
            using HttpRequestMessage request = hop.ToMessage(headers);
            HttpResponseMessage response =
                await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit).ConfigureAwait(false);
            heard();
            if (hop.Next(response) is not { Redirects: <= MaxRedirects } next || AllowsRedirect?.Invoke(next.Address) == false)
            {
                return response;
            }

            response.Dispose();
            hop = next;
        }
    }

    private async Task<Answer> Receive(HttpResponseMessage response, Action heard, CancellationToken limit)
    {
        bool isSuccess = response.IsSuccessStatusCode;

        // A download has no use for an error's page, and one that stalls or breaks off would hide the status.
        bool readsBody = isSuccess || Destination is null;
        long room = MaxResponseBytes;
        long announced = Destination is null ? Math.Min(response.Content.Headers.ContentLength ?? 0, room) : 0;
        using var memory = new MemoryStream((int)Math.Min(announced, MaxAnnouncedBytes));
        Stream body = await response.Content.ReadAsStreamAsync(limit).ConfigureAwait(false);
        using IMemoryOwner<byte> chunk = MemoryPool<byte>.Shared.Rent(ChunkBytes);
        while (readsBody && room >= 0 && await body.ReadAsync(chunk.Memory, limit).ConfigureAwait(false) is > 0 and int count)
        {
            heard();
            try
            {
                (Destination ?? memory).Write(chunk.Memory.Span[..(int)Math.Min(count, room)]);
            }
            catch (Exception exception)
            {
                return Answer.Failed(WebRequestOutcome.WriteError, exception.Message);
            }

            room -= count;
        }

        if (isSuccess && room < 0)
        {
            return Answer.Failed(WebRequestOutcome.TooLarge, $"Response is larger than {MaxResponseBytes} bytes");
        }

        int code = (int)response.StatusCode;
        string redirect = code is >= 300 and < 400 && response.Headers.Location is { } to ? $": not followed to {to}" : "";
        return new Answer(
            isSuccess ? WebRequestOutcome.Success : WebRequestOutcome.StatusError,
            code,
            isSuccess ? "" : $"HTTP {code} {response.ReasonPhrase}".TrimEnd() + redirect,
            response.Headers.Concat(response.Content.Headers).ToDictionary(
                header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase),
            memory.Length == memory.Capacity ? memory.GetBuffer() : memory.ToArray());
    }

    private sealed record Answer(
        WebRequestOutcome Outcome, int Code, string Error, IReadOnlyDictionary<string, string> Headers, byte[] Body)
    {
        public static readonly Answer None = Failed(WebRequestOutcome.Pending, "");

        public static Answer Failed(WebRequestOutcome outcome, string error) =>
            new(outcome, 0, error, new Dictionary<string, string>(), []);
    }
}
