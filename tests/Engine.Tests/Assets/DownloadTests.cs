/*
 * Downloads asset bundles from a local web server that misbehaves on demand, and checks what is
 * retried, what is kept on disk and how much memory it takes. Serve packs random bytes into a
 * bundle and gives its address, length and hash; a test then opens that location, and Answer
 * spends one word of m_Script on each request until the words run out and the whole file is sent.
 * m_Script has to be set before the download starts, and Serve needs the server that
 * InitializeAsync has started.
 */
using System.Net;
using System.Security.Cryptography;
using System.Text;
using DevServer;
using Engine.Assets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using WebRequest = Engine.Net.WebRequest;

namespace Engine.Tests.Assets;

/// <summary>A bundle from a real server that misbehaves in one way for each request, and then serves it.</summary>
public sealed class DownloadTests : IAsyncLifetime
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("download").FullName;
    /// <summary>
    /// Without this option the waiting test could go on inside SetResult, on the server's own
    /// request, and dispose the cache from there.
    /// </summary>
    private readonly TaskCompletionSource m_Stalled = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly BundleCache m_Cache = new();
    private string[] m_Script = [];
    private int m_Requests;
    private byte[] m_Content = [];
    private LocalServer m_Server = null!;

    private string BundleFile => Directory.GetFiles(m_Folder, "*.bundle").Single();

    /// <summary>
    /// Lists whatever lies in the folder, so a half-written file would show up here too.
    /// </summary>
    private string[] Kept => Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "Bundles"));

    public async ValueTask InitializeAsync()
    {
        AppFacts.DataFolder = Path.Combine(m_Folder, "data");
        m_Server = await LocalServer.StartAsync(more: endpoints => endpoints.MapGet("/bundle", Answer));
    }

    public async ValueTask DisposeAsync()
    {
        // The cache goes first, which ends downloads still under way; then the server can stop and
        // the folder has no more users. One test has disposed the cache already, so a second
        // Dispose must do no harm.
        m_Cache.Dispose();
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    /// <summary>
    /// The count includes the request that succeeds: "503 cut" fails twice and the third request
    /// finds the script used up. "moved" needs two because the redirect leads back to the same
    /// address. Three server errors in a row use up the attempts, and the last one is reported.
    /// </summary>
    [Theory]
    [InlineData("503 cut", 3, null)]
    [InlineData("short 429", 3, null)]
    [InlineData("stall", 2, null)]
    [InlineData("moved", 2, null)]
    [InlineData("500 500 502", 3, "HTTP 502")]
    [InlineData("404", 1, "HTTP 404")]
    [InlineData("stalled404", 1, "HTTP 404")]
    [InlineData("endless", 1, "larger than")]
    [InlineData("astray", 1, "not followed to http://cdn.example/")]
    public async Task OnlyAFaultThatMayPassIsTriedAgain(string answers, int expectedRequests, string? fault)
    {
        m_Script = answers.Split(' ');
        Task<Bundle> open = m_Cache.Open(Serve(200_000));
        if (fault == null)
        {
            Assert.Equal(200_000, (await open).Read("noise").Length);
            Assert.Equal(m_Content, File.ReadAllBytes(Assert.Single(Kept)));
        }
        else
        {
            Assert.Contains(fault, (await Assert.ThrowsAsync<HttpRequestException>(() => open)).Message);
            Assert.Empty(Kept);
        }

        Assert.Equal(expectedRequests, m_Requests);
    }

    [Fact]
    public async Task ABundleIsNeverInMemory()
    {
        BundleLocation location = Serve(40 << 20);
        // Taken after Serve, whose own arrays hold the 40 MiB. The count covers all threads, the
        // server's included, and must grow by no more than 10 MiB.
        long before = GC.GetTotalAllocatedBytes(precise: true);
        await m_Cache.Open(location);
        Assert.InRange(GC.GetTotalAllocatedBytes(precise: true) - before, 0, 10 << 20);
    }

    [Fact]
    public async Task ClosingEndsADownloadAndLeavesNoHalfOfIt()
    {
        m_Script = ["stall"];
        Task<Bundle> open = m_Cache.Open(Serve(200_000));
        // Half of the bundle has been written by now, so Dispose meets a download in progress.
        // Kept is read before the task is awaited: the partial file must be gone when Dispose
        // returns.
        await m_Stalled.Task;
        m_Cache.Dispose();
        Assert.Empty(Kept);
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => open);
    }

    [Fact]
    public async Task ADiskThatFillsUpIsNotTakenForABadLine()
    {
        // A MemoryStream over a given array can't grow, so the bundle overruns it after 1000
        // bytes. ThrowsAsync accepts no derived type, and the single request shows that nothing
        // was retried.
        var tooSmall = new MemoryStream(new byte[1000]);
        await Assert.ThrowsAsync<IOException>(() => BundleDownload.Into(tooSmall, Serve(200_000), CancellationToken.None));
        Assert.Equal(1, m_Requests);
    }

    [Fact]
    public async Task OnlyOtherMachinesAreReachedThroughTheProxy()
    {
        await using LocalServer proxy = await LocalServer.StartAsync(more: endpoints => endpoints.MapGet("/bundle", () => "the proxy"));
        IWebProxy before = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy(proxy.Address, BypassOnLocal: false);
        try
        {
            // A bundle fetched through the proxy would be the text "the proxy", which has neither
            // the length nor the hash of the location, so Open would fail.
            await m_Cache.Open(Serve(1000));
            using var request = WebRequest.Get("http://cdn.example/bundle");
            await request.Send().Task;
            Assert.Equal("the proxy", request.Text);
        }
        finally
        {
            HttpClient.DefaultProxy = before;
        }
    }

    [Theory]
    [InlineData("")]
    [InlineData("\"signature\": \"AAAA\",")]
    public void NothingIsBuiltFromACatalogBeforeItsSignatureIsChecked(string signature)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        byte[] file = Encoding.UTF8.GetBytes($$"""{ {{signature}} "catalog": { "id": [{{string.Join(',', new int[2_000_000])}}] } }""");
        // The file, about 4 MB of zeros and commas, is built before this point. Reading its list
        // of ids would take far more than the 1 MiB allowed below.
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<UnsafeContentException>(() => CatalogFile.Read(file, key));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    private BundleLocation Serve(int bytes)
    {
        // Random bytes don't compress, so the bundle can't come out much smaller than asked for.
        File.WriteAllBytes(Path.Combine(m_Folder, "noise"), RandomNumberGenerator.GetBytes(bytes));
        var packer = new CatalogPacker("test");
        packer.Add("noise", "noise", Path.Combine(m_Folder, "noise"));
        packer.Write(Path.Combine(m_Folder, "catalog.json"), key: null);
        m_Content = File.ReadAllBytes(BundleFile);
        return new BundleLocation($"{m_Server.Address}/bundle", m_Content.Length, Convert.ToHexStringLower(SHA256.HashData(m_Content)));
    }

    private async Task Answer(HttpContext context)
    {
        HttpResponse response = context.Response;
        // Requests come in on the server's threads, hence the Interlocked. The first one gets
        // index 0, and an index past the end gives null, which means the whole file.
        string? step = m_Script.ElementAtOrDefault(Interlocked.Increment(ref m_Requests) - 1);
        switch (step)
        {
            case null:
                await response.SendFileAsync(BundleFile);
                break;
            case "short":
                // The response ends in good order without a stated length, so the client can tell
                // that half is missing only from the location's length or hash.
                await SendHalf();
                break;
            case "cut":
                await SendHalf();
                context.Abort();
                break;
            case "stall":
                await SendHalf();
                m_Stalled.SetResult();
                await Task.Delay(Timeout.Infinite, context.RequestAborted);
                break;
            case "stalled404":
                response.StatusCode = StatusCodes.Status404NotFound;
                // Sends the status without a body that ever ends: the client has to judge by the
                // status alone.
                await response.Body.FlushAsync();
                await Task.Delay(Timeout.Infinite, context.RequestAborted);
                break;
            case "moved" or "astray":
                response.Redirect(step == "moved" ? "/bundle" : "http://cdn.example/");
                break;
            default:
                response.StatusCode = step == "endless" ? StatusCodes.Status200OK : int.Parse(step);
                // The body goes on until the client hangs up, for error codes as well, so a client
                // that reads it to the end would never finish.
                while (!context.RequestAborted.IsCancellationRequested)
                {
                    await SendHalf();
                }

                break;
        }

        ValueTask SendHalf() => response.Body.WriteAsync(m_Content.AsMemory(0, m_Content.Length / 2));
    }
}
