using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Runtime.Loader;
using Castle.DynamicProxy;

namespace zorv.ioc;

/// <summary>
/// Wraps configuration classes so that each <see cref="BeanAttribute"/> method yields one object, whoever calls it.
/// </summary>
public static class ConfigurationBeanProxy
{
    // One for each load context: a proxy finds the module of its class only from within the same one.
    private static readonly ConditionalWeakTable<AssemblyLoadContext, ProxyGenerator> generators = [];

    /// <summary>Makes configuration objects of a class.</summary>
    public static Func<object> MakeFactory(Type tp)
    {
        if (!tp.IsPublic)
        {
            throw new Exception($"configuration class [{tp.Name}] must be public class");
        }

        HashSet<MethodInfo> beanMethods = [.. BeanUtils.FindMethods<BeanAttribute>(tp).Select(BeanUtils.FirstDeclaration)];
        return () =>
        {
            try
            {
                ProxyGenerator generator = generators.GetOrCreateValue(AssemblyLoadContext.GetLoadContext(tp.Assembly)!);
                using (AssemblyLoadContext.EnterContextualReflection(tp.Assembly))
                {
                    return generator.CreateClassProxy(tp, new ConfigurationInterceptor(tp, beanMethods));
                }
            }
            catch (TargetInvocationException e) when (e.InnerException is not null)
            {
                // The class's own failure is of interest, not the way it was called.
                ExceptionDispatchInfo.Throw(e.InnerException);
                throw;
            }
        };
    }

    /// <summary>Whether a proxy can step in before the method, and one object can answer all its calls.</summary>
    internal static bool IsBeanMethod(MethodInfo method) =>
        method.IsVirtual && !method.IsFinal && ProxyUtil.IsAccessible(method) && method.GetParameters().Length == 0;

    internal static bool IsProxy(object bean) =>
        bean is IProxyTargetAccessor proxy && proxy.GetInterceptors() is [ConfigurationInterceptor];

    private sealed class ConfigurationInterceptor(Type baseType, HashSet<MethodInfo> beanMethods) : IInterceptor
    {
        private readonly Dictionary<MethodInfo, object?> cacheBeans = [];

        public void Intercept(IInvocation invocation)
        {
            MethodInfo method = invocation.Method;
            MethodInfo declaration = BeanUtils.FirstDeclaration(method);
            if (!beanMethods.Contains(declaration))
            {
                invocation.Proceed();
                return;
            }

            if (!IsBeanMethod(method))
            {
                throw new Exception(
                    $"configuration bean method [{baseType.Name}.{method.Name}] must virtual, no parameters and "
                    + "return a class object [virtual object()]");
            }

            if (cacheBeans.TryGetValue(declaration, out object? bean))
            {
                invocation.ReturnValue = bean;
                return;
            }

            invocation.Proceed();
            cacheBeans[declaration] = invocation.ReturnValue;
        }
    }
}
