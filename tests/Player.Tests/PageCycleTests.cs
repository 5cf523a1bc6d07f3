/*
 * Runs the sample game inside the test process, against a local server that also serves its
 * content, and opens and leaves each page of the menu a hundred times. The constructor configures
 * the game before it creates the loop and the window, and the test then drives frames itself
 * through Until and RunFrames. After each round it records the live graphics objects and the
 * components in the world, and compares an early round with the last to find leaks.
 */
using CustomUi;
using DevServer;
using DevServer.Calls;
using DevServer.Content;
using Engine;
using Engine.Desktop;
using Engine.Java;
using Engine.Rendering;
using Engine.Tests.Graphics;
using PublisherSdk.Desktop;
using Render.Pipeline;

namespace Player.Tests;

/// <summary>The downloaded sample game in this process, where the graphics device can be asked what it holds.</summary>
[Collection("the built sample")]
public sealed class PageCycleTests : IDisposable
{
    private const int Rounds = 100;

    private static readonly string s_Sample = Path.Combine(Desk.Repository, "artifacts/bin/Sample/release");

    private readonly string m_Data = Directory.CreateTempSubdirectory("pages").FullName;
    private readonly LocalServer m_Server;
    private readonly GameLoop m_Loop;
    private readonly DesktopWindow m_Window;

    public PageCycleTests()
    {
        m_Server = LocalServer.StartAsync(more: e => e.MapContent(Path.Combine(s_Sample, "content"))).GetAwaiter().GetResult();
        m_Server.AddChat();
        Resources.AddFolder(Path.Combine(s_Sample, "game"));
        AppFacts.DataFolder = m_Data;
        GameConfig config = GameConfig.Instance!;
        config.CDNUrl = $"{m_Server.Address}/content";
        // This part is not an interpolated string, so {0} and {1} stay in the address as
        // placeholders.
        config.ResVersionUrl = config.CDNUrl + "/common/{0}/{1}.json";
        (config.InternalServers[0].url, config.InternalServers[0].token) = (m_Server.GatewayAddress, LocalServer.AppKey);
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));
        GC.KeepAlive(typeof(Demo.UIMain));
        // Load can look in the sample's folder only because AddFolder came earlier.
        GraphicsSettings.PipelineAsset = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset));
        m_Loop = new GameLoop();
        m_Window = VirtualScreen.OpenWindow(135, 240);
        new WindowDriver(m_Loop, m_Window).RunFrame(0);
    }

    public void Dispose()
    {
        // The loop goes before the window it draws to, and the data folder last, when game and
        // server have stopped.
        m_Loop.Dispose();
        m_Window.Dispose();
        m_Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(m_Data, recursive: true);
    }

    [Fact]
    public void OpeningAndLeavingEveryPageAHundredTimesLeavesNothingOnTheDevice()
    {
        var faults = new List<string>();
        EngineConsole.Written += message => faults.AddRange(message.Level == ConsoleLevel.Exception ? [message.StackTrace!] : []);
        World world = m_Loop.World;
        world.LoadScene("launch").Forget();
        // The menu may exist while the launch screen is still there, so both conditions are needed
        // before a row is clicked.
        Until(() => world.Find("Menu") != null && !world.FindAll<UILaunch>().Any());
        SceneObject menu = world.Find("Menu")!;
        CustomButton[] rows = [.. menu.GetComponentsInChildren<CustomButton>()];
        Assert.NotEmpty(rows);

        var counts = new List<(int OnDevice, int InWorld)>();
        for (int round = 0; round < Rounds; round++)
        {
            foreach (CustomButton row in rows)
            {
                // Invokes the click handler directly, so no pointer position or window focus
                // matters.
                row.OnClick.Invoke();
                Until(() => world.Find("Back") != null);

                // Every other time the page goes at once, in the middle of whatever it has begun.
                RunFrames(round % 2 == 0 ? 3 : 0);
                world.Find("Back")!.GetComponentInChildren<CustomButton>()!.OnClick.Invoke();
                Until(() => menu.ActiveSelf);
            }

            // The pipeline keeps its targets for a few frames.
            RunFrames(8);
            counts.Add((m_Window.Graphics.Counters.LiveObjects, world.FindAll<Component>(includeInactive: true).Count()));
        }

        Assert.Empty(faults);

        // The first rounds make what stays for good, such as the default shaders' programs.
        Assert.Equal(counts[Rounds / 4], counts[^1]);
    }

    private void Until(Func<bool> condition) => m_Loop.RunUntil(condition, maxFrames: 100_000);

    /// <summary>
    /// The condition counts itself down: with 3 it is false three times and true at the fourth
    /// check, with 0 it is true at the first.
    /// </summary>
    private void RunFrames(int count) => Until(() => count-- == 0);
}
