/*
 * Runs the start, frame and late-frame steps of components, leaving out those that no longer run.
 * Add finds out by type which steps a component overrides, and puts an entry into the start queue
 * and each matching OrderedSteps. RunStarts empties the queue; RunFrame and RunLateFrame first
 * take in newcomers, then step the groups by ascending order. A component stays a newcomer until
 * its IsStarted is true, so starts have to run before the frame in which it should first step.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Which components take part in a frame, in the order of their steps.</summary>
internal sealed class StepLists
{
    private static readonly ConcurrentDictionary<Type, StepKinds> s_Kinds = new();

    private readonly Queue<Entry> m_Starts = new();
    private readonly OrderedSteps m_Frame = new();
    private readonly OrderedSteps m_LateFrame = new();

    private readonly record struct StepKinds(bool Start, bool Frame, bool LateFrame, int Order);

    /// <summary>
    /// The entry notes the component's RunCount, so the component must already be in its new run,
    /// or the entry is stale from the beginning.
    /// </summary>
    public void Add(Component component)
    {
        StepKinds kinds = s_Kinds.GetOrAdd(component.GetType(), FindKinds);
        var entry = new Entry(component);
        if (!component.IsStarted)
        {
            if (kinds.Start)
            {
                m_Starts.Enqueue(entry);
            }
            else
            {
                // With no start step to wait for, it counts as started now; otherwise
                // TakeNewcomers would keep holding it back.
                component.IsStarted = true;
            }
        }

        if (kinds.Frame)
        {
            m_Frame.Add(entry, kinds.Order);
        }

        if (kinds.LateFrame)
        {
            m_LateFrame.Add(entry, kinds.Order);
        }
    }

    /// <summary>Includes those that a start step enables.</summary>
    public void RunStarts()
    {
        while (m_Starts.TryDequeue(out Entry next))
        {
            if (next.IsCurrent)
            {
                next.Component.RunStart();
            }
        }
    }

    public void RunFrame() => m_Frame.Run(static c => c.RunFrame());

    public void RunLateFrame() => m_LateFrame.Run(static c => c.RunLateFrame());

    // Most components have no frame step; those cost nothing a frame.
    private static StepKinds FindKinds(Type type) => new(
        IsOverridden(type, "OnStart"), IsOverridden(type, "OnFrame"), IsOverridden(type, "OnLateFrame"),
        type.GetCustomAttribute<ExecutionOrderAttribute>(inherit: true)?.Order ?? 0);

    /// <summary>
    /// GetMethod gives the most derived version, whose declaring type is Component only if nothing
    /// overrides it.
    /// </summary>
    private static bool IsOverridden(Type type, string step) =>
        type.GetMethod(step, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component);

    /// <summary>Disabling a component only makes its entry stale, and the next run drops it, so that hiding thousands is cheap.</summary>
    private readonly record struct Entry(Component Component)
    {
        private readonly int m_Run = Component.RunCount;

        /// <summary>
        /// An entry made at count 3 stays stale when the component runs again at count 4, so the
        /// old and the new entry don't both step it.
        /// </summary>
        public bool IsCurrent => Component.IsRunning && Component.RunCount == m_Run;
    }

    /// <summary>Added components get their first step in the next run, and not before their start step.</summary>
    private sealed class OrderedSteps
    {
        private readonly SortedList<int, List<Entry>> m_ByOrder = [];
        private readonly List<(Entry Entry, int Order)> m_Newcomers = [];

        public void Add(Entry entry, int order) => m_Newcomers.Add((entry, order));

        public void Run(Action<Component> step)
        {
            // Groups and their lists grow only here: a step that adds components touches
            // m_Newcomers alone and can't disturb the loops below.
            TakeNewcomers();
            for (int group = 0; group < m_ByOrder.Count; group++)
            {
                List<Entry> entries = m_ByOrder.Values[group];
                int kept = 0;
                for (int i = 0; i < entries.Count; i++)
                {
                    Entry entry = entries[i];
                    if (entry.IsCurrent)
                    {
                        // Packs live entries to the front in their order: of A, stale B and C, C
                        // moves to index 1 and the last place is cut off. As kept never exceeds i,
                        // no unread entry is overwritten.
                        entries[kept++] = entry;
                        LifeCycle.Guard(entry.Component, step);
                    }
                }

                entries.RemoveRange(kept, entries.Count - kept);
            }
        }

        private void TakeNewcomers()
        {
            int waiting = 0;
            for (int i = 0; i < m_Newcomers.Count; i++)
            {
                (Entry entry, int order) = m_Newcomers[i];
                if (!entry.IsCurrent)
                {
                    continue;
                }

                if (!entry.Component.IsStarted)
                {
                    // Kept at the front for the next run; those taken in or stale are cut off
                    // below.
                    m_Newcomers[waiting++] = m_Newcomers[i];
                    continue;
                }

                if (!m_ByOrder.TryGetValue(order, out List<Entry>? entries))
                {
                    m_ByOrder.Add(order, entries = []);
                }

                entries.Add(entry);
            }

            m_Newcomers.RemoveRange(waiting, m_Newcomers.Count - waiting);
        }
    }
}
