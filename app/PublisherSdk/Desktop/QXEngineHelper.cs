/*
 * Carries out on a desktop the calls that QXSDKHelper makes on the Java class by name, so the
 * public methods match those names and argument orders. A call either gets its result at once,
 * asks the player through a dialog on the main loop, is refused, or is only noted in the console.
 * Results go through Deliver, which posts them to s_Thread, while window and clipboard work is
 * posted to GameLoop.Main. Init comes first, since it stores the listener that showFaqs and
 * setGameUserInfo answer to.
 */
using System.Globalization;
using System.Text.Json;
using Engine;
using Engine.Assets;
using Engine.Input;
using Engine.Java;
using static QXSDKHelper;

namespace PublisherSdk.Desktop;

/// <summary>
/// Plays the publisher's SDK where there is no Android: it has an account of its own, asks the player in the window, and
/// refuses what needs a phone. Results come on the SDK's own thread.
/// </summary>
public static class QXEngineHelper
{
    /// <summary>
    /// The one channel name, given out both by query for "channelId" and by requireChannelId, so
    /// the two agree.
    /// </summary>
    private const string Channel = "desktop";

    /// <summary>
    /// Deliver posts every callback here, so a listener runs neither on the caller's thread nor on
    /// the main loop and must move to the main loop itself before it touches the world.
    /// </summary>
    private static readonly JavaThread s_Thread = new("Publisher SDK");

    /// <summary>Gets the answers to calls that bring no callback.</summary>
    private static JavaProxy? s_Listener;

    /// <summary>
    /// A second call replaces the listener. Before the first one s_Listener is null and Deliver
    /// drops what is meant for it.
    /// </summary>
    public static void init(JavaProxy callback)
    {
        s_Listener = callback;
        Answer(callback, QXSDKConst.REQ_INIT);
    }

