/*
 * Takes the game from the launcher's progress bar to the menu. Run loads the tables and logs in
 * before it adds the menu scene, because the menu reads its texts, its rows and the player's name
 * from them. It then opens a page if the command line names one, fades out the launch screen and
 * leaves a cover picture.
 */
using Engine;
using Engine.Ui;
using GameLogic;
using GameLogicProto;
using Table;

namespace GameApp;

/// <summary>Where the launcher hands over to the game.</summary>
public sealed class GameMain
{
    private const float LoadedByLauncher = 0.5f;
    private const float BarSeconds = 0.8f;
    private const float FadeSeconds = 0.3f;

    public static GameMain Instance { get; } = new();

    public Account Self { get; private set; } = new(0, "");

    public void Startup() => Run().Forget();

    private async Task Run()
    {
        GameLoop loop = GameLoop.Main;
        // Matches only when "--scene" is the last argument but one.
        string? page = Environment.GetCommandLineArgs() is [.., "--scene", var name] ? name : null;
        SceneObject menu;
        Tween bar = loop.Tweens.Float(LoadedByLauncher, 1, page == null ? BarSeconds : 0, UILaunch.SetProgress);
        try
        {
            await GameTables.Load();
            Self = await Publisher.LogIn();
            await loop.Until(() => !bar.IsActive);
            menu = (await loop.World.AddScene("menu"))[0];
        }
        catch
        {
            bar.Kill();
            UILaunch.ShowDownloadFialed();
            throw;
        }

        if (page != null)
        {
            // Not awaited, as Open ends only when the page is left, and the launch screen would
            // cover it until then.
            Pages.Open(page, menu).Forget();
        }

        await loop.NextFrame();
        await FadeLaunchScreen(loop);
        await CoverPicture.Leave("pictures/night");
    }

    private static async Task FadeLaunchScreen(GameLoop loop)
    {
        UILaunch[] screens = [.. loop.World.FindAll<UILaunch>()];
        foreach (Graphic graphic in screens.SelectMany(s => s.Owner.GetComponentsInChildren<Graphic>(includeInactive: true)))
        {
            graphic.RaycastTarget = false;
            graphic.FadeAlpha(0, FadeSeconds, ignoreTimeScale: true);
        }

        // Measured in unscaled time like the fades, so that both end together at any time scale.
        float end = loop.Time.UnscaledNow + FadeSeconds;
        await loop.Until(() => loop.Time.UnscaledNow >= end);
        foreach (UILaunch screen in screens)
        {
            screen.Owner.Destroy();
        }
    }
}
