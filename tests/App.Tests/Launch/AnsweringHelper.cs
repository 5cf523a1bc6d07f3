using Engine.Java;

namespace App.Tests.Launch;

/// <summary>Plays an SDK that answers its initialisation from another thread, or never.</summary>
public static class AnsweringHelper
{
    private static readonly JavaThread s_Thread = new("SDK");

    public static int? InitResult { get; set; }

    public static void init(JavaProxy callback) => s_Thread.Post(() =>
    {
        if (InitResult is { } result)
        {
            callback.Invoke("onQXSDKResult", QXSDKHelper.QXSDKConst.REQ_INIT, result, "");
        }
    });
}
