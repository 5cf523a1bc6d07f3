/*
 * Runs WebRequest against a local server whose routes each play one kind of peer: an echo,
 * redirects, an oversized or broken answer, or silence. Each test gets its own server, started in
 * InitializeAsync and stopped in DisposeAsync. A test sets up a request, awaits the task of Send
 * and then reads Outcome, ResponseCode, Text and Error, since failures are reported there and not
 * thrown. Time and the thread of completion are controlled through a fake clock and a
 * PumpedContext.
 */
using System.IO.Compression;
using System.IO.Pipelines;
using System.Text;
using DevServer;
using Engine.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Time.Testing;

namespace Sdk.Tests.Net;

public sealed class WebRequestTests : IAsyncLifetime
{
    /// <summary>
    /// Joins a test to the /drip route: each byte written here goes out as a piece of the response
    /// body.
    /// </summary>
    private readonly Pipe drops = new();
    private LocalServer server = null!;

    public async ValueTask InitializeAsync() => server = await LocalServer.StartAsync(more: routes =>
    {
        routes.MapPost("/echo", async context =>
        {
            context.Response.Headers["X-Seen"] =
                $"{context.Request.ContentType}|{context.Request.Headers["X-Sent"]}|{context.Request.Method}";
            await context.Request.Body.CopyToAsync(context.Response.Body);
        });
        routes.MapGet("/missing", () => Results.Text("no such thing", statusCode: 404));
        routes.MapGet("/moved", () => Results.Redirect("/text"));
        routes.MapGet("/long-missing", () => Results.Text(new string('x', 60_000), statusCode: 404));
        routes.MapGet("/circle", () => Results.Redirect("/circle"));
        // The relative Location is resolved against /redirect/{code}, so "../seen" leads to /seen.
        routes.MapPost("/redirect/{code}", (int code, HttpResponse response) =>
        {
            response.Headers.Location = "../seen";
            return Results.StatusCode(code);
        });
        // Accepts any method and answers with what arrived, as
        // method|length|type|authorization|X-Sent. A missing value leaves its place empty.
        routes.Map("/seen", (HttpRequest seen) =>
            $"{seen.Method}|{seen.ContentLength}|{seen.ContentType}|{seen.Headers.Authorization}|{seen.Headers["X-Sent"]}");
        routes.MapGet("/drip", context => drops.Reader.CopyToAsync(context.Response.Body, context.RequestAborted));
        // The body starts with a byte order mark, which must not show up in Text: the /moved row
        // expects just the two characters.
        routes.MapGet("/text", () => Results.Bytes([.. Encoding.UTF8.Preamble, .. "你好"u8]));
        // 100,000 zeros pack into far less than the 50,000 bytes the test allows, so the request
        // is refused only if the limit counts unpacked bytes.
        routes.MapGet("/zeros", async context =>
        {
            context.Response.Headers.ContentEncoding = "gzip";
            await using var packed = new GZipStream(context.Response.Body, CompressionLevel.Fastest);
            await packed.WriteAsync(new byte[100_000]);
        });
        // Promises 100 bytes, sends nine and drops the connection. The flush makes sure that
        // headers and a partial body go out first.
        routes.MapGet("/cut", async context =>
        {
            context.Response.ContentLength = 100;
            await context.Response.WriteAsync("only this");
            await context.Response.Body.FlushAsync();
            context.Abort();
        });
        // Sends nothing, not even headers, until the client gives up.
        routes.MapGet("/silent", context => Task.Delay(Timeout.Infinite, context.RequestAborted));
    });

    public async ValueTask DisposeAsync() => await server.DisposeAsync();

    [Fact]
    public async Task SendsBodyAndHeadersAndReadsTheAnswer()
    {
        using var request = new WebRequest("POST", server.Address + "/echo") { Body = [1, 0, 255] };
        request.SetHeader("Content-Type", "application/x-test");
        request.SetHeader("X-Sent", "replaced");
        // Header names ignore case, so this replaces the value set just before instead of adding a
        // second one.
        request.SetHeader("x-sent", "a+b");
        await request.Send().Task;

        Assert.Equal(WebRequestOutcome.Success, request.Outcome);
        Assert.Equal(200, request.ResponseCode);
        Assert.Equal("", request.Error);
        Assert.Equal([1, 0, 255], request.Data);
        Assert.Equal("application/x-test|a+b|POST", request.GetResponseHeader("x-seen"));
        Assert.Null(request.GetResponseHeader("X-Other"));
    }