    public static void login(JavaProxy callback)
    {
        // The account number comes from the device id alone, so the same device gets the same
        // account at each login. The id must start with twelve hexadecimal digits without dashes,
        // or the slice or the parse throws and no answer is sent.
        string id = AppFacts.DeviceId;
        // Twelve hexadecimal digits are 48 bits, which fit a long without turning negative, so the
        // remainder below can't be negative either.
        long number = long.Parse(id[..12], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
        // The remainder is 0 to 899,999,999, so the sum is 100,000,000 to 999,999,999 and has nine
        // digits for any device. An id that starts with 00000000000a gives 10, the account
        // 100000010 and a name that ends in 0010.
        string accountId = ((number % 900_000_000) + 100_000_000).ToString(CultureInfo.InvariantCulture);
        // Only the token differs from login to login; the other values stay the same for a device.
        Answer(callback, QXSDKConst.REQ_LOGIN, QXSDKConst.RET_OK, ("loginType", "guest"), ("token", Guid.NewGuid().ToString("N")),
            ("accountId", accountId), ("account", $"游客{accountId[^4..]}"), ("openId", id));
    }

    public static void logout(JavaProxy callback) => Answer(callback, QXSDKConst.REQ_LOGOUT);

    /// <summary>
    /// Nothing quits here: the listener gets RET_OK if the player confirms and RET_FAIL if not, and
    /// has to act on it.
    /// </summary>
    public static void exit(JavaProxy callback) => AskThenAnswer(callback, QXSDKConst.REQ_EXIT, "退出游戏", "确定要离开吗?", "退出", "再玩一会儿");

    /// <summary>A desktop shares through the clipboard.</summary>
    public static void share(string content, JavaProxy callback)
    {
        // Parsing happens on the caller's thread, so malformed JSON throws to the caller instead
        // of being answered with RET_FAIL.
        using var shared = JsonDocument.Parse(content);
        string[] names = ["title", "desc", "linkUrl"];
        // Empty or missing parts are dropped so that they leave no blank lines: a title A and a
        // link B without a description give two lines. The text is finished before the post
        // because the document is disposed when the method returns.
        string text = string.Join('\n', names.Select(name => Text(shared.RootElement, name)).Where(part => part.Length > 0));
        GameLoop.Main.Post(() =>
        {
            Clipboard.Text = text;
            Answer(callback, QXSDKConst.REQ_SHARE, QXSDKConst.RET_OK, ("platform", "clipboard"));
        });
    }

    public static void playAd(HashMap? info, JavaProxy callback)
    {
        // A missing map, a missing entry or one that isn't a string all give an empty id, which is
        // still sent back with the answer.
        string adUnitId = info?.get("adUnitId") as string ?? "";
        // These two events only ask whether an ad is ready and are told yes without a dialog,
        // under a request code of their own. Any other event, and a null map too, counts as
        // showing the ad.
        if (info?.get("event_type") is "createAd" or "couldPlayAd")
        {
            Answer(callback, QXSDKConst.REQ_AD_READY, QXSDKConst.RET_OK, ("adUnitId", adUnitId));
        }
        else
        {
            // Skipping gives RET_FAIL, so a reward that depends on RET_OK is only due when the
            // player confirms.
            AskThenAnswer(callback, QXSDKConst.REQ_AD, "广告时间", "这里会播放一段广告。", "看完了", "跳过", ("adUnitId", adUnitId));
        }
    }

    public static string query(string key) => key switch
    {
        "android_id" => AppFacts.DeviceId,
        "channelId" => Channel,
        _ => "",
    };

    /// <summary>
    /// The data is the bare channel name and not a JSON object, which is why this goes past Answer
    /// straight to Deliver.
    /// </summary>
    public static void requireChannelId(JavaProxy callback) => Deliver(callback, QXSDKConst.REQ_CID, QXSDKConst.RET_OK, Channel);

    public static void tool(string type, JavaProxy callback)
    {
        if (type == "country")
        {
            Deliver(callback, QXSDKConst.REQ_TOOL, QXSDKConst.RET_OK, RegionInfo.CurrentRegion.TwoLetterISORegionName);
        }
        else
        {
            Refuse(callback, QXSDKConst.REQ_TOOL);
        }
    }

    public static string toolExtend(string type, HashMap? param, JavaProxy callback)
    {
        // The refusal reaches the callback, while the caller gets an empty text as the direct
        // result.
        Refuse(callback, QXSDKConst.REQ_TOOL);
        return "";
    }

    /// <summary>Knows one plug-in call: emptying the cache of downloaded content and starting anew, once the player agrees.</summary>
    public static void exec(string param, JavaProxy callback)
    {
        using var request = JsonDocument.Parse(param);
        if ((Text(request.RootElement, "pluginName"), Text(request.RootElement, "methodName")) != ("tools", "ClearAndRestart"))
        {
            Refuse(callback, QXSDKConst.REQ_EXEC);
            return;
        }

        // The inner parameters are JSON within a JSON string and need a second parse. The four
        // texts are copied out as strings, because both documents are disposed before the posted
        // dialog runs.
        using var texts = JsonDocument.Parse(Text(request.RootElement, "methodParam"));
        (string title, string content) = (Text(texts.RootElement, "title"), Text(texts.RootElement, "content"));
        (string confirm, string cancel) = (Text(texts.RootElement, "confirmText"), Text(texts.RootElement, "cancelText"));
        GameLoop.Main.Post(() => ClearAndRestart(title, content, confirm, cancel).Forget());
    }

    public static void link(JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_LINK);

    public static void link(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_LINK);

    public static void queryBindPhone(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_QUERY_BIND_PHONE);

    public static void querySecurityBindPhone(string param, JavaProxy callback) =>
        Refuse(callback, QXSDKConst.REQ_QUERY_BIND_SECURITY_PHONE);

    public static void sendSMS(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_SEND_SMS);

    public static void bindPhone(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_BIND_PHONE);

    public static void bindSecurityPhone(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_BIND_SECURITY_PHONE);

    /// <summary>
    /// Shares its request code with bindPhone, so a listener can't tell the two apart by the code.
    /// </summary>
    public static void delegateBindPhone(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_BIND_PHONE);

    public static void facebookFriends(string param, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_FACEBOOK_FRIENDS);

    public static void gameInviteBestowal(HashMap? data, JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_INVITE);

    public static void checkRealName(JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_CHEKREAL);

    public static void realNameAuth(JavaProxy callback) => Refuse(callback, QXSDKConst.REQ_REALNAMEAUTH);

    public static void showFaqs(HashMap? map)
    {
        Note($"showFaqs {map}");
        // This call brings no callback, so the refusal goes to the listener from init.
        Refuse(s_Listener, QXSDKConst.REQ_SERVICE);
    }

    public static void setAlias(string id) => Note($"setAlias {id}");

    public static void delAlias(string id) => Note($"delAlias {id}");

    public static void openUserCenter(string param) => Note("openUserCenter");

    public static void setUid(string id) => Note($"setUid {id}");

    public static void setGameUserInfo(string type, string info)
    {
        // Only the type is logged; the player's info stays out of the console.
        Note($"setGameUserInfo {type}");

        // It has no request code, so the answer goes by its name.
        Deliver(s_Listener, nameof(setGameUserInfo), QXSDKConst.RET_OK, type);
    }

    public static void track(string name, HashMap? map) => Note($"track {name} {map}");

    public static void log(string id, HashMap? map) => Note($"log {id} {map}");

    public static void openHeartBeat(JavaProxy callback) => Note("openHeartBeat");

    public static void closeHeartBeat() => Note("closeHeartBeat");

    public static void showFloat() => Note("showFloat");

    public static void hideFloat() => Note("hideFloat");

    private static async Task ClearAndRestart(string title, string content, string confirmText, string cancelText)
    {
        if (await ConfirmDialog.Ask(GameLoop.Main.World, title, content, confirmText, cancelText))
        {
            AssetOperation<bool> clean = AssetCatalogs.CleanBundleCache();
            await clean;
            // A failed cleaning is only a warning: the restart that the player agreed to follows
            // either way.
            if (clean.Fault != null)
            {
                EngineConsole.Warning($"The cache couldn't be emptied: {clean.Fault.Message}");
            }

            AppExit.Request(restart: true);
        }
    }

    /// <summary>
    /// Puts a yes-or-no question to the player and sends the choice as RET_OK or RET_FAIL. The data
    /// goes back unchanged in both cases. The method returns at once; the answer follows when the
    /// dialog ends.
    /// </summary>
    private static void AskThenAnswer(
        JavaProxy callback, int request, string title, string content, string confirmText, string cancelText,
        params (string, string)[] data)
    {
        GameLoop.Main.Post(() => Ask().Forget());

        async Task Ask()
        {
            bool isConfirmed = await ConfirmDialog.Ask(GameLoop.Main.World, title, content, confirmText, cancelText);
            Answer(callback, request, isConfirmed ? QXSDKConst.RET_OK : QXSDKConst.RET_FAIL, data);
        }
    }

    private static void Refuse(JavaProxy? callback, int request) =>
        Answer(callback, request, QXSDKConst.RET_FAIL, ("message", "Not available on a desktop"));

    /// <summary>
    /// Turns the pairs into a JSON object of texts: a message x becomes {"message":"x"}, and no
    /// pairs give {}.
    /// </summary>
    private static void Answer(
        JavaProxy? callback, int request, int result = QXSDKConst.RET_OK, params (string Name, string Value)[] data) =>
        Deliver(callback, request, result, JsonText.Object(data.Select(d => KeyValuePair.Create(d.Name, (string?)d.Value))));

    /// <summary>
    /// The request is an object because it is a number for most calls but a name for
    /// setGameUserInfo, in line with the two overloads of onQXSDKResult. A null callback drops the
    /// result.
    /// </summary>
    private static void Deliver(JavaProxy? callback, object request, int result, string data) =>
        s_Thread.Post(() => callback?.Invoke("onQXSDKResult", request, result, data));

    private static void Note(string call) => EngineConsole.Info($"[QXSDK] {call}");

    /// <summary>
    /// A missing member gives an empty text instead of an exception, a number its digits, and a
    /// nested object its raw JSON. The element itself must be an object, or TryGetProperty throws.
    /// </summary>
    private static string Text(JsonElement json, string name) => json.TryGetProperty(name, out JsonElement value) ? value.ToString() : "";
}
