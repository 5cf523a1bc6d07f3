using System.Runtime.CompilerServices;

namespace Engine.Assets;

public enum AssetStatus
{
    Running,
    Succeeded,
    Failed,
}

/// <summary>An asynchronous load. Awaiting it never throws: read <see cref="Result"/> and <see cref="Fault"/> afterwards.</summary>
public sealed class AssetOperation<T>
{
    private readonly Task m_Task;
    private readonly AssetHolder? m_Holder;

    internal AssetOperation(Func<Task<T>> work, AssetHolder? holder = null)
    {
        m_Holder = holder;
        m_Task = Run(work);
    }

    public AssetStatus Status { get; private set; }

    public T? Result { get; private set; }

    /// <summary>Why it failed.</summary>
    public Exception? Fault { get; private set; }

    public TaskAwaiter GetAwaiter() => m_Task.GetAwaiter();

    /// <summary>Gives up the result, also one that is still to come. An asset that nobody else holds is destroyed.</summary>
    public void Release()
    {
        m_Holder?.Release();
        Result = default;
    }

    private async Task Run(Func<Task<T>> work)
    {
        try
        {
            Result = await work();
            Status = AssetStatus.Succeeded;
        }
        catch (Exception e)
        {
            Fault = e;
            Status = AssetStatus.Failed;
        }
    }
}
