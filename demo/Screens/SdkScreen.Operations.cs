/*
 * Turns plain calls into requests to QXSDKHelper. Where mUnionSdkCallback goes along, the answer
 * comes back through its onQXSDKResult; query instead returns its value at once. RoleRecord,
 * UserInfoQuery and WithButtonStyle put the JSON arguments together, and an edition changes the
 * requests through FeedbackColor and RoleKeys or by overriding gameRecord and showFAQView. Many
 * methods share a name with the helper's, so the QXSDKHelper prefix has to stay: the bare name
 * would mean this class's own method.
 */
using Engine;
using static QXSDKHelper;

namespace Demo;

// What the scene's buttons call, each with fixed sample values.
public abstract partial class SdkScreen<TSelf, TText>
{
    private const ulong SampleFriend = 1_000_010_001;

    protected virtual string FeedbackColor => "#A18246";

    /// <summary>What the edition calls a role's guild and the time of its creation.</summary>
    protected virtual (string Guild, string Created) RoleKeys => ("userGuild", "roleCTime");

    public void login() => QXSDKHelper.login(mUnionSdkCallback);

    public void logout() => QXSDKHelper.logout(mUnionSdkCallback);

    /// <summary>
    /// The query keys go in first, because WithButtonStyle ends the chain by returning finished
    /// JSON.
    /// </summary>
    public void createUserInfoButton() =>
        QXSDKHelper.createUserInfoButton(WithButtonStyle(UserInfoQuery(), "获取用户信息", "#07c160"), mUnionSdkCallback);

    public void getSetting() => QXSDKHelper.getSetting(mUnionSdkCallback);

    public void getUserInfo() => QXSDKHelper.getUserInfo(UserInfoQuery().toJson(), mUnionSdkCallback);

    public void createFeedbackButton() =>
        QXSDKHelper.createFeedbackButton(WithButtonStyle(QXJsonParam.Builder(), "", FeedbackColor), mUnionSdkCallback);

    public void feedbackButtonAction() => QXSDKHelper.feedbackButtonAction("hide");

    public void userInfoButtonAction() => QXSDKHelper.userInfoButtonAction("hide");

    public void invitePsFriend() => QXSDKHelper.invitePsFriend(SampleFriend);

    public void setGameUserInfo() => QXSDKHelper.setGameUserInfo("LOGIN_GAME", RoleRecord());

    public virtual void gameRecord() => QXSDKHelper.gameRecord(RoleRecord(), mUnionSdkCallback);

    public void share()
    {
        EngineConsole.Info(AppFacts.DataFolder);
        var content = new QXSDKShareContent
        {
            Desc = "Description 1",
            Image = "/storage/emulated/0/Download/image.jpg",
            Type = QXSDKShareType.shareType_image,
            Platform = QXSDKSharePlatform.Platform_None,
        };
        QXSDKHelper.share(content, mUnionSdkCallback);
    }

    public void playAd() =>
        QXSDKHelper.playAd(new() { ["uid"] = "123456", ["adType"] = "1", ["event_type"] = "couldPlayAd" }, mUnionSdkCallback);

    /// <summary>
    /// Logs the SDK's value and the engine's device ID one after the other, so the two can be
    /// compared.
    /// </summary>
    public void query()
    {
        EngineConsole.Info($"android_id: {QXSDKHelper.query("android_id")}");
        EngineConsole.Info($"Engine android_id: {AppFacts.DeviceId}");
    }

    public void insertPhoto() => toolExtend(
        "insert_photo", new() { ["fileName"] = "aaa.png", ["filePaht"] = $"{AppFacts.DataFolder}/photo/aaa.png" }, mUnionSdkCallback);

    public void exit() => QXSDKHelper.exit(mUnionSdkCallback);

    public void tool() => QXSDKHelper.tool("country", mUnionSdkCallback);

    public void bindPhone() => delegateBindPhone(QXJsonParam.Builder().put("connect", "connect").toJson(), mUnionSdkCallback);

    public virtual void showFAQView() => showFAQ(new() { ["nick"] = "昵称1", ["level"] = "6", ["role_id"] = "111231423" });

    /// <summary>
    /// The prefix matters most here: neither method takes an argument, so the bare name would
    /// compile and call itself until the stack ran out.
    /// </summary>
    public void joinFriendLobbyByInvited() => QXSDKHelper.joinFriendLobbyByInvited();

    /// <summary>
    /// This clearRoom is the screen's own method, so the call resets the room display and sends the
    /// SDK nothing.
    /// </summary>
    public void leaveLobby() => clearRoom();

    // These have nothing to try on this platform.
    public void track() { }

    public void exec() { }

    public void log() { }

    public void showSurveyView() { }

    public void inviteFriend() { }

    public void createLobby() { }

    public void sessionOperate(int operation, nint data) { }

    public void onPsSignOut() { }

    /// <summary>
    /// Numbers go in as text like the rest. Only two keys depend on the edition: the guild is
    /// stored under "userGuild" and the creation time under "roleCTime" unless RoleKeys is
    /// overridden.
    /// </summary>
    private string RoleRecord() => QXJsonParam.Builder()
        .put("areaId", "100").put("areaName", "火烧赤壁").put("roleId", "1000010000").put("roleName", "MESS").put("roleLevel", "1")
        .put("roleVipLevel", "0").put(RoleKeys.Guild, "无").put("roleBalance", "0").put(RoleKeys.Created, "1514881870").toJson();

    /// <summary>
    /// Returns the builder, not JSON: getUserInfo sends it as it is, while createUserInfoButton
    /// adds a style to it.
    /// </summary>
    private static QXJsonParam UserInfoQuery() => QXJsonParam.Builder().put("withCredentials", "true").put("lang", "zh_CN");

    /// <summary>
    /// The one color serves both background and border; the text stays white. Further keys must be
    /// put before this call, since it returns a string.
    /// </summary>
    private static string WithButtonStyle(QXJsonParam json, string text, string color) => json
        .put("type", "text").put("text", text).put("image", "").put("top", "376").put("left", "100").put("width", "100").put("height", "32")
        .put("backgroundColor", color).put("borderWidth", "0").put("borderColor", color).put("borderRadius", "0")
        .put("color", "#ffffff").put("fontSize", "12").put("textAlign", "center").put("lineHeight", "32").toJson();
}
