/*
 * Feeds SDK answers through the bridge into the two demo scenes and checks the log, the labels and
 * the static state of the screens. The tests load a scene, call Answer, which hands the answers
 * over on another thread and runs one frame, and then read the log or a label. Answer insists on
 * an empty log before its frame, so a test that answers again has to call TakeLog first if lines
 * were written. Account values are static and outlive a scene, which some expected values rely on.
 */
using Engine;

namespace Demo.Tests;

public sealed class AnswerTests : DemoStage
{
    private const string Data = """{"action":"openLive","n":7}""";
    /// <summary>
    /// What the screens make of Data when they write it as JSON again: a space after the comma, and
    /// the number 7 as the string "7".
    /// </summary>
    private const string Json = """{"action":"openLive", "n":"7"}""";

    // The lines after the common ones, for success and for failure: $ stands for the data, # for the data as JSON.
    // A second row for a code is the unified edition's.
    private static readonly (int Request, bool IsOnlyUnified, string Ok, string Fail)[] s_Rows =
    [
        (0, false, "初始化成功", ""),
        (1, false, "login:$|loginJson:#|type is :2,tip:", ""),
        (4, false, "logout success|type is :2,tip:", ""),
        (5, false, "shareJson:#", ""),
        (6, false, "GetChanneIdJson,ChannelID:$", ""),
        (7, false, "AD:$|loginJson:#", "loginJson:#"),
        (22, false, "realNameAuth:$", "realNameAuth:$"),
        (25, false, "AD:$|loginJson:#", "loginJson:#"),
        (25, true, "AD ready:$|loginJson:#", "loginJson:#"),
        (31, false, "checkReal:$", ""),
        (32, false, "REQ_INDULGE:$", ""),
        (61, false, "FACEBOOK:$", ""),
        (101, false, "EQ_QUERY_BIND_PHONE:$", "EQ_QUERY_BIND_PHONE:$"),
        (102, false, "REQ_SEND_SMS:$", "REQ_SEND_SMS:$"),
        (103, false, "REQ_BIND_PHONE:$", "REQ_BIND_PHONE:$"),
        (104, false, "REQ_TOOL:$", ""),
        (105, false, "屏幕变化|屏幕变化:$", ""),
        (108, false, "user agree:$|userInfoJson:#", ""),
        (109, false, "user setting:$", ""),
        (110, false, "user info:$", ""),
        (111, false, "loginJson:#|AD:$", "loginJson:#"),
        (111, true, "loginJson:#|AD load:$", "loginJson:#"),
        (112, false, "创建意见反馈成功，用户点击触发|$", "创建意见反馈按钮失败"),
        (113, false, "打开客服成功|$", "打开客服失败"),
        (114, false, "打开问卷调查成功|$", "打开问卷调查失败"),
        (115, false, "录制视频操作成功|recordJson:#", "录制视频失败|recordJson:#"),
        (116, true, "录制视频分享成功|recordJson:#", "录制视频分享失败|recordJson:#"),
        (117, true, "游戏圈按钮点击打开游戏圈|gameclubJson:#", "创建游戏圈按钮失败，或者游戏圈按钮点击打开游戏圈失败|gameclubJson:#"),
        (118, true, "游戏圈分享成功|gameclubJson:#", "游戏圈分享失败|gameclubJson:#"),
        (119, true, "推送小游戏动态成功|gameclubJson:#", "推送小游戏动态失败|gameclubJson:#"),
        (120, true, "展示R活动成功|gameclubJson:#", "展示R活动失败|gameclubJson:#"),
        (121, true, "获取游戏圈数据成功|gameclubJson:#", "获取游戏圈数据失败失败|gameclubJson:#"),
        (122, true, "视频号操作成功|channelJson:#|打开视频号直播成功", "视频号操作失败|channelJson:#"),
        (123, true, "订阅操作成功|subscribeJson:#", "订阅操作失败|subscribeJson:#"),
        (124, true, "", "loginJson:#"),
        (10000, false, "game receive sdk friend callback|handle syncFriendToGameUI", ""),
        (10008, false, "", ""),
        (10009, false, "game invite 打开成功", "game invite 打开失败"),
    ];

