using System.Numerics;
using CustomUi;
using Engine;
using Engine.Graphics;
using Engine.Ui;

/// <summary>The launch screen: a picture, the way of the start as a bar, and a link that empties the cache.</summary>
public class UILaunch : Component
{
    private static UILaunch? instance;

    [Stored]
    private CustomImage? m_ImgBg;

    [Stored]
    private CustomImage? m_ImgFill;

    [Stored]
    private RichText? m_ProgressText;

    [Stored]
    private TMPLinkClickHandler? m_CleanCache;

    /// <summary>The highlight at the end of the bar.</summary>
    [Stored]
    private UiTransform? m_ImgFlush;

    /// <summary>From 0 to 1. Does nothing while no launch screen is there.</summary>
    public static void SetProgress(float launchProgress)
    {
        if (instance.IsAlive())
        {
            instance.ShowProgress(launchProgress);
        }
    }

    public static void ShowDownloadFialed()
    {
        if (instance.IsAlive() && instance.m_ProgressText.IsAlive())
        {
            instance.m_ProgressText.Text = "资源加载失败，请检查网络连接";
        }
    }

    /// <summary>Offers to empty the cache and start anew; the SDK asks and does it.</summary>
    public void CleanCache(LinkInfo link)
    {
        string dialog = QXSDKHelper.QXJsonParam.Builder()
            .put("title", "提示")
            .put("content", "是否清理缓存，并重新启动?")
            .put("confirmText", "确认")
            .put("cancelText", "取消")
            .toJson();
        string request = QXSDKHelper.QXJsonParam.Builder()
            .put("pluginName", "tools")
            .put("pluginType", "platform")
            .put("methodName", "ClearAndRestart")
            .put("methodParam", dialog)
            .toJson();
        QXSDKHelper.exec(request, null);
    }

    protected override void OnCreate()
    {
        instance = this;
        m_CleanCache?.OnLinkClick?.AddListener(CleanCache);
        ShowLoadingPicture();
    }

    private void ShowLoadingPicture()
    {
        string folder = Path.Combine(AppFacts.DataFolder, "Cover");
        if (!m_ImgBg.IsAlive()
            || !Directory.Exists(folder)
            || Directory.GetFiles(folder, "*_Loading.bytes").Order(StringComparer.Ordinal).FirstOrDefault() is not { } file)
        {
            return;
        }

        try
        {
            if (LoadingPicture.Read(File.ReadAllBytes(file)) is { } texture)
            {
                m_ImgBg.Sprite = new Sprite(texture) { Name = "Loading" };
            }
        }
        catch (Exception e)
        {
            EngineConsole.Error($"[UILaunch] Read raw loading image failed. Path={file}, Error={e.Message}");
        }
    }

    private void ShowProgress(float progress)
    {
        if (m_ImgFill.IsAlive())
        {
            m_ImgFill.FillAmount = progress;
        }

        if (m_ProgressText.IsAlive())
        {
            m_ProgressText.Text = $"正在进入游戏{MathF.Round(progress * 100, MidpointRounding.ToEven):0}%";
        }

        if (m_ImgFlush.IsAlive() && m_ImgFill.IsAlive())
        {
            m_ImgFlush.Owner.SetActive(progress < 0.988f);
            m_ImgFlush.AnchoredPosition = new Vector2(m_ImgFill.UiTransform.Size.X * progress, 0);
        }
    }
}
