namespace Engine;

public static class Messages
{
    /// <summary>Calls the public method of that name on every component of the object that has one, shown or not.</summary>
    public static void SendMessage(this SceneObject target, string method, string? text)
    {
        bool isReceived = false;
        foreach (Component component in target.GetComponents<Component>())
        {
            // An earlier receiver may have destroyed it.
            if (component.IsAlive() && NamedMethod.Find(component, method, typeof(string)) is { } found)
            {
                isReceived = true;
                LifeCycle.Guard((found, component, text), static call => NamedMethod.Call(call.found, call.component, call.text));
            }
        }

        if (!isReceived)
        {
            EngineConsole.Warning($"Nothing on \"{target.Name}\" receives the message \"{method}\".");
        }
    }
}
