/*
 * Takes the place of the SDK's Java class, whose static methods the bridge calls by name. Each
 * method hands its arguments to Record, which adds a line such as "tool(t, proxy)" to Calls and
 * remembers the proxy for the tests to invoke. OnUiThread posts to the activity's UI thread, where
 * the bridge's posted calls run too, and TakeCalls uses that to wait for them. All state is static
 * and outlives a test, so a test must empty it before it relies on it.
 */
using System.Runtime.CompilerServices;
using Engine.Java;

namespace App.Tests.PublisherSdk;

/// <summary>Plays the SDK's Java class and writes down each call with its arguments.</summary>
public static class RecordingHelper
{
    private static readonly JavaObject s_Activity = new JavaClass("engine.player.JavaPlayer").GetStatic<JavaObject>("currentActivity");

    public static List<string> Calls { get; } = [];

    /// <summary>
    /// The proxy of the latest call that passed one; calls without a proxy leave it alone.
    /// </summary>
    public static JavaProxy? Proxy { get; private set; }

    /// <summary>
    /// What query returns from now on; it stays until a test sets it again.
    /// </summary>
    public static string? QueryAnswer { get; set; }

    /// <summary>Has the posted calls so far run, and returns what was called since the last time.</summary>
    public static string[] TakeCalls()
    {
        using var done = new ManualResetEventSlim();
        // Posted actions run in order, so once this one has run, all those posted before it have
        // too. While a test blocks the UI thread, the wait below lasts until it lets go.
        OnUiThread(done.Set);
        done.Wait();
        // The list is copied before it is cleared, since Calls is the same list throughout.
        string[] calls = [.. Calls];
        Calls.Clear();
        return calls;
    }

    public static void OnUiThread(Action action) => s_Activity.Call("runOnUiThread", new JavaRunnable(action));

    /// <summary>
    /// The bridge finds these methods by name and arguments, and the name is also what gets
    /// recorded, so renaming one breaks both the call and the expected text.
    /// </summary>
    public static void init(JavaProxy callback) => Record(callback);
    public static void login(JavaProxy callback) => Record(callback);
    public static void logout(JavaProxy callback) => Record(callback);
    public static void link(JavaProxy callback) => Record(callback);
    /// <summary>
    /// The overloads are told apart in the record by their arguments: "link(proxy)" against
    /// "link(p, proxy)".
    /// </summary>
    public static void link(string param, JavaProxy callback) => Record(callback, param);
    public static void share(string content, JavaProxy callback) => Record(callback, content);
    public static void exit(JavaProxy callback) => Record(callback);
    public static void showFaqs(HashMap map) => Record(null, map);
    public static void setAlias(string id) => Record(null, id);
    public static void delAlias(string id) => Record(null, id);
    public static void openUserCenter(string param) => Record(null, param);
    public static string? query(string key)
    {
        // The question is recorded before the answer goes back, and a null answer is passed on as
        // null.
        Record(null, key);
        return QueryAnswer;
    }

    public static void exec(string param, JavaProxy callback) => Record(callback, param);
    public static void queryBindPhone(string param, JavaProxy callback) => Record(callback, param);
    public static void querySecurityBindPhone(string param, JavaProxy callback) => Record(callback, param);
    public static void sendSMS(string param, JavaProxy callback) => Record(callback, param);
    public static void bindPhone(string param, JavaProxy callback) => Record(callback, param);
    public static void bindSecurityPhone(string param, JavaProxy callback) => Record(callback, param);
    public static void delegateBindPhone(string param, JavaProxy callback) => Record(callback, param);
    public static void facebookFriends(string param, JavaProxy callback) => Record(callback, param);
    public static void gameInviteBestowal(HashMap map, JavaProxy callback) => Record(callback, map);
    public static void setUid(string id) => Record(null, id);
    public static void tool(string type, JavaProxy callback) => Record(callback, type);
    public static string toolExtend(string type, HashMap map, JavaProxy callback)
    {
        Record(callback, type, map);
        return "extended";
    }

    public static void hideFloat() => Record(null);
    public static void openHeartBeat(JavaProxy callback) => Record(callback);
    public static void closeHeartBeat() => Record(null);
    public static void requireChannelId(JavaProxy callback) => Record(callback);
    public static void checkRealName(JavaProxy callback) => Record(callback);
    public static void realNameAuth(JavaProxy callback) => Record(callback);
    public static void showFloat() => Record(null);
    public static void playAd(HashMap map, JavaProxy callback) => Record(callback, map);
    public static void setGameUserInfo(string type, string info) => Record(null, type, info);
    /// <summary>
    /// The map may be null, and the record then reads "track(e)".
    /// </summary>
    public static void track(string name, HashMap map) => Record(null, name, map);
    public static void log(string id, HashMap map) => Record(null, id, map);

    /// <summary>
    /// The compiler fills in method with the caller's name, so callers must not pass it themselves.
    /// Only two arguments besides the proxy fit.
    /// </summary>
    private static void Record(JavaProxy? proxy, object? first = null, object? second = null, [CallerMemberName] string method = "")
    {
        // Keeping the former proxy lets a test send results even after a call that passed none.
        Proxy = proxy ?? Proxy;
        // Null arguments vanish from the line, and the proxy is written as a word at the end. Thus
        // toolExtend with "t", a map of a=1 and a proxy gives "toolExtend(t, {a=1}, proxy)".
        Calls.Add($"{method}({string.Join(", ", new[] { first, second, proxy == null ? null : "proxy" }.Where(a => a != null))})");
    }
}
