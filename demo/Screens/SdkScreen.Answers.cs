/*
 * Turns the SDK's answers into log lines, notices and events for the screen. onQXSDKResult posts
 * the work to the frame loop, where ShowResult reports the answer, the room event follows, and the
 * row found for the request code runs last. Rows for a login or a friend list also store data in
 * the static fields and raise a further event. A screen hears the events only while it is
 * subscribed, but the log, the notices and the rows work without one.
 */
using System.Globalization;
using Engine;
using static Demo.ResultRow;
using static QXSDKHelper;
using static QXSDKHelper.QXSDKConst;

namespace Demo;

// What becomes of the SDK's answers. All of it outlives the screen, and is touched on the frame loop only.
public abstract partial class SdkScreen<TSelf, TText>
{
    private const int MaxNotices = 1000;

    public static readonly List<NoticeMsg> showMsgList = [];
    public static readonly QXUnionSdkCallback mUnionSdkCallback = new();
    public static string uid = "";
    public static string uname = "";
    public static string? friendDataJson;
    public static string? currentLobbySessionId = "";

    /// <summary>
    /// Read once for each screen class, as the property builds a new dictionary at every call.
    /// Static fields are set in the order they stand in, so the callback above exists by now, while
    /// the common table below is still null.
    /// </summary>
    private static readonly Dictionary<int, ResultRow> s_OwnResults = TSelf.OwnResults;

    /// <summary>
    /// Where a row has paired texts, the one for success is in the first list and the one for
    /// failure in the second. A code entered twice would raise no error: the later row would
    /// silently win.
    /// </summary>
    private static readonly Dictionary<int, ResultRow> s_CommonResults = new()
    {
        [REQ_INIT] = new([Log("初始化成功")], []),
        [REQ_LOGIN] = Login(nameMember: "account"),
        [REQ_EXIT] = new([Do(_ => AppExit.Request())], []),
        [REQ_LOGOUT] = new([Log("logout success"), Do(_ => mUnionSdkCallback.ShowAccount(""))], []),
        [REQ_SHARE] = new([LogJson("shareJson:")], []),
        [REQ_CID] = new([LogData("GetChanneIdJson,ChannelID:")], []),
        [REQ_AD] = new([LogData("AD:"), LogJson("loginJson:")], [LogJson("loginJson:")]),
        [REQ_AD_READY] = new([LogData("AD:"), LogJson("loginJson:")], [LogJson("loginJson:")]),
        [REQ_AD_LOAD] = new([LogJson("loginJson:"), LogData("AD:")], [LogJson("loginJson:")]),
        [REQ_REALNAMEAUTH] = Always("realNameAuth:"),
        [REQ_CHEKREAL] = new([LogData("checkReal:")], []),
        [REQ_INDULGE] = new([LogData("REQ_INDULGE:")], []),
        [REQ_FACEBOOK_FRIENDS] = new([LogData("FACEBOOK:")], []),
        [REQ_QUERY_BIND_PHONE] = Always("EQ_QUERY_BIND_PHONE:"),
        [REQ_SEND_SMS] = Always("REQ_SEND_SMS:"),
        [REQ_BIND_PHONE] = Always("REQ_BIND_PHONE:"),
        [REQ_TOOL] = new([LogData("REQ_TOOL:")], []),
        [REQ_SCREEN_CHANGED] = new([Log("屏幕变化"), LogData("屏幕变化:")], []),
        [REQ_CREATE_USER_INFO_BUTTON] = new([LogData("user agree:"), LogJson("userInfoJson:")], []),
        [REQ_GET_SETTING] = new([LogData("user setting:")], []),
        [REQ_GET_USERINFO] = new([LogData("user info:")], []),
        [REQ_CREATE_FEEDBACK_BUTTON] = new([Log("创建意见反馈成功，用户点击触发"), LogData()], [Log("创建意见反馈按钮失败")]),
        [REQ_SERVICE] = new([Log("打开客服成功"), LogData()], [Log("打开客服失败")]),
        [REQ_SURVEY] = new([Log("打开问卷调查成功"), LogData()], [Log("打开问卷调查失败")]),
        [REQ_GAME_RECORD] = Report("录制视频操作成功", "录制视频失败", "recordJson:"),
        [REQ_FRIENDS_INFO_CHANGE] = new([Log("game receive sdk friend callback"), Do(TakeFriends)], []),
        [REQ_INVITE] = new([Log("game invite 打开成功")], [Log("game invite 打开失败")]),
    };

