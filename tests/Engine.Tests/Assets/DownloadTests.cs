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
    private readonly string folder = Directory.CreateTempSubdirectory("download").FullName;
    private readonly TaskCompletionSource stalled = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly BundleCache cache = new();
    private string[] script = [];
    private int requests;
    private byte[] content = [];
    private LocalServer server = null!;

    private string BundleFile => Directory.GetFiles(folder, "*.bundle").Single();

    private string[] Kept => Directory.GetFiles(Path.Combine(AppFacts.DataFolder, "Bundles"));

    public async ValueTask InitializeAsync()
    {
        AppFacts.DataFolder = Path.Combine(folder, "data");
        server = await LocalServer.StartAsync(more: endpoints => endpoints.MapGet("/bundle", Answer));
    }

    public async ValueTask DisposeAsync()
    {
        cache.Dispose();
        await server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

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
        script = answers.Split(' ');
        Task<Bundle> open = cache.Open(Serve(200_000));
        if (fault == null)
        {
            Assert.Equal(200_000, (await open).Read("noise").Length);
            Assert.Equal(content, File.ReadAllBytes(Assert.Single(Kept)));
        }
        else
        {
            Assert.Contains(fault, (await Assert.ThrowsAsync<HttpRequestException>(() => open)).Message);
            Assert.Empty(Kept);
        }

        Assert.Equal(expectedRequests, requests);
    }

    [Fact]
    public async Task ABundleIsNeverInMemory()
    {
        BundleLocation location = Serve(40 << 20);
        long before = GC.GetTotalAllocatedBytes(precise: true);
        await cache.Open(location);
        Assert.InRange(GC.GetTotalAllocatedBytes(precise: true) - before, 0, 10 << 20);
    }

    [Fact]
    public async Task ClosingEndsADownloadAndLeavesNoHalfOfIt()
    {
        script = ["stall"];
        Task<Bundle> open = cache.Open(Serve(200_000));
        await stalled.Task;
        cache.Dispose();
        Assert.Empty(Kept);
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => open);
    }

    [Fact]
    public async Task ADiskThatFillsUpIsNotTakenForABadLine()
    {
        var tooSmall = new MemoryStream(new byte[1000]);
        await Assert.ThrowsAsync<IOException>(() => BundleDownload.Into(tooSmall, Serve(200_000), CancellationToken.None));
        Assert.Equal(1, requests);
    }

    [Fact]
    public async Task OnlyOtherMachinesAreReachedThroughTheProxy()
    {
        await using LocalServer proxy = await LocalServer.StartAsync(more: endpoints => endpoints.MapGet("/bundle", () => "the proxy"));
        IWebProxy before = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy(proxy.Address, BypassOnLocal: false);
        try
        {
            await cache.Open(Serve(1000));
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
        long before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<UnsafeContentException>(() => CatalogFile.Read(file, key));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20);
    }

    private BundleLocation Serve(int bytes)
    {
        File.WriteAllBytes(Path.Combine(folder, "noise"), RandomNumberGenerator.GetBytes(bytes));
        var packer = new CatalogPacker("test");
        packer.Add("noise", "noise", Path.Combine(folder, "noise"));
        packer.Write(Path.Combine(folder, "catalog.json"), key: null);
        content = File.ReadAllBytes(BundleFile);
        return new BundleLocation($"{server.Address}/bundle", content.Length, Convert.ToHexStringLower(SHA256.HashData(content)));
    }

    private async Task Answer(HttpContext context)
    {
        HttpResponse response = context.Response;
        string? step = script.ElementAtOrDefault(Interlocked.Increment(ref requests) - 1);
        switch (step)
        {
            case null:
                await response.SendFileAsync(BundleFile);
                break;
            case "short":
                await SendHalf();
                break;
            case "cut":
                await SendHalf();
                context.Abort();
                break;
            case "stall":
                await SendHalf();
                stalled.SetResult();
                await Task.Delay(Timeout.Infinite, context.RequestAborted);
                break;
            case "stalled404":
                response.StatusCode = StatusCodes.Status404NotFound;
                await response.Body.FlushAsync();
                await Task.Delay(Timeout.Infinite, context.RequestAborted);
                break;
            case "moved" or "astray":
                response.Redirect(step == "moved" ? "/bundle" : "http://cdn.example/");
                break;
            default:
                response.StatusCode = step == "endless" ? StatusCodes.Status200OK : int.Parse(step);
                while (!context.RequestAborted.IsCancellationRequested)
                {
                    await SendHalf();
                }

                break;
        }

        ValueTask SendHalf() => response.Body.WriteAsync(content.AsMemory(0, content.Length / 2));
    }
}
