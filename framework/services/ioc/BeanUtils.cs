using System.Reflection;
using System.Runtime.CompilerServices;
using zorv.utils;

namespace zorv.ioc;

/// <summary>Finds the methods of beans that their callers drive by marks.</summary>
public static class BeanUtils
{
    public static List<MethodCaller> CollectMethods(object[] ins, Func<MethodInfo, bool> check) =>
        [.. ins.SelectMany(bean => FindMethods(bean.GetType(), check), (bean, method) => new MethodCaller(bean, method))];

    public static List<MethodCaller> CollectMethodsWithAttribute<T>(object[] ins)
        where T : Attribute =>
        [.. ins.SelectMany(bean => FindMethods<T>(bean.GetType()), (bean, method) => new MethodCaller(bean, method))];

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
        return [.. Scanner.GetAllMethods(tp).Where(method => check(method) && taken.Add(method.GetBaseDefinition()))];
    }

    // Kept, because a game builds a container for each battle.
    private static class MarkedMethods<T>
    {
        public static readonly ConditionalWeakTable<Type, List<MethodInfo>> ByType = [];
    }
}
