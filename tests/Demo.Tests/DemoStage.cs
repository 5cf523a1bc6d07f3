/*
 * Runs a demo scene without a window and gives tests the means to click, press keys, answer as the
 * SDK and read the log. The constructor sets the platform facts, the console and the plug-in
 * class, all process-wide state, so tests can't run side by side. A test then calls Load, acts
 * through Click, Press or Answer, which run frames themselves, and checks TakeLog and labels.
 */
using System.Collections.Concurrent;
using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Java;
using Engine.Ui;

namespace Demo.Tests;

/// <summary>The real scenes without a window, before a plug-in that writes down its calls. A warning fails the test.</summary>
public abstract class DemoStage : IDisposable
{
    protected const string Standard = "QXUnionSDKEngineDemo";
    protected const string Unified = "QXUnionSDKEngineDemoUnified";
    protected const string Tracking = "QXTrackDemo";

    private readonly ConcurrentQueue<ConsoleMessage> m_Log = [];
    /// <summary>
    /// Read before the constructor's body redirects the console, so that Dispose can put the real
    /// one back.
    /// </summary>
    private readonly TextWriter m_RealTerminal = Console.Out;

    protected DemoStage()
    {
        AppFacts.DataFolder = Directory.CreateTempSubdirectory("demo").FullName;
        AppFacts.ScreenSize = new Vector2(540, 960);
        UsePlugin(typeof(RecordingHelper));
        Console.SetOut(Terminal);
        EngineConsole.Written += m_Log.Enqueue;
    }

    protected GameLoop Loop { get; } = new();

    protected StringWriter Terminal { get; } = new();

    protected string? Selected => Loop.Ui.Selection.Selected?.Name;

    public void Dispose()
    {
        RecordingHelper.TakeCalls();
        Loop.Dispose();
        EngineConsole.Written -= m_Log.Enqueue;
        Console.SetOut(m_RealTerminal);
        Directory.Delete(AppFacts.DataFolder, recursive: true);
        // Stands last because it throws when a warning was logged, shutdown included; by then the
        // rest is undone.
        TakeLog();
    }

    protected static void UsePlugin(Type plugin) => JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", plugin);

    /// <summary>Gives the calls that the scene has made at its start.</summary>
    protected string[] Load(string scene)
    {
        Task loading = Loop.World.LoadScene(scene);
        Loop.RunUntil(() => loading.IsCompleted);
        // The task has ended, so this doesn't wait; it throws if the load failed.
        loading.GetAwaiter().GetResult();
        Frame();
        return RecordingHelper.TakeCalls();
    }

    protected void Frame() => Loop.RunFrame(1 / 60f);

    protected string[] TakeLog()
    {
        List<string> lines = [];
        while (m_Log.TryDequeue(out ConsoleMessage message))
        {
            // A level other than Info fails here, with the stack trace where there is one.
            Assert.True(message.Level == ConsoleLevel.Info, message.StackTrace ?? message.Text);
            lines.Add(message.Text);
        }

        return [.. lines];
    }

    /// <summary>Answers as the SDK does: through the bridge, from a thread of its own.</summary>
    protected void Answer(params (object Request, int Result, string? Data)[] answers)
    {
        JavaProxy bridge = RecordingHelper.Proxy!;
        var sdk = new Thread(() => Array.ForEach(answers, a => bridge.Invoke("onQXSDKResult", a.Request, a.Result, a.Data)));
        sdk.Start();
        sdk.Join();
        // Nothing may be logged on the SDK's thread: the answers wait for the frame. Lines left
        // from earlier steps fail here as well.
        Assert.Empty(TakeLog());
        Frame();
    }

    protected T The<T>() where T : class => Assert.Single(Loop.World.FindAll<T>(includeInactive: true));

    /// <summary>
    /// Inactive objects count too, and Single throws if the name is missing or used twice.
    /// </summary>
    protected SceneObject Find(string name) => Loop.World.FindAll<Transform>(includeInactive: true).Single(t => t.Name == name).Owner;

    protected string TextOf(string name) => Find(name).GetComponent<TextGraphic>()!.Text;

    protected void Click(string name) => Click(((UiTransform)Find(name).Transform).ScreenCenter);

    protected void Click(Vector2 place)
    {
        Loop.Input.Report(InputEvent.PointerDown(place));
        Frame();
        Loop.Input.Report(InputEvent.PointerUp(place));
        Frame();
    }

    protected void Press(params Key[] keys)
    {
        foreach (Key key in keys)
        {
            Loop.Input.Report(InputEvent.KeyDown(key));
            Frame();
        }
    }
}
