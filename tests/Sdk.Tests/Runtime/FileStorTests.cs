/*
 * Tests uploading and downloading through FileStor against a local server with extra routes that
 * refuse, fail or answer oddly. An upload first asks with an OPTIONS request and then posts the
 * file, so a route can refuse at either step. The store takes its addresses from the HTTP invoker,
 * from its constructor or, behind another kind of invoker, from the file service. xUnit creates
 * the class anew for each test and awaits InitializeAsync first, so the tests do not share a
 * server.
 */
using DevServer;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Tavu;
using Tavu.Scheme;
using FileStream = Tavu.FileStream;

namespace Sdk.Tests.Runtime;

public sealed class FileStorTests : IAsyncLifetime
{
    private readonly HttpServiceInvoker invoker = new();
    private LocalServer server = null!;

    public async ValueTask InitializeAsync()
    {
        server = await LocalServer.StartAsync(more: routes =>
        {
            routes.MapMethods("/refusing/id", ["OPTIONS"], () => """{"code":7,"error":"full"}""");
            routes.MapMethods("/closed/id", ["OPTIONS"], () => Results.Text("closed", statusCode: 403));
            routes.Map("/huge/id", () => Results.Bytes(new byte[ServiceInvoker.MaxReceivedBytes + 1]));
            // Takes the bytes as hex and writes them raw, so the charset named in the header and
            // the actual encoding can be combined freely.
            routes.Map("/text/{charset}/{hex}/{status}/id", (HttpContext context, string charset, string hex, int status) =>
            {
                context.Response.StatusCode = status;
                context.Response.ContentType = $"application/json; charset={charset}";
                return context.Response.Body.WriteAsync((byte[])[.. "{\"data\":\""u8, .. Convert.FromHexString(hex), .. "\"}"u8]).AsTask();
            });
            foreach ((string path, int status, string answer) in new[]
            {
                ("/created/id", 201, """{"code":0}"""),
                ("/failing/id", 200, """{"code":8,"error":"disk"}"""),
                ("/mute/id", 200, ""),
            })
            {
                // An empty 204 answer to OPTIONS lets the upload go ahead, so these three routes
                // fail only at the POST.
                routes.MapMethods(path, ["OPTIONS"], () => Results.NoContent());
                routes.MapPost(path, () => Results.Text(answer, statusCode: status));
            }
        });
        // The two extra slashes must be trimmed; the URLs checked in the tests have a single one
        // after the address.
        invoker.Attach(server.ApiAddress + "//", JwtUtils.genServerJwtToken(LocalServer.AppKey, 1, 2, 0, 0, 1));
    }

    public async ValueTask DisposeAsync() => await server.DisposeAsync();

    [Theory]
    [InlineData("album", "album")]
    [InlineData(null, "")]
    public async Task FilesComeBackAsTheyWent(string? resID, string ending)
    {
        using var store = new FileStor(invoker, resID);
        // A null resID still leaves the slash at the end of both URLs.
        Assert.Equal($"{server.ApiAddress}/file.FileService.UploadFile/{ending}", store.UploadURL);
        Assert.Equal($"{server.ApiAddress}/file.FileService.DownloadFile/{ending}", store.DownloadURL);

        byte[] data = new byte[100_000];
        Random.Shared.NextBytes(data);
        // Only the last part of the path becomes the Filename. The quotes and the non-ASCII
        // character in it must survive being sent in a header.
        using var sent = new FileStream(new MemoryStream(data), "some/where/图 \"1\".png");
        Assert.Equal("图 \"1\".png", sent.Filename);
        Assert.Equal("a/图 1.png", await store.UploadFile("a/图 1.png", sent));
        // A finished upload closes the stream it was given, so the caller cannot send it a second
        // time.
        Assert.False(sent.Stream!.CanRead);

        FileStream got = await store.DownloadFile("a/图 1.png");
        Assert.Equal(("图 1.png", 0L), (got.Filename, got.Filesize));
        using var copy = new MemoryStream();
        await got.Stream!.CopyToAsync(copy);
        Assert.Equal(data, copy.ToArray());
        got.Dispose();
        // The second Dispose must do nothing; ResponseMessage is null once the first has run.
        got.Dispose();
        Assert.Null(got.ResponseMessage);

        Assert.Equal(data.Length, (await store.StatFile("a/图 1.png")).Data!.Entry!.Size);
        ServiceException error = await Assert.ThrowsAsync<ServiceException>(() => store.DownloadFile("b"));
        Assert.Equal((404, "file not found"), (error.Code, error.Error));
    }

    /// <summary>
    /// A refusal at OPTIONS comes before the file is read and leaves the stream open for another
    /// try; a failure at the POST has used it up. Status 201 fails even though its body says code
    /// 0, and the whole body becomes the error text.
    /// </summary>
    [Theory]
    [InlineData("refusing", 7, "full", true)]
    [InlineData("closed", 403, "closed", true)]
    [InlineData("created", 201, """{"code":0}""", false)]
    [InlineData("failing", 8, "disk", false)]
    public async Task ARefusedUploadFails(string path, int code, string text, bool keepsStream)
    {
        // The slashes at the end are trimmed and the resID is appended, so "/refusing//" turns
        // into the mapped route "/refusing/id".
        using var store = new FileStor(invoker, "id", $"{server.Address}/{path}//", server.Address);
        using var file = new FileStream(new MemoryStream([1]), "f");
        ServiceException error = await Assert.ThrowsAsync<ServiceException>(() => store.UploadFile("f", file));
        Assert.Equal((code, text), (error.Code, error.Error));
        Assert.Equal(keepsStream, file.Stream!.CanRead);
    }

