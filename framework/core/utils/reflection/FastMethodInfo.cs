using System.Linq.Expressions;
using System.Reflection;

namespace zorv.utils;

/// <summary>A method prepared once for many calls, without the cost of reflection in each.</summary>
public class FastMethodInfo
{
    public FastMethodInfo(MethodInfo methodInfo)
    {
        ParameterExpression instance = Expression.Parameter(typeof(object), "instance");
        ParameterExpression arguments = Expression.Parameter(typeof(object[]), "arguments");
        IEnumerable<UnaryExpression> values = methodInfo.GetParameters().Select((parameter, i) => Expression.Convert(
            Expression.ArrayIndex(arguments, Expression.Constant(i)), GetValueType(parameter)));
        MethodCallExpression call = Expression.Call(
            methodInfo.IsStatic ? null : Expression.Convert(instance, methodInfo.ReflectedType!), methodInfo, values);

        if (methodInfo.ReturnType == typeof(void))
        {
            VoidDelegate action = Expression.Lambda<VoidDelegate>(call, instance, arguments).Compile();
            Delegate = (target, args) =>
            {
                action(target, args);
                return null;
            };
        }
        else
        {
            UnaryExpression result = Expression.Convert(call, typeof(object));
            Delegate = Expression.Lambda<ReturnValueDelegate>(result, instance, arguments).Compile();
        }
    }

    public delegate object? ReturnValueDelegate(object? instance, object?[] arguments);

    public delegate void VoidDelegate(object? instance, object?[] arguments);

    public ReturnValueDelegate Delegate { get; }

    public object? Invoke(object? instance, params object?[] arguments) => Delegate(instance, arguments);

    // What a method writes to a by-reference parameter is not copied back.
    private static Type GetValueType(ParameterInfo parameter) =>
        parameter.ParameterType.IsByRef ? parameter.ParameterType.GetElementType()! : parameter.ParameterType;
}