    /// <summary>Records a notice; the oldest ones make room.</summary>
    public static void message(string msg)
    {
        showMsgList.Add(new NoticeMsg { msg = msg, beginTime = DateTime.Now });
        // Trims in place, so whoever holds the list sees the change. At 1001 notices one is
        // removed from the front; up to 1000 the count is 0 and nothing happens.
        showMsgList.RemoveRange(0, Math.Max(0, showMsgList.Count - MaxNotices));
    }

    protected static ResultRow Login(string nameMember) =>
        new([LogData("login:"), LogJson("loginJson:"), Do(data => TakeAccount(data, nameMember))], []);

    private static void TakeAccount(AnswerData data, string nameMember)
    {
        // Both fields are set before the event is raised, so that a handler reading them finds the
        // new account.
        uid = data.Member("accountId");
        uname = data.Member(nameMember);
        mUnionSdkCallback.ShowAccount(uid);
        setTrackUserId(uid);
    }

    private static void TakeFriends(AnswerData data)
    {
        // Kept as well as sent: showOrHideFriendList passes the stored text to the list whenever
        // it is opened later.
        friendDataJson = data.Text;
        mUnionSdkCallback.ShowFriends(data.Text);
    }

    public sealed class NoticeMsg
    {
        public string msg { get; set; } = "";

        public DateTime beginTime { get; set; }
    }

    /// <summary>Takes answers on any thread, and handles them on the frame loop in their order.</summary>
    public sealed class QXUnionSdkCallback : IQXSDKEngineCallback
    {
        public event Action<int, string>? updateUIText;

        public event Action<string?>? updateFriendUI;

        public event Action<int, int, string?>? updateRoomUIAction;

        /// <summary>
        /// An edition's own row replaces the common one as a whole; the two are not merged. A code
        /// with no row in either table is still reported by ShowResult and the room event, and then
        /// nothing more runs.
        /// </summary>
        public void onQXSDKResult(int requestCode, int resultCode, string? resultData) => GameLoop.Main.Post(() =>
        {
            var data = new AnswerData(resultData);
            ShowResult(requestCode.ToString(CultureInfo.InvariantCulture), resultCode, data);
            updateRoomUIAction?.Invoke(requestCode, resultCode, resultData);
            (s_OwnResults.GetValueOrDefault(requestCode) ?? s_CommonResults.GetValueOrDefault(requestCode))?.Run(resultCode, data);
        });

        /// <summary>
        /// The tables have whole numbers as keys, so an answer with a text code is only shown: it
        /// runs no row and raises no room event.
        /// </summary>
        public void onQXSDKResult(string requestCode, int resultCode, string? resultData) =>
            GameLoop.Main.Post(() => ShowResult(requestCode, resultCode, new AnswerData(resultData)));

        /// <summary>
        /// C# lets only the declaring class raise an event, so the rows and the Take methods
        /// outside this class need this way in.
        /// </summary>
        internal void ShowAccount(string id) => updateUIText?.Invoke(AccountTip, id);

        internal void ShowFriends(string? data) => updateFriendUI?.Invoke(data);

        private void ShowResult(string requestCode, int resultCode, AnswerData data)
        {
            // The invariant culture keeps the numbers the same on every device, as in "request:7,
            // result:-1, Data:" and then the data.
            string line = string.Create(CultureInfo.InvariantCulture, $"request:{requestCode}, result:{resultCode}, Data:{data.Shown}");
            EngineConsole.Info(line);
            message(line);
            updateUIText?.Invoke(ResultTip, line);
        }
    }
}
