namespace Engine.Ui;

/// <summary>What a pointer is over: the components of the topmost object, and of all that it belongs to.</summary>
internal sealed class Hover
{
    private List<Visit> m_Over = [];
    private List<Visit> m_Before = [];

    public void MoveTo(PointerEvent pointer)
    {
        (m_Over, m_Before) = (m_Before, m_Over);
        m_Over.Clear();
        for (Transform? place = pointer.Hit?.Transform; place != null; place = place.Parent)
        {
            IReadOnlyList<Component> components = place.Owner.Components;
            for (int i = 0; i < components.Count; i++)
            {
                if (components[i] is IHoverTarget && components[i].IsRunning)
                {
                    m_Over.Add(new Visit(components[i], components[i].RunCount));
                }
            }
        }

        Tell(m_Before, except: m_Over, pointer, static call => call.Target.OnPointerExit(call.Pointer));
        Tell(m_Over, except: m_Before, pointer, static call => call.Target.OnPointerEnter(call.Pointer));
    }

    private static void Tell(
        List<Visit> visits, List<Visit> except, PointerEvent pointer, Action<(IHoverTarget Target, PointerEvent Pointer)> tell)
    {
        foreach (Visit visit in visits)
        {
            if (visit.Target.IsRunning && visit.Target.RunCount == visit.Run && !except.Contains(visit))
            {
                LifeCycle.Guard(((IHoverTarget)visit.Target, pointer), tell);
            }
        }
    }

    /// <summary>The run count makes a component that was hidden and shown again get a new enter event.</summary>
    private readonly record struct Visit(Component Target, int Run);
}
