using zorv.scheduler;

namespace zorv.framework;

/// <summary>One step of starting up or shutting down.</summary>
internal sealed class BeanInitCaller(int priority, Runnable call)
{
    public int Priority { get; set; } = priority;

    public Runnable Call { get; set; } = call;
}
