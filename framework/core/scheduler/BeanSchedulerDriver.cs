using System.Reflection;
using System.Runtime.CompilerServices;
using nerithbase.zorv.scheduler;
using zorv.ioc;
using zorv.log;
using zorv.utils;

namespace zorv.scheduler;

/// <summary>A bean that registers the <see cref="BeanSchedulerAttribute"/> methods of all beans as jobs.</summary>
public class BeanSchedulerDriver
{
    /// <summary>Kept for callers; the jobs registered here are not measured by it.</summary>
    public int AsyncTaskWarnTimeMs = 200;

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(BeanSchedulerDriver));

    [Autowired]
    private readonly TaskSchedulerManager schedulerMgr = null!;

    public void Uninit()
    {
    }

    [BeanPostProcess]
    public void SchedulerProcess(object[] inses)
    {
        foreach (object ins in inses)
        {
            Type type = BeanUtils.ClassOf(ins);
            foreach (MethodInfo method in BeanUtils.FindMethods<BeanSchedulerAttribute>(type))
            {
                string info = $"{type.FullName}.{method.Name}";
                int periodSec = method.GetCustomAttribute<BeanSchedulerAttribute>()!.PeriodSec;
                schedulerMgr.Register(MakeJob(ins, method, info), info, periodSec);
            }
        }
    }

    private static Func<Task> MakeJob(object ins, MethodInfo method, string info)
    {
        if (method.GetParameters().Length > 0)
        {
            throw new Exception("schedule method sign error, expect : void() or Task()");
        }

        bool returnsTask = typeof(Task).IsAssignableFrom(method.ReturnType);
        if (returnsTask != IsAsync(method))
        {
            throw new Exception($"async method sign error {info}");
        }

        var caller = new MethodCaller(ins, method);
        return returnsTask
            ? () => (Task)caller.Call()!
            : () =>
            {
                caller.Call();
                return Task.CompletedTask;
            };
    }

    // Compilers mark what is written as async by an attribute, or, since the runtime can suspend methods itself, by a
    // flag.
    private static bool IsAsync(MethodInfo method) =>
        method.IsDefined(typeof(AsyncStateMachineAttribute), inherit: false)
        || method.MethodImplementationFlags.HasFlag(MethodImplAttributes.Async);
}
