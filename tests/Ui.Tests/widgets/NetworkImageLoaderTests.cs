using CustomUi;
using DevServer;
using Engine;
using Engine.Graphics;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using SkiaSharp;

namespace Ui.Tests.widgets;

/// <summary>The loader against a server that answers when the test lets it.</summary>
public sealed class NetworkImageLoaderTests : IDisposable
{
    private readonly LocalServer server;
    private readonly GameLoop loop;
    private readonly TaskCompletionSource received = new();
    private readonly TaskCompletionSource aborted = new();
    private readonly List<string> log = [];
    private readonly NetworkImageLoader loader;
    private readonly CustomImage image;

    public NetworkImageLoaderTests()
    {
        server = LocalServer.StartAsync(more: endpoints =>
        {
            endpoints.MapGet("/icon.png", () => Results.Bytes(Picture(4)));
            endpoints.MapGet("/next.png", () => Results.Bytes(Picture(5)));
            endpoints.MapGet("/text", () => "no picture");
            endpoints.MapGet("/huge.bmp", () => Results.Bytes(HeaderOfHugePicture()));
            endpoints.MapGet("/never.png", async (HttpContext context) =>
            {
                received.TrySetResult();
                await Task.Delay(Timeout.Infinite, context.RequestAborted).ContinueWith(_ => { });
                aborted.TrySetResult();
            });
        }).GetAwaiter().GetResult();
        loop = new GameLoop();
        EngineConsole.Written += Note;
        var owner = new SceneObject("picture");
        owner.SetActive(false);
        loader = owner.AddComponent<NetworkImageLoader>();
        image = owner.GetComponent<CustomImage>()!;
    }

    public void Dispose()
    {
        EngineConsole.Written -= Note;
        loop.Dispose();
        server.DisposeAsync().AsTask().GetAwaiter().GetResult();
    }

    [Fact]
    public void ShowsThePictureOfItsAddressAndReleasesTheOneBefore()
    {
        Load("/icon.png");
        Sprite first = image.Sprite!;
        Assert.Equal(("icon.png", 4, 0.5f), (first.Name, first.Texture.Width, first.Pivot.X));

        loader.imageUrl = Url("/icon.png");
        Load("/next.png");
        Assert.Equal(5, image.Sprite!.Texture.Width);
        Assert.True(first.IsDestroyed && first.Texture.IsDestroyed);

        loader.imageUrl = "";
        Assert.Null(image.Sprite);
        Assert.Equal(["开始, url=/icon.png", "完成, url=/icon.png", "开始, url=/next.png", "完成, url=/next.png"], log);
    }

    [Fact]
    public void AnInterruptedLoadIsAbortedAndBeginsAgainWhenEnabled()
    {
        loader.imageUrl = Url("/never.png");
        loader.Owner.SetActive(true);
        loop.RunUntil(() => received.Task.IsCompleted);
        loader.Enabled = false;
        loop.RunUntil(() => aborted.Task.IsCompleted);
        loader.imageUrl = Url("/icon.png");
        loop.RunFrame(0.1f);
        Assert.Null(image.Sprite);
        loader.Enabled = true;
        loop.RunUntil(() => image.Sprite != null);

        // The address was set while the loader had never run: its enabling and its start both begin to load.
        Assert.Equal(
            [
                "开始, url=/never.png", "中断, url=/never.png", "开始, url=/never.png", "中断, url=/never.png",
                "开始, url=/icon.png", "完成, url=/icon.png",
            ],
            log);
    }

    [Theory]
    [InlineData("/missing.png", "404")]
    [InlineData("/text", "not a picture")]
    [InlineData("/huge.bmp", "too large: 30000 x 30000")]
    [InlineData("file:///etc/hostname", "http or https")]
    public void AFailureKeepsThePictureAndIsOwedAtTheNextDisable(string path, string error)
    {
        Load("/icon.png");
        Sprite shown = image.Sprite!;
        log.Clear();

        loader.imageUrl = path[0] == '/' ? Url(path) : path;
        loop.RunUntil(() => log.Count == 2);
        Assert.StartsWith($"失败，url={path}，error=", log[1]);
        Assert.Contains(error, log[1]);
        Assert.Same(shown, image.Sprite);

        loader.Enabled = false;
        Assert.Equal($"中断, url={path}", log[2]);
        loader.Enabled = true;
        Assert.Equal($"开始, url={path}", log[3]);
    }

    private void Load(string path)
    {
        loader.imageUrl = Url(path);
        loader.Owner.SetActive(true);
        loop.RunUntil(() => log.LastOrDefault() == $"完成, url={path}");

        // Set before the loader ever ran, the address is loaded twice.
        if (log is [_, "中断, url=/icon.png", ..])
        {
            log.RemoveRange(0, 2);
        }
    }

    private string Url(string path) => server.Address + path;

    private void Note(ConsoleMessage message) => log.Add(message.Text.Replace("[NetworkImageLoader] 加载图片", "").Replace(server.Address, ""));

    private static byte[] Picture(int size)
    {
        using var bitmap = new SKBitmap(size, size);
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    private static byte[] HeaderOfHugePicture()
    {
        using var content = new MemoryStream();
        using var writer = new BinaryWriter(content);
        writer.Write("BM"u8);
        foreach (int field in new[] { int.MaxValue, 0, 54, 40, 30000, 30000, 1 | (24 << 16), 0, 0, 0, 0, 0, 0 })
        {
            writer.Write(field);
        }

        writer.Write(new byte[100]);
        return content.ToArray();
    }
}
