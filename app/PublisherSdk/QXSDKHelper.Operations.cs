// What reaches the SDK. A caller may change a dictionary or a share record as soon as the call returns, so Java's copy
// is made before anything is posted.
public partial class QXSDKHelper
{
    /// <summary>
    /// Serves as the compiler's warning text. The attribute is given no error flag, so calls to
    /// these methods still compile.
    /// </summary>
    private const string Deprecated = "接口已废弃";

    /// <summary>
    /// The callback holds the result slot only until the next operation that sets it. Passing null
    /// to such an operation empties the slot, and results are then dropped.
    /// </summary>
    public static void init(IQXSDKEngineCallback? callback) => PostForResult(callback, "init");

    public static void login(IQXSDKEngineCallback? callback) => PostForResult(callback, "login");

    public static void logout(IQXSDKEngineCallback? callback) => PostForResult(callback, "logout");

    public static void link(IQXSDKEngineCallback? callback) => PostForResult(callback, "link");

    public static void link(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "link", param);

    /// <summary>
    /// The JSON is made on the caller's thread, so a null content throws here and not in the posted
    /// call. Empty fields are left out of it.
    /// </summary>
    public static void share(QXSDKShareContent content, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "share", content.toJson());

    public static void exit(IQXSDKEngineCallback? callback) => PostForResult(callback, "exit");

    /// <summary>
    /// Java's method has a slightly different name, showFaqs. No callback goes along and the slot
    /// is left alone, so an answer reaches whoever holds the slot at that time.
    /// </summary>
    public static void showFAQ(Dictionary<string, string>? faqParams) => Post("showFaqs", dicToMap(faqParams));

    /// <summary>
    /// Calls Java directly on the caller's thread instead of posting, so it can run before
    /// operations that were posted earlier and are still waiting.
    /// </summary>
    public static void setAlias(string? themeId) => QXEngineHelperProxy.CallStatic("setAlias", themeId);

    public static void delAlias(string? themeId) => QXEngineHelperProxy.CallStatic("delAlias", themeId);

    public static void openUserCenter(string? param) => Post("openUserCenter", param);

    /// <summary>
    /// Has to be a direct call, because a posted one couldn't return a value.
    /// </summary>
    public static string? query(string? key) => QXEngineHelperProxy.CallStatic<string?>("query", key);

    /// <summary>
    /// On a desktop the param is a JSON object with pluginName, methodName and methodParam, the
    /// last being JSON in a string of its own.
    /// </summary>
    public static void exec(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "exec", param);

    public static void queryBindPhone(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "queryBindPhone", param);

    public static void querySecurityBindPhone(string? param, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "querySecurityBindPhone", param);

    public static void sendSMS(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "sendSMS", param);

    public static void bindPhone(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "bindPhone", param);

    public static void bindSecurityPhone(string? param, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "bindSecurityPhone", param);

    public static void delegateBindPhone(string? param, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "delegateBindPhone", param);

    [Obsolete(Deprecated)]
    public static void facebookFriends(string? param, IQXSDKEngineCallback? callback) => PostForResult(callback, "facebookFriends", param);

    [Obsolete(Deprecated)]
    public static void gameInviteBestowal(Dictionary<string, string>? data, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "gameInviteBestowal", dicToMap(data));

    /// <summary>
    /// Java knows this operation as setUid.
    /// </summary>
    [Obsolete(Deprecated)]
    public static void setTrackUserId(string? userId) => Post("setUid", userId);

    [Obsolete(Deprecated)]
    public static void tool(string? type, IQXSDKEngineCallback? callback)
    {
        // The slot is set before the call because the answer comes on another thread and may
        // arrive before CallStatic returns. Here it changes at once, not in the order of the
        // posted calls.
        mEngineCallback = callback;
        QXEngineHelperProxy.CallStatic("tool", type, mCallbackProxy);
    }

    [Obsolete(Deprecated)]
    public static string? toolExtend(string? type, Dictionary<string, string>? param, IQXSDKEngineCallback? callback)
    {
        // Called directly for the sake of the returned text, with the slot set first as in tool;
        // an answer can come through the callback as well.
        mEngineCallback = callback;
        return QXEngineHelperProxy.CallStatic<string?>("toolExtend", type, dicToMap(param), mCallbackProxy);
    }

    /// <summary>Never answers.</summary>
    [Obsolete(Deprecated)]
    public static void hideFloat(IQXSDKEngineCallback? callback) => Post("hideFloat");

    /// <summary>
    /// The callback takes over the result slot as with any other operation, though the desktop only
    /// logs this call and sends nothing.
    /// </summary>
    [Obsolete("接口已废弃，研发无需调用")]
    public static void openHeartBeat(IQXSDKEngineCallback? callback) => PostForResult(callback, "openHeartBeat");

    [Obsolete("接口已废弃，研发无需调用")]
    public static void closeHeartBeat() => Post("closeHeartBeat");

    /// <summary>
    /// Java's method is requireChannelId and the answer comes under REQ_CID. Calling query with
    /// "channelId" gives the name directly.
    /// </summary>
    [Obsolete("接口已废弃,请使用query接口查询")]
    public static void getChannelId(IQXSDKEngineCallback? callback) => PostForResult(callback, "requireChannelId");

    public static void checkRealName(IQXSDKEngineCallback? callback) => PostForResult(callback, "checkRealName");

    public static void realNameAuth(IQXSDKEngineCallback? callback) => PostForResult(callback, "realNameAuth");

    /// <summary>Never answers.</summary>
    public static void showFloat(IQXSDKEngineCallback? callback) => Post("showFloat");

    /// <summary>
    /// On a desktop the entry "event_type" decides the answer: createAd and couldPlayAd lead to
    /// REQ_AD_READY, anything else to a dialog and REQ_AD. A null dictionary is passed on as a null
    /// map.
    /// </summary>
    public static void playAd(Dictionary<string, string>? adInfo, IQXSDKEngineCallback? callback) =>
        PostForResult(callback, "playAd", dicToMap(adInfo));

    /// <summary>
    /// On a desktop the answer carries the name setGameUserInfo instead of a number, so it arrives
    /// at the overload of onQXSDKResult that takes a string request code.
    /// </summary>
    public static void setGameUserInfo(string? type, string? gameUserInfo) => Post("setGameUserInfo", type, gameUserInfo);

    public static void track(string? eventName, Dictionary<string, string>? eventParams) => Post("track", eventName, dicToMap(eventParams));

    public static void log(string? eventId, Dictionary<string, string>? logParams) => Post("log", eventId, dicToMap(logParams));
}
