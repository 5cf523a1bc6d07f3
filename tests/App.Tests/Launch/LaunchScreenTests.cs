/*
 * Builds the app's launch screen in a GameLoop and checks its progress display, its cache link and
 * its loading picture. A test first writes the pictures it needs into the Cover folder, then calls
 * ShowScreen, and then acts through UILaunch or simulated clicks. Results are read from the
 * scene's components, from the calls RecordingHelper took, and from the errors that Note collects.
 * The data folder, the Java class and the console event are static, so the constructor sets them
 * anew for a test.
 */
using System.Numerics;
using App.Tests.PublisherSdk;
using CustomUi;
using Engine;
using Engine.Input;
using Engine.Java;
using Engine.Ui;

namespace App.Tests.Launch;

public sealed class LaunchScreenTests : IDisposable
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("launch").FullName;
    private readonly List<string> m_Errors = [];
    private readonly GameLoop m_Loop;

    public LaunchScreenTests()
    {
        AppFacts.DataFolder = m_Folder;
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(RecordingHelper));
        // The result is dropped on purpose: calls that an earlier test left in the static recorder
        // must not show up in this one.
        RecordingHelper.TakeCalls();
        m_Loop = new GameLoop();
        EngineConsole.Written += Note;
    }

    public void Dispose()
    {
        // The event is static and would otherwise keep this instance and go on filling its list
        // during later tests.
        EngineConsole.Written -= Note;
        m_Loop.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    /// <summary>
    /// Halves go to the even number: 10.5 gives 10%, but 11.5 and 12.5 both give 12%. The highlight
    /// goes by the exact progress and not by the text, as 0.9879 and 0.988 both read 99% but only
    /// the first shows it.
    /// </summary>
    [Theory]
    [InlineData(0f, "0%", true)]
    [InlineData(0.005f, "0%", true)]
    [InlineData(0.015f, "2%", true)]
    [InlineData(0.105f, "10%", true)]
    [InlineData(0.115f, "12%", true)]
    [InlineData(0.125f, "12%", true)]
    [InlineData(0.5f, "50%", true)]
    [InlineData(0.9879f, "99%", true)]
    [InlineData(0.988f, "99%", false)]
    [InlineData(1f, "100%", false)]
    public void ProgressMovesTheBarTheTextAndTheHighlight(float progress, string text, bool isFlushShown)
    {
        ShowScreen();
        UILaunch.SetProgress(progress);

        CustomImage fill = Find<CustomImage>("Card/Track/Fill");
        SceneObject flush = Find<UiTransform>("Card/Track/Flush").Owner;
        Assert.Equal(("正在进入游戏" + text, progress, isFlushShown), (Find<RichText>("Card/Progress").Text, fill.FillAmount, flush.ActiveSelf));
        if (isFlushShown)
        {
            // The highlight sits at the end of the filled part: at 0.5 it is half the bar's width
            // from the start.
            Assert.Equal(new Vector2(fill.UiTransform.Size.X * progress, 0), Find<UiTransform>("Card/Track/Flush").AnchoredPosition);
        }
    }

    [Fact]
    public void TheLinkAsksTheSdkToCleanTheCache()
    {
        ShowScreen();
        m_Loop.RunFrame(0.1f);
        UiTransform label = Find<UiTransform>("Card/Clean Cache");
        // This lands on the label, 2 units inside its left edge, but beside the link, so no call
        // may follow.
        Click(label.ToScreen(new Vector2(label.Rect.X + 2, label.Rect.Center.Y)));
        Assert.Empty(RecordingHelper.TakeCalls());

        // The link stands right of the middle.
        Click(label.ToScreen(label.Rect.Center + new Vector2(30, 0)));
        // The parameter is itself JSON inside a JSON string, so its quotes carry backslashes; the
        // raw literals show them just as they are sent.
        Assert.Equal(
            """exec({"pluginName":"tools", "pluginType":"platform", "methodName":"ClearAndRestart", "methodParam":"{\"title\":"""
                + """\"提示\", \"content\":\"是否清理缓存，并重新启动?\", \"confirmText\":\"确认\", \"cancelText\":\"取消\"}"}, proxy)""",
            Assert.Single(RecordingHelper.TakeCalls()));
    }

    /// <summary>
    /// The length is what the header states, the bytes are what really follows. A 2 x 2 picture
    /// needs 16 bytes, 4 a pixel; 20 are accepted too, while 2 x 3 would need 24. Files that are
    /// cut short or lack data or height are passed over silently; the other unsound ones log one
    /// error.
    /// </summary>
    [Theory]
    [InlineData("good", 2, 2, 0, 16, 16, true, false)]
    [InlineData("with smaller levels", 2, 2, 0, 20, 20, true, false)]
    [InlineData("cut short", 2, 2, 0, 16, 15, false, false)]
    [InlineData("without data", 2, 2, 0, 0, 0, false, false)]
    [InlineData("without height", 2, 0, 0, 16, 16, false, false)]
    [InlineData("too little data for its size", 2, 3, 0, 16, 16, false, true)]
    [InlineData("absurdly large", int.MaxValue, int.MaxValue, 0, 16, 16, false, true)]
    [InlineData("so large that its size overflows", 1 << 30, int.MaxValue, 1, 16, 16, false, true)]
    [InlineData("of an unknown format", 2, 2, 99, 16, 16, false, true)]
    public void ShowsOnlyASoundLoadingPicture(
        string kind, int width, int height, int format, int length, int bytes, bool isShown, bool isReported)
    {
        WritePicture("a_Loading.bytes", width, height, format, length, bytes);
        ShowScreen();
        Assert.True(isShown == (Find<CustomImage>("Background").Sprite!.Name == "Loading"), kind);
        // The kind stands on both sides only so that a failure names its case.
        Assert.Equal((kind, isReported ? 1 : 0), (kind, m_Errors.Count));
        string path = Path.Combine(m_Folder, "Cover", "a_Loading.bytes");
        Assert.All(m_Errors, e => Assert.StartsWith($"[UILaunch] Read raw loading image failed. Path={path}, Error=", e));
    }

    [Fact]
    public void TheFirstFileByNameIsTheLoadingPicture()
    {
        WritePicture("b_Loading.bytes", 1, 1, 0, 4, 4);
        WritePicture("a_Loading.bytes", 2, 2, 0, 16, 16);
        // By name this file would come first, but it lacks the "_Loading" ending. Of the other
        // two, "a" is written last and still wins, which its width of 2 shows.
        File.WriteAllText(Path.Combine(m_Folder, "Cover", "0.bytes"), "");
        ShowScreen();
        Assert.Equal(2, Find<CustomImage>("Background").Sprite!.Texture.Width);
    }

    [Fact]
    public void WithoutALaunchScreenNothingHappens()
    {
        ShowScreen();
        // The static methods of UILaunch are then called with no screen to act on; they must
        // neither throw nor log an error.
        m_Loop.World.Find("Launch Screen")!.DestroyNow();
        UILaunch.SetProgress(0.5f);
        UILaunch.ShowDownloadFialed();
        Assert.Empty(m_Errors);
    }

    // The screen of the app, without the launcher that would start it.
    private void ShowScreen()
    {
        // The launcher component is swapped for a plain layout by its exact text, so spacing and
        // order of properties must match launch.json; otherwise nothing is replaced and the
        // launcher stays in the scene.
        string scene = File.ReadAllText(Resources.FindFile("scenes/launch.json")!)
            .Replace("\"type\": \"Launcher\", \"m_StaticNode\": \"Launch Screen\"", "\"type\": \"UILayout\"");
        SceneFile.Parse(scene, "launch").Build(m_Loop.World);
    }

    private T Find<T>(string path) where T : class => m_Loop.World.Find("Launch Screen/" + path)!.GetComponent<T>()!;

    private void Click(Vector2 position)
    {
        // A frame runs after the press and another after the release, so that the two are handled
        // in separate frames.
        m_Loop.Input.Report(InputEvent.PointerDown(position));
        m_Loop.RunFrame(0.1f);
        m_Loop.Input.Report(InputEvent.PointerUp(position));
        m_Loop.RunFrame(0.1f);
    }

    /// <summary>
    /// Writes five four-byte integers, one zero byte and the stated length, 25 bytes in all, and
    /// then the data as zeros. Length and data are given apart so that a case can make them
    /// disagree.
    /// </summary>
    private void WritePicture(string name, int width, int height, int format, int length, int bytes)
    {
        string cover = Directory.CreateDirectory(Path.Combine(m_Folder, "Cover")).FullName;
        using var file = new BinaryWriter(File.Create(Path.Combine(cover, name)));
        foreach (int number in new[] { 0x50424C44, 1, width, height, format })
        {
            file.Write(number);
        }

        file.Write((byte)0);
        file.Write(length);
        file.Write(new byte[bytes]);
    }

    private void Note(ConsoleMessage message)
    {
        if (message.Level >= ConsoleLevel.Error)
        {
            m_Errors.Add(message.Text);
        }
    }
}
