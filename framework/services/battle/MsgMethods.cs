/*
 * Finds the methods of an object that carry a given attribute and binds each to that object, keyed
 * by its parameter's declared class. A marked method without exactly one parameter stops the
 * collection with an exception.
 */
using System.Reflection;
using zorv.exception;
using zorv.ioc;
using zorv.utils;

namespace battlelogic.clientframework;

internal static class MsgMethods
{
    /// <summary>The methods that carry a mark, by the class of their one parameter.</summary>
    public static Dictionary<Type, MethodCaller> Collect<TMark>(object ins, string formatError)
        where TMark : Attribute
    {
        Type type = BeanUtils.ClassOf(ins);
        var callers = new Dictionary<Type, MethodCaller>();
        foreach (MethodInfo method in BeanUtils.FindMethods<TMark>(type))
        {
            ParameterInfo[] parameters = method.GetParameters();
            if (parameters.Length != 1)
            {
                throw new NerithException($"{formatError}{type.FullName}.{method.Name}");
            }

            // Add throws when two marked methods take the same class, so a message class has at
            // most one handler per object.
            callers.Add(parameters[0].ParameterType, new MethodCaller(ins, method));
        }

        return callers;
    }
}
