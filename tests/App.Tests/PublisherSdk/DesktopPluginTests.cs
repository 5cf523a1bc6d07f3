/*
 * Runs the desktop's own QXEngineHelper behind the bridge, with a GameLoop whose frames the tests
 * drive by hand. The test object is itself the callback, and its results go into a blocking
 * collection. Some answers come without any frame; those that need a dialog or the clipboard come
 * only while the loop runs. Press finds a dialog's button in the world and sends pointer events to
 * its place.
 */
using System.Collections.Concurrent;
using System.Numerics;
using System.Text.Json;
using Engine;
using Engine.Input;
using Engine.Java;
using Engine.Ui;
using PublisherSdk.Desktop;
using static QXSDKHelper;

namespace App.Tests.PublisherSdk;

/// <summary>The SDK that the desktop plays, through the bridge and with its dialogs on the screen.</summary>
public sealed class DesktopPluginTests : IDisposable, IQXSDKEngineCallback
{
    private readonly string m_Folder = Directory.CreateTempSubdirectory("plugin").FullName;
    /// <summary>
    /// Take blocks until a result is there, whichever thread adds it. It may stand alone only where
    /// the answer needs no frames; elsewhere RunUntil must come first.
    /// </summary>
    private readonly BlockingCollection<(int Request, int Result, string Data)> m_Results = [];
    private readonly GameLoop m_Loop;

    public DesktopPluginTests()
    {
        // The data folder is set first, so that what the plugin and the loop store ends up in the
        // temporary folder.
        AppFacts.DataFolder = m_Folder;
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));
        m_Loop = new GameLoop();
    }

    public void Dispose()
    {
        m_Loop.Dispose();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public void AnswersWhatItCanAndRefusesWhatNeedsAPhone()
    {
        init(this);
        Assert.Equal((QXSDKConst.REQ_INIT, QXSDKConst.RET_OK, "{}"), m_Results.Take());

        login(this);
        JsonElement first = Login();
        login(this);
        JsonElement second = Login();
        // The account outlasts a second login, while the token is new each time.
        Assert.Equal(first.GetProperty("accountId").GetString(), second.GetProperty("accountId").GetString());
        Assert.NotEqual(first.GetProperty("token").GetString(), second.GetProperty("token").GetString());
        Assert.Equal(AppFacts.DeviceId, query("android_id"));

        bindPhone("{}", this);
        Assert.Equal((QXSDKConst.REQ_BIND_PHONE, QXSDKConst.RET_FAIL), Code(m_Results.Take()));
        exec("""{"pluginName":"unknown"}""", this);
        Assert.Equal((QXSDKConst.REQ_EXEC, QXSDKConst.RET_FAIL), Code(m_Results.Take()));

        share(new QXSDKShareContent { Title = "标题", LinkUrl = "https://game.example/" }, this);
        // Sharing needs frames to finish. It succeeds by putting the title and the link, parted by
        // a line break, on the clipboard.
        m_Loop.RunUntil(() => m_Results.Count > 0);
        Assert.Equal((QXSDKConst.REQ_SHARE, QXSDKConst.RET_OK), Code(m_Results.Take()));
        Assert.Equal("标题\nhttps://game.example/", Clipboard.Text);

        JsonElement Login()
        {
            (int request, int result, string data) = m_Results.Take();
            Assert.Equal((QXSDKConst.REQ_LOGIN, QXSDKConst.RET_OK), (request, result));
            return JsonDocument.Parse(data).RootElement;
        }
    }

    [Theory]
    [InlineData("Confirm", QXSDKConst.RET_OK)]
    [InlineData("Cancel", QXSDKConst.RET_FAIL)]
    [InlineData("Enter", QXSDKConst.RET_OK)]
    [InlineData("Escape", QXSDKConst.RET_FAIL)]
    public void AsksBeforeItLeaves(string buttonOrKey, int expected)
    {
        exit(this);
        // Names that parse as a Key are pressed as keys; the others are sought as buttons on the
        // card.
        if (Enum.TryParse(buttonOrKey, out Key key))
        {
            // Which is no button.
            Press("Title");
            // Pressing the title has already waited for the dialog and must have left it open, so
            // the key now has something to answer.
            m_Loop.Input.Report(InputEvent.KeyDown(key));
        }
        else
        {
            Press(buttonOrKey);
        }

        m_Loop.RunUntil(() => m_Results.Count > 0);
        Assert.Equal((QXSDKConst.REQ_EXIT, expected), Code(m_Results.Take()));
        // The result can arrive before the dialog is removed, so one more frame runs before the
        // check.
        m_Loop.RunFrame(0.1f);
        Assert.Null(m_Loop.World.Find("Dialog"));
    }

    [Fact]
    public void EmptiesOnlyTheBundleCacheAndRestarts()
    {
        string bundle = Path.Combine(Directory.CreateDirectory(Path.Combine(m_Folder, "Bundles")).FullName, "old");
        File.WriteAllText(bundle, "old");
        Preferences.SetText("kept", "yes");
        // This JSON text becomes a plain string member of the request below, so it is escaped once
        // more there.
        string dialog = QXJsonParam.Builder()
            .put("title", "提示").put("content", "c").put("confirmText", "确认").put("cancelText", "取消").toJson();
        string request = QXJsonParam.Builder()
            .put("pluginName", "tools").put("methodName", "ClearAndRestart").put("methodParam", dialog).toJson();

        // No callback is given, so the outcome is read from the file and from AppExit.
        exec(request, null);
        Press("Cancel");
        m_Loop.RunFrame(0.1f);
        // The second frame gives a late deletion or exit the chance to show itself after Cancel.
        m_Loop.RunFrame(0.1f);
        Assert.True(File.Exists(bundle) && !AppExit.IsRequested);

        exec(request, null);
        Press("Confirm");
        m_Loop.RunUntil(() => AppExit.IsRequested);
        Assert.True(AppExit.Restarts);
        Assert.False(File.Exists(bundle));
        // Saved settings must survive, as only the bundles are to be emptied.
        Assert.Equal("yes", Preferences.GetText("kept"));
    }

    void IQXSDKEngineCallback.onQXSDKResult(int requestCode, int resultCode, string? resultData) =>
        m_Results.Add((requestCode, resultCode, resultData!));

    /// <summary>
    /// Results with a text request code are dropped, so a test can't wait for one.
    /// </summary>
    void IQXSDKEngineCallback.onQXSDKResult(string requestCode, int resultCode, string? resultData)
    {
    }

    /// <summary>
    /// Waits for the dialog, then runs one more frame so that its layout is done before the
    /// button's centre is read. Press and release fall in separate frames, so that the button sees
    /// both. The name may be any child of the card, such as Title.
    /// </summary>
    private void Press(string button)
    {
        m_Loop.RunUntil(() => m_Loop.World.Find("Dialog") != null);
        m_Loop.RunFrame(0.1f);
        Vector2 place = ((UiTransform)m_Loop.World.Find($"Dialog/Card/{button}")!.Transform).ScreenCenter;
        m_Loop.Input.Report(InputEvent.PointerDown(place));
        m_Loop.RunFrame(0.1f);
        m_Loop.Input.Report(InputEvent.PointerUp(place));
        m_Loop.RunFrame(0.1f);
    }

    private static (int, int) Code((int Request, int Result, string Data) result) => (result.Request, result.Result);
}
