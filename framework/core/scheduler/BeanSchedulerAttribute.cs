namespace zorv.scheduler;

/// <summary>Makes a bean's method a periodic job. It takes no parameters and returns nothing, or a task if async.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class BeanSchedulerAttribute : Attribute
{
    public int PeriodSec { get; set; } = 1;
}
