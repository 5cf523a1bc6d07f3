namespace Engine;

/// <summary>Runs one step of an object of the game: its fault is logged and stops neither the frame nor the others.</summary>
internal static class LifeCycle
{
    public static void Guard<T>(T target, Action<T> step)
    {
        try
        {
            step(target);
        }
        catch (Exception e)
        {
            EngineConsole.Exception(e);
        }
    }
}
