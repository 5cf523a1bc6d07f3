using System.IO.Compression;
using System.Net.Sockets;
using System.Text;
using DevServer;
using Engine.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;

namespace Sdk.Tests.Net;

public sealed class WebRequestTests : IAsyncLifetime
{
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
        routes.MapGet("/text", () => Results.Bytes([.. Encoding.UTF8.Preamble, .. "你好"u8]));
        routes.MapGet("/zeros", async context =>
        {
            context.Response.Headers.ContentEncoding = "gzip";
            await using var packed = new GZipStream(context.Response.Body, CompressionLevel.Fastest);
            await packed.WriteAsync(new byte[100_000]);
        });
        routes.MapGet("/cut", async context =>
        {
            context.Response.ContentLength = 100;
            await context.Response.WriteAsync("only this");
            await context.Response.Body.FlushAsync();
            context.Abort();
        });
        routes.MapGet("/silent", context => Task.Delay(Timeout.Infinite, context.RequestAborted));
    });

    public async ValueTask DisposeAsync() => await server.DisposeAsync();

    [Fact]
    public async Task SendsBodyAndHeadersAndReadsTheAnswer()
    {
        using var request = new WebRequest("POST", server.Address + "/echo") { Body = [1, 0, 255] };
        request.SetHeader("Content-Type", "application/x-test");
        request.SetHeader("X-Sent", "replaced");
        request.SetHeader("x-sent", "a+b");
        await request.Send().Task;

        Assert.Equal(WebRequestOutcome.Success, request.Outcome);
        Assert.Equal(200, request.ResponseCode);
        Assert.Equal("", request.Error);
        Assert.Equal([1, 0, 255], request.Data);
        Assert.Equal("application/x-test|a+b|POST", request.GetResponseHeader("x-seen"));
        Assert.Null(request.GetResponseHeader("X-Other"));
    }

    [Theory]
    [InlineData("/missing", WebRequestOutcome.StatusError, 404, "HTTP 404 Not Found", "no such thing")]
    [InlineData("/moved", WebRequestOutcome.Success, 200, "", "你好")]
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
        Assert.True(error is null ? request.Error.Length > 0 : request.Error == error, request.Error);
    }

    [Fact]
    public async Task SaysWhyAProtectedConnectionFailed()
    {
        using var request = WebRequest.Get(server.Address.Replace("http", "https"));
        await request.Send().Task;

        Assert.Equal(WebRequestOutcome.ConnectionError, request.Outcome);
        Assert.DoesNotContain("see inner exception", request.Error);
    }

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
        var operation = request.Send();
        request.Abort();
        await operation.Task;

        Assert.Equal(WebRequestOutcome.Aborted, request.Outcome);
    }

    [Fact]
    public void RefusesHeadersThatWouldForgeOthers() =>
        Assert.Throws<ArgumentException>(() => WebRequest.Get("").SetHeader("X", "a\r\nAuthorization: b"));

    [Fact]
    public void CompletesOnTheLoopThatSentIt()
    {
        var loop = new PumpedContext();
        var before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(loop);
        try
        {
            using var request = WebRequest.Get(server.Address + "/text");
            var operation = request.Send();
            var completedOn = new List<int>();
            operation.Completed += _ => completedOn.Add(Environment.CurrentManagedThreadId);

            loop.WaitForWork();
            Assert.False(operation.IsDone);
            Assert.Equal(WebRequestOutcome.Pending, request.Outcome);

            loop.Pump();
            Assert.True(operation.IsDone);
            Assert.Equal(WebRequestOutcome.Success, request.Outcome);

            operation.Completed += _ => completedOn.Add(Environment.CurrentManagedThreadId);
            Assert.Equal([Environment.CurrentManagedThreadId, Environment.CurrentManagedThreadId], completedOn);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(before);
        }
    }
}
