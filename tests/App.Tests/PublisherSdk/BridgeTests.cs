/*
 * Checks what each QXSDKHelper method passes to Java and which callback then gets the results.
 * RecordingHelper is registered under the name of the SDK's Java class, notes the calls and keeps
 * the proxy, which the tests invoke to play Java's answers. The bridge holds one callback at a
 * time, called the slot here, and results go to whichever callback is in it. Many calls are posted
 * to the UI thread, so tests drain that queue with TakeCalls before they compare, or block it to
 * look at the time in between.
 */
using Engine.Java;
using static QXSDKHelper;

namespace App.Tests.PublisherSdk;

/// <summary>The bridge against a Java class that records what reaches it.</summary>
public sealed class BridgeTests
{
    /// <summary>
    /// The second value is not ASCII, so the table also shows that such text reaches Java
    /// unchanged.
    /// </summary>
    private static readonly Dictionary<string, string> s_Map = new() { ["a"] = "1", ["b"] = "二" };

    public BridgeTests()
    {
        JavaClasses.Register("com.qxplugin.engine.QXEngineHelper", typeof(RecordingHelper));
        // The record is static, so calls left by an earlier test are thrown away here.
        RecordingHelper.TakeCalls();
    }

    /// <summary>
    /// Each row gives a call, the text that must reach Java, and whether the call's callback
    /// replaces the one in the slot. An empty text means that Java is not called at all, and then
    /// the slot must stay as it was.
    /// </summary>
    [Fact]
    public void EveryOperationReachesJavaAndTakesTheSlotOrLeavesIt()
    {
        const string TakesSlot = "takes", LeavesSlot = "leaves";
        (Action<IQXSDKEngineCallback> Call, string Java, string Slot)[] table =
        [
            (init, "init(proxy)", TakesSlot),
            (login, "login(proxy)", TakesSlot),
            (logout, "logout(proxy)", TakesSlot),
            (link, "link(proxy)", TakesSlot),
            (c => link("p", c), "link(p, proxy)", TakesSlot),
            (c => share(new QXSDKShareContent { Title = "t" }, c),
                """share({"title":"t", "platform":"0", "type":"0"}, proxy)""", TakesSlot),
            (exit, "exit(proxy)", TakesSlot),
            (_ => showFAQ(s_Map), "showFaqs({a=1, b=二})", LeavesSlot),
            (_ => setAlias("x"), "setAlias(x)", LeavesSlot),
            (_ => delAlias("x"), "delAlias(x)", LeavesSlot),
            (_ => openUserCenter("p"), "openUserCenter(p)", LeavesSlot),
            (_ => query("k"), "query(k)", LeavesSlot),
            (c => exec("p", c), "exec(p, proxy)", TakesSlot),
            (c => queryBindPhone("p", c), "queryBindPhone(p, proxy)", TakesSlot),
            (c => querySecurityBindPhone("p", c), "querySecurityBindPhone(p, proxy)", TakesSlot),
            (c => sendSMS("p", c), "sendSMS(p, proxy)", TakesSlot),
            (c => bindPhone("p", c), "bindPhone(p, proxy)", TakesSlot),
            (c => bindSecurityPhone("p", c), "bindSecurityPhone(p, proxy)", TakesSlot),
            (c => delegateBindPhone("p", c), "delegateBindPhone(p, proxy)", TakesSlot),
            (c => facebookFriends("p", c), "facebookFriends(p, proxy)", TakesSlot),
            (c => gameInviteBestowal(s_Map, c), "gameInviteBestowal({a=1, b=二}, proxy)", TakesSlot),
            (_ => setTrackUserId("u"), "setUid(u)", LeavesSlot),
            (c => tool("t", c), "tool(t, proxy)", TakesSlot),
            (c => Assert.Equal("extended", toolExtend("t", s_Map, c)), "toolExtend(t, {a=1, b=二}, proxy)", TakesSlot),
            (hideFloat, "hideFloat()", LeavesSlot),
            (openHeartBeat, "openHeartBeat(proxy)", TakesSlot),
            (_ => closeHeartBeat(), "closeHeartBeat()", LeavesSlot),
            (getChannelId, "requireChannelId(proxy)", TakesSlot),
            (checkRealName, "checkRealName(proxy)", TakesSlot),
            (realNameAuth, "realNameAuth(proxy)", TakesSlot),
            (showFloat, "showFloat()", LeavesSlot),
            (c => playAd(s_Map, c), "playAd({a=1, b=二}, proxy)", TakesSlot),
            (_ => setGameUserInfo("t", "i"), "setGameUserInfo(t, i)", LeavesSlot),
            (_ => track("e", s_Map), "track(e, {a=1, b=二})", LeavesSlot),
            (_ => track("e", null), "track(e)", LeavesSlot),
            (_ => log("e", s_Map), "log(e, {a=1, b=二})", LeavesSlot),
            (c => showFAQ(s_Map, c), "", LeavesSlot),
            (c => gameClubGetData("p", c), "", LeavesSlot),
        ];

        foreach ((Action<IQXSDKEngineCallback> call, string java, string slot) in table)
        {
            var earlier = new Callback();
            // A known callback is put in the slot first, and the record of that call is dropped,
            // so what follows comes from the row's own call.
            init(earlier);
            RecordingHelper.TakeCalls();
            var own = new Callback();

            call(own);

            // TakeCalls waits for the posted call to run, so the slot is settled too before the
            // results below are sent.
            Assert.Equal(java, string.Join("; ", RecordingHelper.TakeCalls()));
            // Calls that pass no proxy leave the one from init in place, so there is always one to
            // invoke. The two results cover the number and the text form of the request code.
            RecordingHelper.Proxy!.Invoke("onQXSDKResult", 7, 1, "data");
            RecordingHelper.Proxy.Invoke("onQXSDKResult", "seven", 0, null);
            const string Results = "7 1 data, seven 0 ";
            // Exactly one of the two callbacks gets both results. The Java text stands on both
            // sides only so that a failure names its row. The trailing space in Results comes from
            // the null data, which prints as nothing.
            Assert.Equal($"{java}: {(slot == TakesSlot ? Results : "")}", $"{java}: {own}");
            Assert.Equal($"{java}: {(slot == TakesSlot ? "" : Results)}", $"{java}: {earlier}");
        }
    }

