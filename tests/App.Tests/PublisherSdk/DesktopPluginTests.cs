using System.Collections.Concurrent;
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
    private readonly string folder = Directory.CreateTempSubdirectory("plugin").FullName;
    private readonly BlockingCollection<(int Request, int Result, string Data)> results = [];
    private readonly GameLoop loop;

    public DesktopPluginTests()
    {
        AppFacts.DataFolder = folder;
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(QXEngineHelper));
        loop = new GameLoop();
    }

    public void Dispose()
    {
        loop.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void AnswersWhatItCanAndRefusesWhatNeedsAPhone()
    {
        init(this);
        Assert.Equal((QXSDKConst.REQ_INIT, QXSDKConst.RET_OK, "{}"), results.Take());

        login(this);
        JsonElement first = Login();
        login(this);
        JsonElement second = Login();
        Assert.Equal(first.GetProperty("accountId").GetString(), second.GetProperty("accountId").GetString());
        Assert.NotEqual(first.GetProperty("token").GetString(), second.GetProperty("token").GetString());
        Assert.Equal(AppFacts.DeviceId, query("android_id"));

        bindPhone("{}", this);
        Assert.Equal((QXSDKConst.REQ_BIND_PHONE, QXSDKConst.RET_FAIL), Code(results.Take()));
        exec("""{"pluginName":"unknown"}""", this);
        Assert.Equal((QXSDKConst.REQ_EXEC, QXSDKConst.RET_FAIL), Code(results.Take()));

        share(new QXSDKShareContent { Title = "标题", LinkUrl = "https://game.example/" }, this);
        loop.RunUntil(() => results.Count > 0);
        Assert.Equal((QXSDKConst.REQ_SHARE, QXSDKConst.RET_OK), Code(results.Take()));
        Assert.Equal("标题\nhttps://game.example/", Clipboard.Text);

        JsonElement Login()
        {
            (int request, int result, string data) = results.Take();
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
        if (Enum.TryParse(buttonOrKey, out Key key))
        {
            // Which is no button.
            Press("Title");
            loop.Input.Report(InputEvent.KeyDown(key));
        }
        else
        {
            Press(buttonOrKey);
        }

        loop.RunUntil(() => results.Count > 0);
        Assert.Equal((QXSDKConst.REQ_EXIT, expected), Code(results.Take()));
        loop.RunFrame(0.1f);
        Assert.Null(loop.World.Find("Dialog"));
    }

    [Fact]
    public void EmptiesOnlyTheBundleCacheAndRestarts()
    {
        string bundle = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "Bundles")).FullName, "old");
        File.WriteAllText(bundle, "old");
        Preferences.SetText("kept", "yes");
        string dialog = QXJsonParam.Builder().put("title", "提示").put("content", "c").put("confirmText", "确认").put("cancelText", "取消").toJson();
        string request = QXJsonParam.Builder().put("pluginName", "tools").put("methodName", "ClearAndRestart").put("methodParam", dialog).toJson();

        exec(request, null);
        Press("Cancel");
        loop.RunFrame(0.1f);
        loop.RunFrame(0.1f);
        Assert.True(File.Exists(bundle) && !AppExit.IsRequested);

        exec(request, null);
        Press("Confirm");
        loop.RunUntil(() => AppExit.IsRequested);
        Assert.True(AppExit.Restarts);
        Assert.False(File.Exists(bundle));
        Assert.Equal("yes", Preferences.GetText("kept"));
    }

    void IQXSDKEngineCallback.onQXSDKResult(int requestCode, int resultCode, string? resultData) => results.Add((requestCode, resultCode, resultData!));

    void IQXSDKEngineCallback.onQXSDKResult(string requestCode, int resultCode, string? resultData)
    {
    }

    private void Press(string button)
    {
        loop.RunUntil(() => loop.World.Find("Dialog") != null);
        loop.RunFrame(0.1f);
        System.Numerics.Vector2 place = ((UiTransform)loop.World.Find($"Dialog/Card/{button}")!.Transform).ScreenCenter;
        loop.Input.Report(InputEvent.PointerDown(place));
        loop.RunFrame(0.1f);
        loop.Input.Report(InputEvent.PointerUp(place));
        loop.RunFrame(0.1f);
    }

    private static (int, int) Code((int Request, int Result, string Data) result) => (result.Request, result.Result);
}
