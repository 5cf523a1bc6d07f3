namespace Engine.Java;

/// <summary>Plays the engine's own Java class, which knows the app's activity.</summary>
public static class JavaPlayer
{
    public static readonly Activity currentActivity = new();
}

/// <summary>Plays the app's activity and the Android UI thread with it.</summary>
public sealed class Activity
{
    private readonly JavaThread m_UiThread = new("Android UI");

    public void runOnUiThread(JavaProxy runnable) => m_UiThread.Post(() => runnable.Invoke("run"));
}