    [Fact]
    public void TheLastWriterOfTheSlotGetsEveryResult()
    {
        using var hold = new ManualResetEventSlim();
        // This action blocks the UI thread, so the login and logout below stay queued until hold
        // is set, while tool takes the slot at once.
        RecordingHelper.OnUiThread(hold.Wait);
        Callback first = new(), second = new(), direct = new();
        login(first);
        logout(second);
        tool("t", direct);
        RecordingHelper.Proxy!.Invoke("onQXSDKResult", QXSDKConst.REQ_TOOL, 0, "");
        hold.Set();
        // Login and logout have run in their order once this returns, so the slot went from direct
        // to first and then to second.
        RecordingHelper.TakeCalls();
        RecordingHelper.Proxy.Invoke("onQXSDKResult", QXSDKConst.REQ_LOGIN, 0, "");
        RecordingHelper.Proxy.Invoke("onQXSDKResult", QXSDKConst.REQ_LOGOUT, 0, "");
        // A null callback takes the slot as well, so the result sent after it reaches nobody.
        exec("p", null);
        RecordingHelper.TakeCalls();
        RecordingHelper.Proxy.Invoke("onQXSDKResult", QXSDKConst.REQ_EXEC, 0, "");

        Assert.Equal(["104 0 "], direct.Results);
        Assert.Empty(first.Results);
        // The login's result goes to the callback of logout: the slot, not the request code,
        // decides who is told.
        Assert.Equal(["1 0 ", "4 0 "], second.Results);
    }

    [Fact]
    public void ArgumentsAreTakenAsTheyAreAtTheCall()
    {
        using var hold = new ManualResetEventSlim();
        RecordingHelper.OnUiThread(hold.Wait);
        var map = new Dictionary<string, string> { ["a"] = "before" };
        var content = new QXSDKShareContent { Title = "before" };
        playAd(map, null);
        log("e", map);
        share(content, null);
        // Both the map and the content change while the three calls still wait. The expected
        // "before" shows that each argument was turned into its final form at the call.
        map["a"] = content.Title = "after";
        hold.Set();

        Assert.Equal(
            ["playAd({a=before}, proxy)", "log(e, {a=before})", """share({"title":"before", "platform":"0", "type":"0"}, proxy)"""],
            RecordingHelper.TakeCalls());
    }

    /// <summary>
    /// An empty answer and null must stay distinct on the way back.
    /// </summary>
    [Theory, InlineData("value"), InlineData(""), InlineData(null)]
    public void AQueryReturnsJavasText(string? answer)
    {
        RecordingHelper.QueryAnswer = answer;
        Assert.Equal(answer, query("key"));
    }

    /// <summary>
    /// Both forms of the request code are written alike, and null data leaves an empty end, as in
    /// "104 0 ".
    /// </summary>
    private sealed class Callback : IQXSDKEngineCallback
    {
        public List<string> Results { get; } = [];

        public void onQXSDKResult(int requestCode, int resultCode, string? resultData) =>
            Results.Add($"{requestCode} {resultCode} {resultData}");

        public void onQXSDKResult(string requestCode, int resultCode, string? resultData) =>
            Results.Add($"{requestCode} {resultCode} {resultData}");

        public override string ToString() => string.Join(", ", Results);
    }
}
