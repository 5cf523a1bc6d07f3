using System.Collections.Concurrent;

namespace Sdk.Tests.Net;

/// <summary>A frame loop in small: what is posted runs when the test says so.</summary>
internal sealed class PumpedContext : SynchronizationContext
{
    private readonly BlockingCollection<(SendOrPostCallback Callback, object? State)> posted = [];
    private (SendOrPostCallback Callback, object? State)? next;

    public override void Post(SendOrPostCallback d, object? state) => posted.Add((d, state));

    public void WaitForWork() => next ??= posted.Take();

    public void Pump()
    {
        WaitForWork();
        (SendOrPostCallback callback, object? state) = next!.Value;
        next = null;
        callback(state);
    }
}
