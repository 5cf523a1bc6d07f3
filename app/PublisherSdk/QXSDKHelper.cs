using Engine.Java;

/// <summary>
/// The way to the publisher's SDK, which lives on Java's side. One result slot serves every operation: whoever set it
/// last gets all results, on the SDK's own thread.
/// </summary>
public partial class QXSDKHelper
{
    public static readonly float VERSION = 1.31f;

    private static readonly JavaClass QXEngineHelperProxy = new("com.qxplugin.engine.QXEngineHelper");
    private static readonly JavaObject ActivityProxy = new JavaClass("engine.player.JavaPlayer").GetStatic<JavaObject>("currentActivity");
    private static volatile IQXSDKEngineCallback? mEngineCallback;
    private static readonly IQXEngineCallbackProxy mCallbackProxy = new();

    public interface IQXSDKEngineCallback
    {
        void onQXSDKResult(int requestCode, int resultCode, string? resultData);

        void onQXSDKResult(string requestCode, int resultCode, string? resultData);
    }

    /// <summary>A new Java map with the dictionary's entries; none for none.</summary>
    public static JavaObject? dicToMap(Dictionary<string, string>? dictionary)
    {
        if (dictionary == null)
        {
            return null;
        }

        var map = new JavaObject("java.util.HashMap");
        foreach ((string key, string value) in dictionary)
        {
            map.Call("put", key, value);
        }

        return map;
    }

    private static void Run(Action action) => ActivityProxy.Call("runOnUiThread", new JavaRunnable(action));

    private static void Post(string method, params object?[] arguments) => Run(() => QXEngineHelperProxy.CallStatic(method, arguments));

    // The slot changes when the posted call runs, so it follows the calls' own order.
    private static void PostForResult(IQXSDKEngineCallback? callback, string method, params object?[] arguments) => Run(() =>
    {
        mEngineCallback = callback;
        QXEngineHelperProxy.CallStatic(method, [.. arguments, mCallbackProxy]);
    });

    private sealed class IQXEngineCallbackProxy() : JavaProxy("com.qxplugin.engine.QXEngineHelper$IQXEngineCallback")
    {
        public void onQXSDKResult(int requestCode, int resultCode, string? resultData) =>
            mEngineCallback?.onQXSDKResult(requestCode, resultCode, resultData);

        public void onQXSDKResult(string requestCode, int resultCode, string? resultData) =>
            mEngineCallback?.onQXSDKResult(requestCode, resultCode, resultData);
    }
}
