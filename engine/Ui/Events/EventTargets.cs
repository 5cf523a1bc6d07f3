/*
 * Finds which object should get an event and delivers it there. Nearest climbs from the hit object
 * to the first one with an enabled component of the kind; Send then calls the enabled components
 * of that kind on that single object and does not climb further.
 */
namespace Engine.Ui;

internal static class EventTargets
{
    /// <summary>The object itself or the nearest above it with an enabled component of the kind.</summary>
    public static SceneObject? Nearest<T>(SceneObject? from) where T : class
    {
        for (Transform? t = from?.Transform; t != null; t = t.Parent)
        {
            if (Takes<T>(t.Owner))
            {
                return t.Owner;
            }
        }

        return null;
    }

    private static bool Takes<T>(SceneObject target) where T : class
    {
        IReadOnlyList<Component> components = target.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is T && components[i].IsActiveAndEnabled)
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// Delivers in the order of the components; a target that is no longer alive gets nothing.
    /// </summary>
    public static void Send<T, TArgument>(SceneObject? target, TArgument argument, Action<T, TArgument> send) where T : class
    {
        if (!target.IsAlive())
        {
            return;
        }

        // The takers are gathered before any is called, so a handler that adds or removes
        // components can't disturb the loop over them.
        List<T> takers = ListPool<T>.Take();
        IReadOnlyList<Component> components = target.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is T taker && components[i].IsActiveAndEnabled)
            {
                takers.Add(taker);
            }
        }

        foreach (T taker in takers)
        {
            // An earlier handler may have hidden the object.
            if (taker is Component { IsActiveAndEnabled: true })
            {
                // The call's data travels in a tuple, so the static lambda captures nothing and
                // needs no closure.
                LifeCycle.Guard((taker, argument, send), static call => call.send(call.taker, call.argument));
            }
        }

        ListPool<T>.Return(takers);
    }
}
