using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Which components take part in a frame, in the order of their steps.</summary>
internal sealed class StepLists
{
    private static readonly ConcurrentDictionary<Type, StepKinds> s_Kinds = new();

    private readonly List<Component> m_Starts = [];
    private readonly OrderedSteps m_Frame = new();
    private readonly OrderedSteps m_LateFrame = new();

    private readonly record struct StepKinds(bool Start, bool Frame, bool LateFrame, int Order);

    public void Add(Component component)
    {
        StepKinds kinds = s_Kinds.GetOrAdd(component.GetType(), FindKinds);
        if (kinds.Start && !component.IsStarted)
        {
            m_Starts.Add(component);
        }

        if (kinds.Frame)
        {
            m_Frame.Add(component, kinds.Order);
        }

        if (kinds.LateFrame)
        {
            m_LateFrame.Add(component, kinds.Order);
        }
    }

    public void Remove(Component component)
    {
        StepKinds kinds = s_Kinds.GetOrAdd(component.GetType(), FindKinds);
        if (kinds.Start)
        {
            m_Starts.Remove(component);
        }

        if (kinds.Frame)
        {
            m_Frame.Remove(component);
        }

        if (kinds.LateFrame)
        {
            m_LateFrame.Remove(component);
        }
    }

    /// <summary>Includes those that a start step enables.</summary>
    public void RunStarts()
    {
        while (m_Starts.Count > 0)
        {
            Component component = m_Starts[0];
            m_Starts.RemoveAt(0);
            component.RunStart();
        }
    }

    public void RunFrame() => m_Frame.Run(static c => c.RunFrame());

    public void RunLateFrame() => m_LateFrame.Run(static c => c.RunLateFrame());

    // Most components have no frame step; those cost nothing a frame.
    private static StepKinds FindKinds(Type type) => new(
        IsOverridden(type, "OnStart"), IsOverridden(type, "OnFrame"), IsOverridden(type, "OnLateFrame"),
        type.GetCustomAttribute<ExecutionOrderAttribute>(inherit: true)?.Order ?? 0);

    private static bool IsOverridden(Type type, string step) =>
        type.GetMethod(step, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component);

    /// <summary>A list that may change while it runs: newcomers wait for the next frame.</summary>
    private sealed class OrderedSteps
    {
        private readonly List<(Component? Component, int Order)> m_Steps = [];
        private readonly List<(Component Component, int Order)> m_Newcomers = [];
        private bool m_HasGaps;

        public void Add(Component component, int order) => m_Newcomers.Add((component, order));

        public void Remove(Component component)
        {
            int newcomer = m_Newcomers.FindIndex(s => s.Component == component);
            if (newcomer >= 0)
            {
                m_Newcomers.RemoveAt(newcomer);
                return;
            }

            int index = m_Steps.FindIndex(s => s.Component == component);
            if (index >= 0)
            {
                m_Steps[index] = (null, m_Steps[index].Order);
                m_HasGaps = true;
            }
        }

        public void Run(Action<Component> step)
        {
            if (m_HasGaps)
            {
                m_Steps.RemoveAll(s => s.Component == null);
                m_HasGaps = false;
            }

            foreach ((Component component, int order) in m_Newcomers)
            {
                int index = m_Steps.Count;
                while (index > 0 && m_Steps[index - 1].Order > order)
                {
                    index--;
                }

                m_Steps.Insert(index, (component, order));
            }

            m_Newcomers.Clear();
            for (int i = 0; i < m_Steps.Count; i++)
            {
                if (m_Steps[i].Component is { } component)
                {
                    LifeCycle.Guard(component, step);
                }
            }
        }
    }
}
