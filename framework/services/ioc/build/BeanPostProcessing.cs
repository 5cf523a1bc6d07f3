using System.Reflection;
using zorv.utils;

namespace zorv.ioc;

/// <summary>Runs the hooks of a new container's beans.</summary>
internal static class BeanPostProcessing
{
    public static void Run(BeanContainer container)
    {
        foreach (IBeanContainerAware bean in container.GetBeans<IBeanContainerAware>())
        {
            bean.SetBeanContainer(container);
        }

        foreach (object bean in container.GetBeans(typeof(object)))
        {
            foreach (MethodInfo method in BeanUtils.FindMethods<BeanPostProcessAttribute>(BeanUtils.ClassOf(bean)))
            {
                CallProcessor(container, bean, method);
            }
        }

        foreach (IAfterPropertiesSet bean in container.GetBeans<IAfterPropertiesSet>())
        {
            bean.AfterPropertiesSet();
        }
    }

    private static void CallProcessor(BeanContainer container, object processor, MethodInfo method)
    {
        ParameterInfo[] parameters = method.GetParameters();
        Args.Verify(
            method.ReturnType == typeof(void) && parameters.Length == 1 && parameters[0].ParameterType.IsArray,
            $"bean processor method must void(T[]) {BeanUtils.ClassOf(processor).FullName}.{method.Name}");
        Type elementType = parameters[0].ParameterType.GetElementType()!;
        object[] beans = container.GetBeans(elementType);
        if (method.GetCustomAttribute<BeanPostProcessAttribute>()!.WithAttribute is { } mark)
        {
            beans = Array.FindAll(beans, bean => BeanUtils.ClassOf(bean).IsDefined(mark, inherit: true));
        }

        var argument = Array.CreateInstance(elementType, beans.Length);
        beans.CopyTo(argument, 0);
        method.Invoke(processor, BindingFlags.DoNotWrapExceptions, null, [argument], null);
    }
}