    /// <summary>
    /// Runs each code with success (0), failure (1) and a result of 2, which adds nothing to the
    /// common lines. The second load finds handlers that the first scene left behind, as they would
    /// log each answer twice.
    /// </summary>
    [Theory]
    [InlineData(Standard)]
    [InlineData(Unified)]
    public void EveryAnswerIsLoggedAndShownOnceAlsoAfterTheSceneWasLoadedAnew(string scene)
    {
        for (int load = 0; load < 2; load++)
        {
            Load(scene);
            foreach (int request in s_Rows.Select(r => r.Request).Distinct())
            {
                (_, _, string? ok, string? fail) =
                    s_Rows.LastOrDefault(r => r.Request == request && (scene == Unified || !r.IsOnlyUnified));
                // For code 116 the standard scene has no row, so LastOrDefault gives null texts
                // and just the common lines are expected. For 25 the unified scene takes the later
                // row, "AD ready".
                foreach ((int result, string? own) in (ReadOnlySpan<(int, string?)>)[(0, ok), (1, fail), (2, null)])
                {
                    Answer((request, result, Data));
                    string line = $"request:{request}, result:{result}, Data:{Data}";
                    // For 7 with success this gives "AD:" with Data and "loginJson:" with Json. An
                    // empty text gives no line, since empty pieces are dropped.
                    string[] lines = (own ?? "").Replace("$", Data).Replace("#", Json).Split('|', StringSplitOptions.RemoveEmptyEntries);
                    Assert.Equal([line, $"type is :1,tip:{line}", .. lines], TakeLog());
                    Assert.Equal(line, TextOf("Answer"));
                }
            }
        }
    }

    [Fact]
    public void EachEditionKeepsItsOwnAccountUntilTheNextLogin()
    {
        Load(Standard);
        Answer((1, 0, """{"accountId":1001,"account":"a\"b","accountName":"other"}"""));
        Assert.Equal(("1001", "setUid(1001)"), (TextOf("Account Id"), RecordingHelper.TakeCalls().Single()));
        TakeLog();
        // A failed login, a failed logout and a login whose data is an array must all leave the
        // account as it was.
        Answer((1, 1, """{"accountId":"2"}"""), (4, 1, ""), (1, 0, "[]"));
        Assert.Equal("1001", TextOf("Account Id"));
        TakeLog();
        Answer((4, 0, ""));
        Assert.Equal("", TextOf("Account Id"));

        TakeLog();
        Load(Unified);
        Answer((1, 0, """{"accountId":"3","account":"other","accountName":"name"}"""));
        // The logout emptied the label but not UIMain.uid. The name keeps the backslash of its
        // JSON escape, and the unified screen takes accountName where the standard one takes
        // account.
        Assert.Equal(("1001", "a\\\"b", "3", "name"), (UIMain.uid, UIMain.uname, UIMainUnifiedVersion.uid, UIMainUnifiedVersion.uname));
        Assert.NotEqual(typeof(UIMain.NoticeMsg), typeof(UIMainUnifiedVersion.NoticeMsg));
    }

    /// <summary>
    /// The value becomes *** whether the token is nested, escaped or a number. Where it is an
    /// array, an object or a string without an end, the text is cut off behind the mask, so those
    /// rows expect no closing brace.
    /// </summary>
    [Theory]
    [InlineData("""{"token":"SECRET","accountId":"1"}""", """{"token":"***","accountId":"1"}""")]
    [InlineData("""{ "token" : "a\"SECRET,}", "n":1}""", """{ "token" : "***", "n":1}""")]
    [InlineData("""{"token":7,"n":1}""", """{"token":"***","n":1}""")]
    [InlineData("""{"token":["a","SECRET"]}""", "{\"token\":\"***\"")]
    [InlineData("""{"token":{"type":"a","value":"SECRET"}}""", "{\"token\":\"***\"")]
    [InlineData("""{"user":{"token":"SECRET"}}""", """{"user":{"token":"***"}}""")]
    [InlineData("""{"user":"{\"token\":\"SECRET\"}"}""", """{"user":"{\"token\":\"***\"}"}""")]
    [InlineData("""{"\u0074\u006F\u006b\u0065\u006E":"SECRET"}""", """{"\u0074\u006F\u006b\u0065\u006E":"***"}""")]
    [InlineData("""{"user":{"t\u006fken":"SECRET"}}""", """{"user":{"t\u006fken":"***"}}""")]
    [InlineData("{\"user\":{\"token\"\r\n\t:\n\"a,SECRET\"}}", "{\"user\":{\"token\"\r\n\t:\n\"***\"}}")]
    [InlineData("""{"user":"{\u0022token\u0022:\u0022SECRET\u0022}"}""", """{"user":"{\u0022token\u0022:\u0022***\u0022}"}""")]
    [InlineData("""{"token":"SECRET""", "{\"token\":\"***\"")]
    public void ATokenIsInNoText(string data, string shown)
    {
        Load(Standard);
        // The first request is a word and the second a failure, so the mask is checked on those
        // paths too; the label shows the last answer.
        Answer(("login", 0, data), (1, 1, data), (1, 0, data));
        Assert.Equal($"request:1, result:0, Data:{shown}", TextOf("Answer"));
        Assert.DoesNotContain("SECRET", string.Concat([Terminal.ToString(), TextOf("Log Text"), .. UIMain.showMsgList.Select(n => n.msg)]));
    }

