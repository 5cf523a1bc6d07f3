namespace zorv.scheduler;

/// <summary>
/// Runs asynchronous work on a thread of its own and hands the outcome back to the thread that waits for it.
/// Work that is given as a function also starts on that thread.
/// </summary>
public interface ITaskScheduler
{
    Task Schedule(Task task);

    Task<T> Schedule<T>(Task<T> task);

    Task Schedule(Func<Task> funcTask);

    Task<T> Schedule<T>(Func<Task<T>> funcTask);
}
