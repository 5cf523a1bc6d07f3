using System.Reflection;
using System.Runtime.CompilerServices;
using zorv.utils;

namespace zorv.ioc;

/// <summary>Finds the methods of beans that their callers drive by marks.</summary>
public static class BeanUtils
{
    public static List<MethodCaller> CollectMethods(object[] ins, Func<MethodInfo, bool> check) =>
        [.. ins.SelectMany(bean => FindMethods(ClassOf(bean), check), (bean, method) => new MethodCaller(bean, method))];

    public static List<MethodCaller> CollectMethodsWithAttribute<T>(object[] ins)
        where T : Attribute =>
        [.. ins.SelectMany(bean => FindMethods<T>(ClassOf(bean)), (bean, method) => new MethodCaller(bean, method))];

    /// <summary>The class that the bean's author wrote, also where a proxy stands in for it.</summary>
    internal static Type ClassOf(object bean) => ConfigurationBeanProxy.IsProxy(bean) ? bean.GetType().BaseType! : bean.GetType();

    /// <summary>The same for a method and all its overrides.</summary>
    internal static MethodInfo FirstDeclaration(MethodInfo method)
    {
        // Reflection takes an override that narrows the return type for a new method.
        MethodInfo first = method.GetBaseDefinition();
        if (!first.IsDefined(typeof(PreserveBaseOverridesAttribute), inherit: false))
        {
            return first;
        }

        MethodInfo? overridden = Array.Find(
            Scanner.GetAllMethods(first.DeclaringType!.BaseType),
            other => other.IsVirtual && other.Name == first.Name && ParameterTypes(other).SequenceEqual(ParameterTypes(first)));
        return overridden is null ? first : FirstDeclaration(overridden);
    }

    /// <summary>The methods that carry a mark, or override one that does.</summary>
    internal static List<MethodInfo> FindMethods<T>(Type tp)
        where T : Attribute =>
        MarkedMethods<T>.ByType.GetValue(tp, key => FindMethods(key, method => method.IsDefined(typeof(T), inherit: true)));

    /// <summary>
    /// The methods of a type that pass the test. Of a method and its overrides only the most derived is taken:
    /// calling any of them runs that one.
    /// </summary>
    internal static List<MethodInfo> FindMethods(Type tp, Func<MethodInfo, bool> check)
    {
        var taken = new HashSet<MethodInfo>();
        return [.. Scanner.GetAllMethods(tp).Where(method => check(method) && taken.Add(FirstDeclaration(method)))];
    }

    private static IEnumerable<Type> ParameterTypes(MethodInfo method) =>
        method.GetParameters().Select(parameter => parameter.ParameterType);

    // Kept, because a game builds a container for each battle.
    private static class MarkedMethods<T>
    {
        public static readonly ConditionalWeakTable<Type, List<MethodInfo>> ByType = [];
    }
}
