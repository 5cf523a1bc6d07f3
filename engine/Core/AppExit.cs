namespace Engine;

/// <summary>How code of the game ends the app; the player closes the window and does the rest.</summary>
public static class AppExit
{
    private static volatile bool s_IsRequested;

    public static bool IsRequested => s_IsRequested;

    /// <summary>Whether the app is to start again once it has ended.</summary>
    public static bool Restarts { get; private set; }

    /// <summary>Any thread may ask.</summary>
    public static void Request(bool restart = false)
    {
        Restarts = restart;
        s_IsRequested = true;
    }
}
