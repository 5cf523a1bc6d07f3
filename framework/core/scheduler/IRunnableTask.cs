/*
 * The object form of an asynchronous command, finished when its task completes.
 */
namespace zorv.scheduler;

public interface IRunnableTask
{
    Task Run();
}
