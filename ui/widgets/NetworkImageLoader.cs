/*
 * Downloads the picture at an address, decodes it and puts it in the target image, tracking one
 * load at a time. Every start goes through RestartLoad, which first stops the running load, then
 * clears the image or starts Load as a routine. Load fetches, decodes, shows and finally marks
 * itself finished through StopLoad. A load cut short by disabling, or an address set while
 * inactive, leaves m_IsLoadingInterrupted set, and the next OnEnable starts over. The sprite on
 * show is held in m_Loaded and destroyed when another takes its place.
 */
using Engine;
using Engine.Graphics;
using Engine.Net;
using Engine.Ui;

namespace CustomUi;

/// <summary>Shows a picture from the network in an image. It keeps no cache and never retries by itself.</summary>
[Requires(typeof(CustomImage))]
public class NetworkImageLoader : Component
{
    /// <summary>
    /// 32 &lt;&lt; 20 is 33,554,432 bytes, or 32 MiB.
    /// </summary>
    private const int MaxDownloadBytes = 32 << 20;
    private const int MaxTexels = 8192 * 8192;

    [Stored]
    private Image? m_TargetImage;

    [Stored]
    private string? m_ImageUrl;

    private Routine? m_LoadRoutine;
    private bool m_IsLoadingInterrupted;
    private Sprite? m_Loaded;

    public string? imageUrl
    {
        get => m_ImageUrl;
        set => SetImageUrl(value);
    }

    /// <summary>Loads another picture, or as soon as the loader is active. None or an empty address clears the image.</summary>
    public void SetImageUrl(string? imageUrl)
    {
        // Setting the same address again does nothing, even after a failed load.
        if (imageUrl == m_ImageUrl)
        {
            return;
        }

        m_ImageUrl = imageUrl;
        if (IsActiveAndEnabled)
        {
            RestartLoad();
        }
        else
        {
            m_IsLoadingInterrupted = true;
        }
    }

    protected override void OnCreate()
    {
        if (!m_TargetImage.IsAlive())
        {
            m_TargetImage = GetComponent<Image>();
        }
    }

    protected override void OnEnable()
    {
        if (m_IsLoadingInterrupted)
        {
            RestartLoad();
        }
    }

    protected override void OnStart() => RestartLoad();

    protected override void OnDisable() => StopLoad();

    private void RestartLoad()
    {
        StopLoad();
        m_IsLoadingInterrupted = false;
        if (string.IsNullOrEmpty(m_ImageUrl))
        {
            Show(null);
        }
        else
        {
            string url = m_ImageUrl;
            m_LoadRoutine = StartRoutine(stop => Load(url, stop));
        }
    }

    private void StopLoad(bool isFinish = false)
    {
        if (m_LoadRoutine == null)
        {
            return;
        }

        m_LoadRoutine.Stop();
        m_LoadRoutine = null;
        m_IsLoadingInterrupted = !isFinish;
        if (!isFinish)
        {
            EngineConsole.Info($"[NetworkImageLoader] 加载图片中断, url={m_ImageUrl}");
        }
    }

    private async Task Load(string url, CancellationToken stop)
    {
        EngineConsole.Info($"[NetworkImageLoader] 加载图片开始, url={url}");
        try
        {
            if (!Uri.TryCreate(url, UriKind.Absolute, out Uri? address) ||
                (address.Scheme != Uri.UriSchemeHttp && address.Scheme != Uri.UriSchemeHttps))
            {
                throw new IOException("The address is not one of http or https");
            }

            // Disposing aborts a request that is still under way.
            using var request = WebRequest.Get(url);
            request.MaxResponseBytes = MaxDownloadBytes;
            await request.Send().Task.WaitAsync(stop);
            if (request.Outcome != WebRequestOutcome.Success)
            {
                throw new IOException(request.Error);
            }

            // For a path ending in /icons/cat.png the name is cat.png; an address that ends in a
            // slash gives an empty name.
            string name = url[(url.LastIndexOf('/') + 1)..];
            byte[] picture = request.Data;
            // Decoding runs on the thread pool without the stop token, so a texture made after a
            // stop still comes back here and can be released.
            Texture2D texture = await Task.Run(() => Texture2D.FromPicture(picture, name, MaxTexels), CancellationToken.None);
            var sprite = new Sprite(texture) { Name = name };
            if (stop.IsCancellationRequested)
            {
                Release(sprite);
                return;
            }

            Show(sprite);
            EngineConsole.Info($"[NetworkImageLoader] 加载图片完成, url={url}");
            // Clears the routine without setting the interrupted flag; otherwise the next
            // OnDisable would mark this finished load for another run.
            StopLoad(isFinish: true);
        }
        catch (Exception e) when (e is IOException or InvalidDataException)
        {
            EngineConsole.Error($"[NetworkImageLoader] 加载图片失败，url={url}，error={e.Message}");
        }
    }

    private void Show(Sprite? sprite)
    {
        if (m_TargetImage.IsAlive())
        {
            m_TargetImage.Sprite = sprite;
        }

        // The old sprite is destroyed only after the image has been given the new one.
        Release(m_Loaded);
        m_Loaded = sprite;
    }

    private static void Release(Sprite? sprite)
    {
        sprite?.Texture.Destroy();
        sprite?.Destroy();
    }
}
