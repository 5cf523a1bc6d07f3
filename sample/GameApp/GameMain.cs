using Engine;
using GameLogic;
using GameLogicProto;
using Table;

namespace GameApp;

/// <summary>Where the launcher hands over to the game.</summary>
public sealed class GameMain
{
    private const float LoadedByLauncher = 0.5f;
    private const float BarSeconds = 0.8f;

    public static GameMain Instance { get; } = new();

    public Account Self { get; private set; } = new(0, "");

    public void Startup() => Run().Forget();

    private async Task Run()
    {
        GameLoop loop = GameLoop.Main;
        Tween bar = loop.Tweens.Float(LoadedByLauncher, 1, BarSeconds, UILaunch.SetProgress);
        await GameTables.Load();
        Self = await Publisher.LogIn();
        await loop.Until(() => !bar.IsActive);

        await Pages.Show("menu");
        foreach (UILaunch screen in loop.World.FindAll<UILaunch>())
        {
            screen.Owner.Destroy();
        }

        await CoverPicture.Leave("Pictures/night.png");
    }
}
