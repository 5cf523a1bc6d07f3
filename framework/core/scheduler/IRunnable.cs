/*
 * The object form of a synchronous command, finished when Run returns.
 */
namespace zorv.scheduler;

public interface IRunnable
{
    void Run();
}