    [Fact]
    public async Task AnUploadWithoutAnAnswerFails()
    {
        using var store = new FileStor(invoker, "id", server.Address + "/mute", server.Address);
        using var file = new FileStream(new MemoryStream([1]), "f");
        // The POST returns 200 with an empty body. That must not pass for success, as nothing
        // confirms that the file was stored.
        await Assert.ThrowsAsync<InvalidDataException>(() => store.UploadFile("f", file));
    }

    /// <summary>
    /// The hex is the same character in UTF-8 and in GBK. "utf8" and "utf-7" both come with UTF-8
    /// bytes and must be read as such, and a quoted charset name works like a bare one.
    /// </summary>
    [Theory]
    [InlineData("utf8", "E59BBE")]
    [InlineData("gbk", "CDBC")]
    [InlineData("\"GBK\"", "CDBC")]
    [InlineData("utf-7", "E59BBE")]
    public async Task AnswersAreReadWhateverCharsetTheyName(string charset, string hex)
    {
        string address = $"{server.Address}/text/{charset}/{hex}";
        // The same text is served with status 200 for the upload and 404 for the download, so the
        // success path and the error path both have to decode it.
        using var store = new FileStor(invoker, "id", address + "/200", address + "/404");
        using var file = new FileStream(new MemoryStream([1]), "f");
        Assert.Equal("图", await store.UploadFile("f", file));
        Assert.Equal("""{"data":"图"}""", (await Assert.ThrowsAsync<ServiceException>(() => store.DownloadFile("f"))).Error);
    }

    [Fact]
    public async Task OnlyAFileMayBeLargerThanTheBound()
    {
        using var store = new FileStor(invoker, "id", server.Address + "/huge", server.Address + "/huge");
        using FileStream file = await store.DownloadFile("f");
        // The bound limits answers, not files: the download may exceed it by a byte, while the
        // same body as the answer to an upload gives code 500.
        Assert.Equal(ServiceInvoker.MaxReceivedBytes + 1, file.Stream!.Length);
        Assert.Equal(500, (await Assert.ThrowsAsync<ServiceException>(() => store.UploadFile("f", file))).Code);
    }

    /// <summary>
    /// The third column is the parameter the exception must name. An address has to be absolute and
    /// also HTTP: the ws address is absolute and is still refused.
    /// </summary>
    [Theory]
    [InlineData("", "http://127.0.0.1", "uploadURL")]
    [InlineData("http://127.0.0.1", "/relative", "downloadURL")]
    [InlineData("http://127.0.0.1", "ws://127.0.0.1", "downloadURL")]
    public void GivenAddressesAreChecked(string upload, string download, string wrong) =>
        Assert.Throws<ArgumentException>(wrong, () => new FileStor(invoker, "id", upload, download));

    [Fact]
    public async Task BehindAWebSocketTheFileServiceIsAskedOnce()
    {
        int asked = 0;
        // One entry for each expected request: two unusable answers, then a good one. A fourth
        // request would run past the end of the array.
        string?[] endpoints = ["", "/relative", server.ApiAddress + "/"];
        server.Services.On<GetEndpointArgs, GetEndpointReply>(
            FileService.RouteGetEndpoint(), (_, _) => new GetEndpointReply { Endpoint = endpoints[asked++] });
        var remote = new RemoteOnly(invoker);
        using var store = new FileStor(remote, "id");
        Assert.Equal("", store.UploadURL);

        for (int wrong = 0; wrong < 2; wrong++)
        {
            // A bad answer must not be remembered; the next call has to ask again, which the
            // changed endpoint in the message shows.
            InvalidOperationException error = await Assert.ThrowsAsync<InvalidOperationException>(store.checkAndInitial);
            Assert.Equal($"the file service named no usable endpoint: '{endpoints[wrong]}'", error.Message);
        }

        await store.checkAndInitial();
        // Once an endpoint is accepted, another call must not ask again, so the count stays at
        // three.
        await store.checkAndInitial();
        Assert.Equal(3, asked);
        Assert.Equal(server.ApiAddress + "/file.FileService.UploadFile/id", store.UploadURL);
    }

    /// <summary>Has no HTTP address of its own, as a WebSocket invoker has none.</summary>
    private sealed class RemoteOnly(HttpServiceInvoker inner) : ServiceInvoker
    {
        /// <summary>
        /// Passes calls on to a real HTTP invoker, so they reach the server while the store still
        /// sees an invoker without an address.
        /// </summary>
        public override void CallAsync<T>(string method, object args, ResponseCallback<T> callback, CallOptions? callOptions) =>
            inner.CallAsync(method, args, callback, callOptions);

        public override void RawCallAsync(string method, string body, RawResponseCallback callback, CallOptions? callOptions) =>
            inner.RawCallAsync(method, body, callback, callOptions);

        public override Task<Response<T>> XCall<T>(string method, object args, CallOptions? callOptions) =>
            inner.XCall<T>(method, args, callOptions);
    }
}