    /// <summary>
    /// Code 0 and empty text go with each outcome in which no complete answer came, even where the
    /// server had already sent status 200, as for /cut and /zeros.
    /// </summary>
    [Theory]
    [InlineData("/missing", WebRequestOutcome.StatusError, 404, "HTTP 404 Not Found", "no such thing")]
    [InlineData("/moved", WebRequestOutcome.Success, 200, "", "你好")]
    [InlineData("/circle", WebRequestOutcome.StatusError, 302, "HTTP 302 Found: not followed to /circle", "")]
    [InlineData("/cut", WebRequestOutcome.ConnectionError, 0, null, "")]
    [InlineData("/zeros", WebRequestOutcome.TooLarge, 0, "Response is larger than 50000 bytes", "")]
    [InlineData("/silent", WebRequestOutcome.TimedOut, 0, "Request timeout", "")]
    public async Task ReportsHowItEnded(string path, WebRequestOutcome outcome, int code, string? error, string text)
    {
        using var request = WebRequest.Get(server.Address + path);
        request.TimeoutSeconds = path == "/silent" ? 1 : 0;
        request.MaxResponseBytes = 50_000;
        await request.Send().Task;

        Assert.Equal((outcome, code, text), (request.Outcome, request.ResponseCode, request.Text));
        // A null in the row means that the wording is left open and only has to be there. The
        // actual error is passed on as the failure message.
        Assert.True(error is null ? request.Error.Length > 0 : request.Error == error, request.Error);
    }

    /// <summary>
    /// The page has 60,000 characters against a limit of 5. The status takes precedence over
    /// TooLarge, and the text is cut to the limit instead of being dropped.
    /// </summary>
    [Fact]
    public async Task AnErrorIsThatErrorHoweverLongItsPage()
    {
        using var request = WebRequest.Get(server.Address + "/long-missing");
        request.MaxResponseBytes = 5;
        await request.Send().Task;

        Assert.Equal((WebRequestOutcome.StatusError, 404, "xxxxx"), (request.Outcome, request.ResponseCode, request.Text));
    }

    /// <summary>
    /// After 302 and 303 the POST becomes a GET without body, length or content type. After 307 the
    /// method, the three bytes and their type stay. The Authorization place is empty in each row,
    /// though the redirect stays on the same server, while X-Sent is passed on.
    /// </summary>
    [Theory]
    [InlineData(302, "GET||||kept")]
    [InlineData(303, "GET||||kept")]
    [InlineData(307, "POST|3|a/b||kept")]
    public async Task ARedirectTakesTheBodyAlongOnlyWhereItSaysSoAndNeverTheToken(int code, string seen)
    {
        using var request = new WebRequest("POST", $"{server.Address}/redirect/{code}") { Body = [1, 2, 3] };
        request.SetHeader("Content-Type", "a/b");
        request.SetHeader("Authorization", "secret");
        request.SetHeader("X-Sent", "kept");
        await request.Send().Task;

        Assert.Equal(seen, request.Text);
    }

    /// <summary>
    /// Next returns null for a hop that must not be taken. Going from https to http or to a file is
    /// refused, while going from http to https is allowed even to another host.
    /// </summary>
    [Theory]
    [InlineData("https://a.example/", "http://a.example/", false)]
    [InlineData("http://a.example/", "file:///etc/passwd", false)]
    [InlineData("http://a.example/", "https://b.example/", true)]
    public void NoRedirectLeadsOffAProtectedConnection(string from, string to, bool isFollowed)
    {
        using var answer = new HttpResponseMessage(System.Net.HttpStatusCode.Found) { Headers = { Location = new Uri(to) } };
        Assert.Equal(isFollowed, new WebRequestHop(HttpMethod.Get, new Uri(from), null).Next(answer) is not null);
    }

