namespace Engine;

/// <summary>Asynchronous work on the loop that can be stopped. A fault that ends it is logged.</summary>
public sealed class Routine
{
    private readonly CancellationTokenSource m_Stop = new();

    internal Routine()
    {
    }

    public bool IsDone { get; private set; }

    /// <summary>Cancels what the routine is awaiting; its own clean-up code releases what it holds.</summary>
    public void Stop() => m_Stop.Cancel();

    internal void Start(Func<CancellationToken, Task> body) => Run(body).Forget();

    private async Task Run(Func<CancellationToken, Task> body)
    {
        try
        {
            await body(m_Stop.Token);
        }
        catch (OperationCanceledException) when (m_Stop.IsCancellationRequested)
        {
        }
        finally
        {
            IsDone = true;
        }
    }
}

public static class TaskExtensions
{
    /// <summary>For work that nobody awaits: a fault that ends it is logged.</summary>
    public static async void Forget(this Task task)
    {
        try
        {
            await task;
        }
        catch (Exception e)
        {
            EngineConsole.Exception(e);
        }
    }
}
