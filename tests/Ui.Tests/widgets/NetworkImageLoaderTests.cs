/*
 * Runs a NetworkImageLoader against a local HTTP server, and checks the sprite it shows and the
 * console lines it writes. The owner starts inactive, so a test can set an address before the
 * loader first runs; Load then activates it and turns the game loop until the line of completion
 * comes. Loading needs those frames, so the tests wait with RunUntil and don't block.
 */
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
    private readonly LocalServer m_Server;
    private readonly GameLoop m_Loop;
    /// <summary>
    /// Set by the handler of /never.png: this one when the request arrives, m_Aborted when the
    /// client drops it. The address is loaded twice in one test, hence TrySetResult, as a second
    /// SetResult would throw.
    /// </summary>
    private readonly TaskCompletionSource m_Received = new();
    private readonly TaskCompletionSource m_Aborted = new();
    private readonly List<string> m_Log = [];
    private readonly NetworkImageLoader m_Loader;
    private readonly CustomImage m_Image;

    public NetworkImageLoaderTests()
    {
        m_Server = LocalServer.StartAsync(more: endpoints =>
        {
            // The sizes 4 and 5 differ so that the texture's width tells which picture is shown.
            endpoints.MapGet("/icon.png", () => Results.Bytes(Picture(4)));
            endpoints.MapGet("/next.png", () => Results.Bytes(Picture(5)));
            endpoints.MapGet("/text", () => "no picture");
            endpoints.MapGet("/huge.bmp", () => Results.Bytes(HeaderOfHugePicture()));
            endpoints.MapGet("/never.png", async (HttpContext context) =>
            {
                m_Received.TrySetResult();
                // The delay ends only by the abort. ContinueWith swallows the cancellation, which
                // would otherwise skip the signal below.
                await Task.Delay(Timeout.Infinite, context.RequestAborted).ContinueWith(_ => { });
                m_Aborted.TrySetResult();
            });
        }).GetAwaiter().GetResult();
        m_Loop = new GameLoop();
        EngineConsole.Written += Note;
        var owner = new SceneObject("picture");
        // Inactive before the component is added, so that the loader isn't enabled until a test
        // activates its owner.
        owner.SetActive(false);
        m_Loader = owner.AddComponent<NetworkImageLoader>();
        // Only the loader was added: it must bring its CustomImage along.
        m_Image = owner.GetComponent<CustomImage>()!;
    }

    public void Dispose()
    {
        // The event is static and would go on calling this finished test with the messages of
        // later ones.
        EngineConsole.Written -= Note;
        m_Loop.Dispose();
        m_Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
    }

    [Fact]
    public void ShowsThePictureOfItsAddressAndReleasesTheOneBefore()
    {
        Load("/icon.png");
        Sprite first = m_Image.Sprite!;
        Assert.Equal(("icon.png", 4, 0.5f), (first.Name, first.Texture.Width, first.Pivot.X));

        // Setting the same address again loads nothing: the log below has /icon.png only once.
        m_Loader.imageUrl = Url("/icon.png");
        Load("/next.png");
        Assert.Equal(5, m_Image.Sprite!.Texture.Width);
        // The loader owns what it loaded, and destroys both sprite and texture when the next
        // picture replaces them.
        Assert.True(first.IsDestroyed && first.Texture.IsDestroyed);

        // An empty address clears the image at once, without a frame or a log line.
        m_Loader.imageUrl = "";
        Assert.Null(m_Image.Sprite);
        Assert.Equal(["开始, url=/icon.png", "完成, url=/icon.png", "开始, url=/next.png", "完成, url=/next.png"], m_Log);
    }

    [Fact]
    public void AnInterruptedLoadIsAbortedAndBeginsAgainWhenEnabled()
    {
        m_Loader.imageUrl = Url("/never.png");
        m_Loader.Owner.SetActive(true);
        // Disabling before the request has reached the server could leave the handler without
        // anything to abort.
        m_Loop.RunUntil(() => m_Received.Task.IsCompleted);
        m_Loader.Enabled = false;
        m_Loop.RunUntil(() => m_Aborted.Task.IsCompleted);
        // A new address begins no load while the loader is disabled; the frame below gives it the
        // chance to do so wrongly.
        m_Loader.imageUrl = Url("/icon.png");
        m_Loop.RunFrame(0.1f);
        Assert.Null(m_Image.Sprite);
        m_Loader.Enabled = true;
        m_Loop.RunUntil(() => m_Image.Sprite != null);

        // The address was set while the loader had never run: its enabling and its start both begin to load.
        Assert.Equal(
            [
                "开始, url=/never.png", "中断, url=/never.png", "开始, url=/never.png", "中断, url=/never.png",
                "开始, url=/icon.png", "完成, url=/icon.png",
            ],
            m_Log);
    }

    /// <summary>
    /// The four failures are an error status, a body that doesn't decode, a header that claims too
    /// many pixels, and a scheme that isn't fetched.
    /// </summary>
    [Theory]
    [InlineData("/missing.png", "404")]
    [InlineData("/text", "not a picture")]
    [InlineData("/huge.bmp", "too large: 30000 x 30000")]
    [InlineData("file:///etc/hostname", "http or https")]
    public void AFailureKeepsThePictureAndIsOwedAtTheNextDisable(string path, string error)
    {
        Load("/icon.png");
        Sprite shown = m_Image.Sprite!;
        m_Log.Clear();

        m_Loader.imageUrl = path[0] == '/' ? Url(path) : path;
        // The two lines are the start and the failure.
        m_Loop.RunUntil(() => m_Log.Count == 2);
        Assert.StartsWith($"失败，url={path}，error=", m_Log[1]);
        Assert.Contains(error, m_Log[1]);
        Assert.Same(shown, m_Image.Sprite);

        // A failed load still counts as unfinished: disabling logs an interruption, and enabling
        // tries the same address again.
        m_Loader.Enabled = false;
        Assert.Equal($"中断, url={path}", m_Log[2]);
        m_Loader.Enabled = true;
        Assert.Equal($"开始, url={path}", m_Log[3]);
    }

    private void Load(string path)
    {
        m_Loader.imageUrl = Url(path);
        m_Loader.Owner.SetActive(true);
        m_Loop.RunUntil(() => m_Log.LastOrDefault() == $"完成, url={path}");

        // Set before the loader ever ran, the address is loaded twice.
        if (m_Log is [_, "中断, url=/icon.png", ..])
        {
            // Drops the start and the interruption of the first pass, so that the log reads like a
            // single load. At a later Load the second line is a completion, and nothing is
            // removed.
            m_Log.RemoveRange(0, 2);
        }
    }

    private string Url(string path) => m_Server.Address + path;

    /// <summary>
    /// Leaves "开始, url=/icon.png" of a whole message, so that expected lines don't depend on the
    /// server's address.
    /// </summary>
    private void Note(ConsoleMessage message) =>
        m_Log.Add(message.Text.Replace("[NetworkImageLoader] 加载图片", "").Replace(m_Server.Address, ""));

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
        // With the two letters before them, the 13 fields make the 54 bytes of a BMP's headers. 1
        // | (24 << 16) packs two 16-bit fields, one plane and 24 bits per pixel. Only 100 bytes of
        // pixels follow, so the size must be refused by the header alone.
        foreach (int field in new[] { int.MaxValue, 0, 54, 40, 30000, 30000, 1 | (24 << 16), 0, 0, 0, 0, 0, 0 })
        {
            writer.Write(field);
        }

        writer.Write(new byte[100]);
        return content.ToArray();
    }
}
