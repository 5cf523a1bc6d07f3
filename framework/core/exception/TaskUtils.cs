namespace zorv.utils;

public static class TaskUtils
{
    /// <summary>Lets a task run on its own; a failure is written to standard error.</summary>
    public static void FinishTask(Task task) => _ = Observe(task);

    private static async Task Observe(Task task)
    {
        try
        {
            await task;
        }
        catch (Exception e)
        {
            Console.Error.WriteLine(e.ToString());
        }
    }
}
