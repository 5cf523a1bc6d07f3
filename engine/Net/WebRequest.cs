using System.Net;
using System.Text;

namespace Engine.Net;

/// <summary>
/// One HTTP request with its answer. Redirects are followed and compressed bodies unpacked. Failures are outcomes,
/// never exceptions.
/// </summary>
public sealed class WebRequest(string method, string address) : IDisposable
{
    private static readonly HttpClient Client = new(new SocketsHttpHandler
    {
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

    /// <summary>A larger answer, counted after unpacking, ends the request as <see cref="WebRequestOutcome.TooLarge"/>.</summary>
    public int MaxResponseBytes { get; set; } = Array.MaxLength;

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

        operation = new WebRequestOperation(this);
        _ = Run(operation, SynchronizationContext.Current);
        return operation;
    }

    /// <summary>Ends a request in flight; it completes as <see cref="WebRequestOutcome.Aborted"/>.</summary>
    public void Abort() => abort.Cancel();

    public void Dispose() => Abort();

    private async Task Run(WebRequestOperation sent, SynchronizationContext? loop)
    {
        var result = await Exchange().ConfigureAwait(false);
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
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort.Token);
        if (TimeoutSeconds > 0)
        {
            limit.CancelAfter(TimeSpan.FromSeconds(TimeoutSeconds));
        }

        try
        {
            using var request = BuildMessage();
            using var response = await Client
                .SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
            await response.Content.LoadIntoBufferAsync(MaxResponseBytes, limit.Token).ConfigureAwait(false);
            return new Answer(
                response.IsSuccessStatusCode ? WebRequestOutcome.Success : WebRequestOutcome.StatusError,
                (int)response.StatusCode,
                response.IsSuccessStatusCode ? "" : $"HTTP {(int)response.StatusCode} {response.ReasonPhrase}".TrimEnd(),
                response.Headers.Concat(response.Content.Headers).ToDictionary(
                    header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase),
                await response.Content.ReadAsByteArrayAsync(CancellationToken.None).ConfigureAwait(false));
        }
        catch (OperationCanceledException)
        {
            return abort.IsCancellationRequested
                ? Answer.Failed(WebRequestOutcome.Aborted, "Request aborted")
                : Answer.Failed(WebRequestOutcome.TimedOut, "Request timeout");
        }
        catch (HttpRequestException exception)
            when (exception.HttpRequestError == HttpRequestError.ConfigurationLimitExceeded)
        {
            return Answer.Failed(WebRequestOutcome.TooLarge, $"Response is larger than {MaxResponseBytes} bytes");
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
    }

    private HttpRequestMessage BuildMessage()
    {
        var message = new HttpRequestMessage(new HttpMethod(Method), new Uri(Address));
        if (Body is not null)
        {
            message.Content = new ByteArrayContent(Body);
        }

        foreach (var (name, value) in headers)
        {
            if (!message.Headers.TryAddWithoutValidation(name, value)
                && !(message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value))
            {
                throw new FormatException($"'{name}' is no valid header name");
            }
        }

        return message;
    }

    private sealed record Answer(
        WebRequestOutcome Outcome, int Code, string Error, IReadOnlyDictionary<string, string> Headers, byte[] Body)
    {
        public static readonly Answer None = Failed(WebRequestOutcome.Pending, "");

        public static Answer Failed(WebRequestOutcome outcome, string error) =>
            new(outcome, 0, error, new Dictionary<string, string>(), []);
    }
}
