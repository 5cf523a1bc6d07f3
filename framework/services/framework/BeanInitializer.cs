using System.Reflection;
using System.Runtime.ExceptionServices;
using zorv.exception;
using zorv.ioc;
using zorv.log;
using zorv.scheduler;
using zorv.utils;

namespace zorv.framework;

/// <summary>
/// Starts the beans of its container in ascending order of priority and shuts them down in descending order.
/// </summary>
public class BeanInitializer
{
    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(BeanInitializer));

    private List<BeanInitCaller>? inits;
    private List<BeanInitCaller>? uninit;

    /// <summary>Runs the start-up steps; the first that fails ends it.</summary>
    public void Init()
    {
        log.Info().Log("run init start");
        foreach (BeanInitCaller step in Collected(inits))
        {
            step.Call();
        }

        log.Info().Log("run init finish");
    }

    /// <summary>Runs all shut-down steps, whether they fail or not.</summary>
    public void Uninit()
    {
        log.Info().Log("run uninit start");
        foreach (BeanInitCaller step in Collected(uninit))
        {
            try
            {
                step.Call();
            }
            catch (Exception e)
            {
                log.Warn().With(e).Log("uninit exception");
            }
        }

        log.Info().Log("run uninit finish");
    }

    [BeanPostProcess]
    private void BeanProcess(object[] allbeans)
    {
        var starts = new List<BeanInitCaller>();
        var stops = new List<BeanInitCaller>();
        foreach (object bean in allbeans)
        {
            Type type = BeanUtils.ClassOf(bean);
            string clzName = type.FullName!;
            if (bean is IInitializer initializer)
            {
                starts.Add(StartStep(clzName, BeanInitAttribute.ORDER_INIT, "init", initializer.Init));
                stops.Add(StopStep(clzName, BeanUninitAttribute.ORDER_INIT, "uninit", initializer.Uninit));
            }

            if (bean is IStartable startable)
            {
                starts.Add(StartStep(clzName, BeanInitAttribute.ORDER_START, "start", startable.Start));
                stops.Add(StopStep(clzName, BeanUninitAttribute.ORDER_START, "stop", startable.Stop));
            }

            foreach (MethodInfo method in BeanUtils.FindMethods<BeanInitAttribute>(type))
            {
                Args.Verify(method.GetParameters().Length == 0, "bean init method cant has parameter");
                int priority = method.GetCustomAttribute<BeanInitAttribute>()!.Priority;
                starts.Add(StartStep(clzName, priority, "init", Caller(bean, method)));
            }

            foreach (MethodInfo method in BeanUtils.FindMethods<BeanUninitAttribute>(type))
            {
                Args.Verify(method.GetParameters().Length == 0, "bean uninit method cant has parameter");
                int priority = method.GetCustomAttribute<BeanUninitAttribute>()!.Priority;
                stops.Add(StopStep(clzName, priority, "uninit", Caller(bean, method)));
            }
        }

        inits = [.. starts.OrderBy(step => step.Priority)];
        uninit = [.. stops.OrderByDescending(step => step.Priority)];
    }

    private static List<BeanInitCaller> Collected(List<BeanInitCaller>? steps) =>
        steps ?? throw new NerithException("bean initializer is not in a built container");

    private static Runnable Caller(object bean, MethodInfo method)
    {
        var caller = new MethodCaller(bean, method);
        return () => caller.Call();
    }

    private static BeanInitCaller StartStep(string clzName, int priority, string verb, Runnable call) =>
        new(priority, () => RunLogged(clzName, priority, verb, call)?.Throw());

    // A failure is logged, and the other steps have their turn.
    private static BeanInitCaller StopStep(string clzName, int priority, string verb, Runnable call) =>
        new(priority, () => RunLogged(clzName, priority, verb, call));

    /// <returns>The step's failure.</returns>
    private static ExceptionDispatchInfo? RunLogged(string clzName, int priority, string verb, Runnable call)
    {
        log.Info().With("ins", clzName).With("order", priority).Log($"run {verb} begin");
        try
        {
            call();
        }
        catch (Exception e)
        {
            log.Error().With("ins", clzName).With(e).Log($"run {verb} failed");
            return ExceptionDispatchInfo.Capture(e);
        }

        log.Info().With("ins", clzName).With("order", priority).Log($"run {verb} end");
        return null;
    }
}
