/*
 * Drives the operation screens by clicks and keys and checks what reaches the plug-in and what
 * comes back. The sample calls are checked against the recording plug-in that DemoStage registers,
 * the answers against QXEngineHelper, which has to be registered before the scene loads. Other
 * tests cover the key navigation, the toast and a change of scene. An operation's button carries
 * the name of its method, so renaming just one of them breaks the tests.
 */
using System.Numerics;
using System.Reflection;
using Engine;
using Engine.Input;
using Engine.Ui;
using PublisherSdk.Desktop;

namespace Demo.Tests;

public sealed class OperationTests : DemoStage
{
    private const string Role = """
        "areaId":"100", "areaName":"火烧赤壁", "roleId":"1000010000", "roleName":"MESS", "roleLevel":"1", "roleVipLevel":"0"
        """;

    [Theory]
    [InlineData(Standard, typeof(UIMain))]
    [InlineData(Unified, typeof(UIMainUnifiedVersion))]
    public void EveryOperationHasAButtonThatPassesItsSampleValues(string scene, Type screen)
    {
        // The calls expected for each operation, joined by spaces. An operation that is not listed
        // must make no call.
        Dictionary<string, string> calls = new()
        {
            ["start"] = "init(proxy)",
            ["login"] = "login(proxy)",
            ["logout"] = "logout(proxy)",
            ["exit"] = "exit(proxy)",
            ["query"] = "query(android_id)",
            ["tool"] = "tool(country, proxy)",
            ["bindPhone"] = """delegateBindPhone({"connect":"connect"}, proxy)""",
            ["playAd"] = "playAd({uid=123456, adType=1, event_type=couldPlayAd}, proxy)",
            ["insertPhoto"] = $"toolExtend(insert_photo, {{fileName=aaa.png, filePaht={AppFacts.DataFolder}/photo/aaa.png}}, proxy)",
            ["share"] =
                """share({"desc":"Description 1", "image":"/storage/emulated/0/Download/image.jpg", "platform":"0", "type":"1"}, proxy)""",
            ["showFAQView"] = "showFaqs({nick=昵称1, level=6, role_id=111231423})",
            ["setGameUserInfo"] =
                $$"""setGameUserInfo(LOGIN_GAME, {{{Role}}, "userGuild":"无", "roleBalance":"0", "roleCTime":"1514881870"})""",
        };
        if (scene == Unified)
        {
            calls["start"] +=
                " playAd({adUnitId=adunit-sample, multiton=true, event_type=createAd, advertPlatform=, advertPosition=}, proxy)";
            calls["gameRecord"] = "query(isFrameSupported) query(isSoundSupported) query(isVolumeSupported) query(isAtempoSupported)";
            calls["showFAQView"] = "showFaqs({roleName=昵称1, roleLevel=6, roleId=111231423, areaId=0})";
            calls["setGameUserInfo"] = calls["setGameUserInfo"].Replace("userGuild", "partyName").Replace("roleCTime", "roleCreateTime");
        }

        RecordingHelper.QueryAnswer = "id";
        Assert.Equal(calls["start"], string.Join(' ', Load(scene)));
        string[] others = ["clearRoom", "onPsSignOut", "showOrHideFriendList", "showOrHideNormalSDKPanel"];
        // Takes the screen's public methods without parameters, leaving out those inherited from
        // another assembly. A new method of this kind needs a button of its own name or a place in
        // others.
        IEnumerable<string> operations = screen.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(m => m.DeclaringType!.Assembly == screen.Assembly && m.GetParameters().Length == 0).Select(m => m.Name).Except(others);
        // Sorted, since reflection promises no order and the log at the end is compared line by
        // line.
        foreach (string operation in operations.Order())
        {
            // The button may be on the panel that is not shown, so the link to the other one is
            // clicked first.
            if (!Find(operation).ActiveInHierarchy)
            {
                Click(Find("Operations").ActiveSelf ? "To Invites" : "To Operations");
            }

            Click(operation);
            Assert.Equal(operation, Selected);
            Assert.Equal((operation, calls.GetValueOrDefault(operation, "")), (operation, string.Join(' ', RecordingHelper.TakeCalls())));
        }

        Assert.Equal(["android_id: id", $"Engine android_id: {AppFacts.DeviceId}", AppFacts.DataFolder], TakeLog());
    }

