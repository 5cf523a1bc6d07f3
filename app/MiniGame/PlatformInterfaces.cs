namespace MinigameApiAdapter;

/// <summary>The platform that the game runs on; another host puts its own in place.</summary>
public static class PlatformInterfaces
{
    public static IPlatformInterfaces Current = new EnginePlatform();
}