    [Fact]
    public async Task ASlowAnswerIsStreamedUntilItFallsSilent()
    {
        var clock = new FakeTimeProvider();
        var arrived = new Pipe();
        using var request = new WebRequest("GET", server.Address + "/drip")
        {
            Clock = clock,
            SilenceSeconds = 10,
            Destination = arrived.Writer.AsStream(),
        };
        Task done = request.Send().Task;
        // Five silences of nine seconds make 45, well over SilenceSeconds, so the request survives
        // only if each byte restarts the count.
        for (int drop = 0; drop < 5; drop++)
        {
            await drops.Writer.WriteAsync(new byte[1]);
            // The byte has to reach Destination before the clock moves, or the nine seconds could
            // be added to the previous silence. If the request ended early, done would win the
            // race and fail the check.
            Assert.NotSame(done, await Task.WhenAny(done, arrived.Reader.AsStream().ReadExactlyAsync(new byte[1]).AsTask()));
            clock.Advance(TimeSpan.FromSeconds(9));
        }

        // Completes the silence since the last byte: 9 + 1 = 10 seconds.
        clock.Advance(TimeSpan.FromSeconds(1));
        await done;
        Assert.Equal(WebRequestOutcome.TimedOut, request.Outcome);
    }

    /// <summary>
    /// Asks the server's own port for https, where no secure connection comes about. Error has to
    /// carry the cause itself, not the outer exception's pointer to an inner one.
    /// </summary>
    [Fact]
    public async Task SaysWhyAProtectedConnectionFailed()
    {
        using var request = WebRequest.Get(server.Address.Replace("http", "https"));
        await request.Send().Task;

        Assert.Equal(WebRequestOutcome.ConnectionError, request.Outcome);
        Assert.DoesNotContain("see inner exception", request.Error);
    }

    /// <summary>
    /// An empty or malformed address, a scheme that is not supported and a port where nobody
    /// listens all end the same way, so callers need only look at Outcome.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("no address")]
    [InlineData("ftp://127.0.0.1/file")]
    [InlineData("http://127.0.0.1:1/")]
    public async Task FailsWithoutThrowingWhenNothingAnswers(string address)
    {
        using var request = WebRequest.Get(address);
        await request.Send().Task;

        Assert.Equal((WebRequestOutcome.ConnectionError, 0), (request.Outcome, request.ResponseCode));
        Assert.NotEmpty(request.Error);
    }

    [Fact]
    public async Task AbortEndsARequestInFlight()
    {
        using var request = WebRequest.Get(server.Address + "/silent");
        WebRequestOperation operation = request.Send();
        request.Abort();
        await operation.Task;

        Assert.Equal(WebRequestOutcome.Aborted, request.Outcome);
    }

    /// <summary>
    /// The line break would end the header X and start a new one. SetHeader itself refuses it,
    /// before anything is sent.
    /// </summary>
    [Fact]
    public void RefusesHeadersThatWouldForgeOthers() =>
        Assert.Throws<ArgumentException>(() => WebRequest.Get("").SetHeader("X", "a\r\nAuthorization: b"));

    /// <summary>
    /// The test is synchronous on purpose: it plays the frame loop on its own thread, and the
    /// context must be installed before Send for the completion to be posted to it.
    /// </summary>
    [Fact]
    public void CompletesOnTheLoopThatSentIt()
    {
        var loop = new PumpedContext();
        SynchronizationContext? before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(loop);
        try
        {
            using var request = WebRequest.Get(server.Address + "/text");
            WebRequestOperation operation = request.Send();
            var completedOn = new List<int>();
            operation.Completed += _ => completedOn.Add(Environment.CurrentManagedThreadId);

            // Blocks until the completion has been posted and holds it without running it. The
            // answer is in, yet the request must still look pending, because its state may change
            // only inside the loop.
            loop.WaitForWork();
            Assert.False(operation.IsDone);
            Assert.Equal(WebRequestOutcome.Pending, request.Outcome);

            loop.Pump();
            Assert.True(operation.IsDone);
            Assert.Equal(WebRequestOutcome.Success, request.Outcome);

            // A handler added after the end runs at once on the adding thread, so the list holds
            // two entries without another Pump.
            operation.Completed += _ => completedOn.Add(Environment.CurrentManagedThreadId);
            Assert.Equal([Environment.CurrentManagedThreadId, Environment.CurrentManagedThreadId], completedOn);
        }
        finally
        {
            // The context belongs to the thread, which other tests may use next, and there nobody
            // would pump this loop.
            SynchronizationContext.SetSynchronizationContext(before);
        }
    }
}