    [Fact]
    public void TheDesktopsPluginAnswersAndItsDialogGivesTheKeysBack()
    {
        UsePlugin(typeof(QXEngineHelper));
        Load(Standard);
        (string Button, string Answer)[] answers =
        [
            ("login", "1, result:0"), ("logout", "4, result:0"), ("bindPhone", "103, result:1"), ("share", "5, result:0"),
            ("setGameUserInfo", "setGameUserInfo, result:0"), ("insertPhoto", "104, result:1"), ("playAd", "25, result:0"),
            ("showFAQView", "113, result:1"), ("tool", "104, result:0"),
        ];
        // The answers take their time, so each step waits for its text. insertPhoto and tool share
        // the code 104 but differ in the result, so the wait for tool can't end on an earlier
        // answer. tool comes last because Right has to lead from it to exit.
        foreach ((string button, string answer) in answers)
        {
            Click(button);
            Loop.RunUntil(() => TextOf("Answer").StartsWith($"request:{answer}", StringComparison.Ordinal));
        }

        Press(Key.Right, Key.PadConfirm);
        Loop.RunUntil(() => Selected == "Dialog");
        Press(Key.PadCancel);
        Loop.RunUntil(() => TextOf("Answer").StartsWith("request:3, result:1", StringComparison.Ordinal));
        Assert.Equal("exit", Selected);
    }

    [Theory]
    [InlineData(Standard)]
    [InlineData(Unified)]
    public void KeysReachEveryControlOfEveryPanel(string scene)
    {
        // Static, so friends from an earlier test would still be there and the log below would
        // differ.
        UIMain.friendDataJson = UIMainUnifiedVersion.friendDataJson = null;
        Load(scene);
        Assert.Equal("login", Selected);
        Click(new Vector2(5, 955));
        Press(Key.Down);
        // Standard is here the name of a control, which both scenes have.
        Assert.Equal(Standard, Selected);
        Submit("Show Log");
        Submit("To Invites");
        Assert.Equal("inviteFriend", Selected);
        Submit("Switch");
        Assert.Equal(("ShowRoom", false), (TextOf("Switch Label"), Find("Room").ActiveSelf));
        Submit("Join 2");
        Assert.Equal(["haoyou cachedata is null", "JoinFriend clicked 20002"], TakeLog());

        Answer((10000, 0, "friends"));
        Submit("Switch");
        Assert.Equal(("ShowFriendsList", false), (TextOf("Switch Label"), Find("Friends").ActiveSelf));
        Submit("Switch");
        Assert.Equal("重刷好友列表", TakeLog()[^1]);
        Submit("To Operations");
        Assert.Equal("login", Selected);

        void Submit(string name)
        {
            // Searches outwards from the selected control: each one found is tried with all four
            // arrows, and new ones join the end of the list, so the loop ends when nothing new
            // turns up. Each active control must be in the list before the named one is pressed.
            List<SceneObject> reached = [Loop.Ui.Selection.Selected!];
            for (int i = 0; i < reached.Count; i++)
            {
                foreach (Key key in (Key[])[Key.Left, Key.Right, Key.Up, Key.Down])
                {
                    Loop.Ui.Selection.Select(reached[i]);
                    Press(key);
                    reached = [.. reached.Union([Loop.Ui.Selection.Selected!])];
                }
            }

            Assert.Empty(Loop.World.FindAll<Selectable>().Select(control => control.Owner).Except(reached));
            Loop.Ui.Selection.Select(Find(name));
            Press(Key.Enter);
        }
    }

    [Fact]
    public void AToastStandsAboveTheScreensLowerEdge()
    {
        Load(Standard);
        Loop.Gui.Pass += () => The<UIMain>().ShowToast("toast");
        Frame();
        Text toast = Find(nameof(ImmediateGui)).GetComponentInChildren<Text>()!;
        Assert.Equal(("toast", 20), (toast.Text, toast.FontSize));
        // Centred on a screen 540 wide, and 100 above its lower edge, as y grows upwards.
        Assert.Equal((new Vector2(270, 100), new Vector2(540, 100)), (toast.UiTransform.ScreenCenter, toast.UiTransform.Size));
    }

    [Fact]
    public void ASceneThatIsLeftTakesItsUnfinishedLoadAlong()
    {
        Load(Standard);
        The<SceneLink>().Open(Tracking);
        // The screen goes while the load that it asked for is under way. A second load then brings
        // just one log object, so the first must have been dropped.
        Find("Screen").DestroyNow();
        Task later = Loop.World.AddScene(Tracking);
        Loop.RunUntil(() => later.IsCompleted);
        Frame();
        Assert.Single(Loop.World.FindAll<QXLog>());
    }
}