    [Fact]
    public void DataThatIsNoObjectEndsOnlyItsRowAndAnswersKeepTheirOrder()
    {
        Load(Unified);
        // A row breaks off where the data is first needed as an object: 7 still logs its AD line,
        // while 111 starts with the JSON and logs nothing more. The text "0" is not the code 0,
        // and "openlive" is not "openLive", so neither gets the extra line.
        Answer((7, 0, "{"), (111, 0, null), (122, 0, "5"), (5, 0, """{"a":"\ud800"}"""), ("0", 0, "y"),
            (122, 0, """{"action":"openlive"}"""), (123, 0, """{"action":"message"}"""));
        Assert.Equal(
            [
                "request:7, result:0, Data:{", "AD:{",
                "request:111, result:0, Data:",
                "request:122, result:0, Data:5", "视频号操作成功",
                """request:5, result:0, Data:{"a":"\ud800"}""",
                "request:0, result:0, Data:y",
                """request:122, result:0, Data:{"action":"openlive"}""", "视频号操作成功", """channelJson:{"action":"openlive"}""",
                """request:123, result:0, Data:{"action":"message"}""", "订阅操作成功", """subscribeJson:{"action":"message"}""", "一次性订阅消息成功",
            ],
            TakeLog().Where(line => !line.StartsWith("type is", StringComparison.Ordinal)));

        // Of 1500 messages the list keeps the newest 1000, from 500 to 1499.
        Answer([.. Enumerable.Range(0, 1500).Select(i => ((object)"x", 0, (string?)$"{i}"))]);
        Assert.Equal(
            Enumerable.Range(500, 1000).Select(i => $"request:x, result:0, Data:{i}"), UIMainUnifiedVersion.showMsgList.Select(n => n.msg));
    }

    [Theory]
    [InlineData(Standard)]
    [InlineData(Unified)]
    public void TheLobbyPanelFollowsTheAnswers(string scene)
    {
        const string Hosting = "Room s1|Me|MeHost", Empty = "No Room";
        string[] members = ["Me", "MeHost", "Other", "OtherHost", "Three", "ThreeHost"];
        Load(scene);
        Answer((10004, 0, "s1"), (10004, 1, "s2"));
        for (int request = 10001; request <= 10008; request++)
        {
            foreach (int result in (int[])[0, 2])
            {
                TakeLog();
                // With all six shown beforehand, the answers have to hide the members that don't
                // belong, not just leave them hidden.
                Array.ForEach(members, name => Find(name).SetActive(true));
                Answer((10001, 0, ""), (request, result, "s1"));
                // 10003 clears the room even on success. A failure clears it too, except for 10004
                // and 10008: 10002 with result 2 ends at "No Room", 10004 with result 2 keeps the
                // host.
                bool isCleared = request == 10003 || (result != 0 && request is not (10004 or 10008));
                string shown = string.Join('|', [TextOf("RoomLabel"), .. members.Where(m => Find(m).ActiveSelf)]);
                Assert.Equal(isCleared ? Empty : Hosting, shown);
            }
        }
    }

    [Fact]
    public void AScreenWithoutLobbyPanelAndFriendListGoesOn()
    {
        // Takes the panel and the list away again in each frame, so they are missing when the
        // answers arrive.
        Loop.Attach(LoopPhase.LateFrame, () => Loop.World.FindAll<UIMain>().ToList().ForEach(s => s.roomPanel = s.friendListView = null));
        Load(Standard);
        Answer((10001, 0, ""), (10003, 0, ""), (10000, 0, "friends"));
        Assert.Equal("handle syncFriendToGameUI,but friendListView is null", TakeLog()[^1]);
        The<UIMain>().showOrHideFriendList();
        The<UIMain>().leaveLobby();
    }

    [Fact]
    public void OnlyAnExitThatSucceededEndsTheApp()
    {
        Load(Standard);
        // A failure doesn't count, and neither does the request as the text "3".
        Answer((3, 1, ""), ("3", 0, ""));
        Assert.False(AppExit.IsRequested);
        TakeLog();
        Answer((3, 0, ""));
        Assert.True(AppExit.IsRequested);
    }
}
