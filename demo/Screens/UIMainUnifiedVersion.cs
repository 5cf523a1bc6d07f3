/*
 * Supplies what this edition does differently, while SdkScreen keeps the flow. The base class
 * reads OwnResults once for its answer table, calls StartSdk from OnStart, and uses FeedbackColor
 * and RoleKeys when it builds requests. The overrides of gameRecord and showFAQView send other
 * keys than the base versions, and gameRecordShare is an operation of this edition alone. Answers
 * come back through the same callback as the base's.
 */
using Engine;
using Engine.Ui;
using static Demo.ResultRow;
using static QXSDKHelper;
using static QXSDKHelper.QXSDKConst;

namespace Demo;

/// <summary>The test screen for the SDK's unified edition.</summary>
public sealed class UIMainUnifiedVersion : SdkScreen<UIMainUnifiedVersion, RichText>, ISdkEdition
{
    /// <summary>From the app's registration with the ad provider.</summary>
    [Stored]
    private string m_AdUnitId = "";

    /// <summary>
    /// Login, ad ready and ad load also have common rows, which these replace entirely; the other
    /// codes are additions. Login, for instance, takes the name from "accountName" here instead of
    /// "account". A code left out, such as REQ_GAME_RECORD, keeps its common row.
    /// </summary>
    static Dictionary<int, ResultRow> ISdkEdition.OwnResults => new()
    {
        [REQ_LOGIN] = Login(nameMember: "accountName"),
        [REQ_AD_READY] = new([LogData("AD ready:"), LogJson("loginJson:")], [LogJson("loginJson:")]),
        [REQ_AD_LOAD] = new([LogJson("loginJson:"), LogData("AD load:")], [LogJson("loginJson:")]),
        [REQ_AD_CLOSE] = new([], [LogJson("loginJson:")]),
        [REQ_GAME_RECORD_SHARE] = Report("录制视频分享成功", "录制视频分享失败", "recordJson:"),
        [REQ_CREATE_GAME_CLUB_BUTTON] = Report("游戏圈按钮点击打开游戏圈", "创建游戏圈按钮失败，或者游戏圈按钮点击打开游戏圈失败", "gameclubJson:"),
        [REQ_GAME_CLUB_SHARE] = Report("游戏圈分享成功", "游戏圈分享失败", "gameclubJson:"),
        [REQ_GAME_CLUB_PUSH_SEED] = Report("推送小游戏动态成功", "推送小游戏动态失败", "gameclubJson:"),
        [REQ_GAME_CLUB_SHOW_ACTIVITY] = Report("展示R活动成功", "展示R活动失败", "gameclubJson:"),
        [REQ_GAME_CLUB_GET_DATA] = Report("获取游戏圈数据成功", "获取游戏圈数据失败失败", "gameclubJson:"),
        [REQ_CHANNEL_ACTION] = Report("视频号操作成功", "视频号操作失败", "channelJson:", LogAction(new()
        {
            ["openUserProfile"] = "打开视频号主页成功",
            ["openEvent"] = "打开视频号活动页成功",
            ["openActivity"] = "打开视频号视频成功",
            ["openLive"] = "打开视频号直播成功",
            ["getLiveNoticeInfo"] = "获取视频号直播预告信息成功",
            ["getLiveInfo"] = "获取视频号直播信息成功",
        })),
        [REQ_SUBSCRIBE_ACTION] = Report("订阅操作成功", "订阅操作失败", "subscribeJson:", LogAction(new()
        {
            ["message"] = "一次性订阅消息成功",
            ["systemMessage"] = "系统订阅消息成功",
        })),
    };

    protected override string FeedbackColor => "#07c160";

    /// <summary>
    /// Reaches the SDK only through setGameUserInfo, as the gameRecord below does not send the role
    /// record.
    /// </summary>
    protected override (string Guild, string Created) RoleKeys => ("partyName", "roleCreateTime");

    public override void gameRecord()
    {
        // The returned values are not used: the recording is requested whatever the four queries
        // say.
        foreach (string key in (string[])["isFrameSupported", "isSoundSupported", "isVolumeSupported", "isAtempoSupported"])
        {
            QXSDKHelper.query(key);
        }

        QXJsonParam recording = QXJsonParam.Builder()
            .put("action", "create").put("fps", "24").put("bitrate", "10000").put("gop", "12").put("duration", "7200")
            .put("hookBgm", "true");
        QXSDKHelper.gameRecord(recording.toJson(), mUnionSdkCallback);
    }

    /// <summary>
    /// Replaces the base's "nick", "level" and "role_id" with this edition's keys, and adds the
    /// area.
    /// </summary>
    public override void showFAQView() =>
        showFAQ(new() { ["roleName"] = "昵称1", ["roleLevel"] = "6", ["roleId"] = "111231423", ["areaId"] = "0" });

    public void gameRecordShare()
    {
        QXJsonParam button = QXJsonParam.Builder()
            .put("icon", "").put("image", "24").put("text", "").put("top", "0").put("left", "0").put("height", "40")
            .put("paddingLeft", "16").put("paddingRight", "16").put("color", "#ffffff").put("fontSize", "17").put("iconMarginRight", "8");
        // The button has to be created before it can be told to hide. The sharing that follows is
        // a request of its own and does not wait for a click on it; both carry the same clip
        // settings.
        createGameRecordShareButton(WithClip(button), mUnionSdkCallback);
        gameRecordShareButtonAction("hide");
        QXSDKHelper.gameRecordShare(WithClip(QXJsonParam.Builder().put("title", "标题").put("desc", "内容")), mUnionSdkCallback);
    }

    // These have nothing to try on this platform.
    public void GameClub() { }

    public void gameClubShare() { }

    public void gameClubPushSeed() { }

    public void gameClubShowActivity() { }

    public void gameClubGetData() { }

    public void ChannelAction() { }

    public void SubscribeAction() { }

    protected override void StartSdk()
    {
        // The base call comes first because it initializes the SDK, which the ad request relies
        // on. That request goes through playAd too, but its event type is "createAd", where the
        // playAd button sends "couldPlayAd".
        base.StartSdk();
        QXParam ad = QXParam.Builder()
            .put("adUnitId", m_AdUnitId).put("multiton", "true").put("event_type", "createAd")
            .put("advertPlatform", "").put("advertPosition", "");
        QXSDKHelper.playAd(ad.toDictionary(), mUnionSdkCallback);
    }

    /// <summary>
    /// Closes the chain by returning JSON, so the button's style or the title and text must already
    /// be in the builder.
    /// </summary>
    private static string WithClip(QXJsonParam json) => json
        .put("path", "").put("query", "").put("bgm", "").put("timeRange", "").put("volume", "1").put("atempo", "1")
        .put("audioMix", "false").toJson();
}
