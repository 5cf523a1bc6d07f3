using System.Reflection;

namespace zorv.utils;

/// <summary>Reads a text as a value of the type.</summary>
public delegate object? Str2Value(Type t, string str);

/// <summary>Fills an object's fields, properties and one-argument setter methods from a map of texts.</summary>
public class BeanProtSet(Str2Value str2Value)
{
    public BeanProtSet()
        : this(new ValueConvertDefault().ToValue)
    {
    }

    /// <param name="prots">The texts by key.</param>
    /// <param name="prefix">Stands before every key, with a point between.</param>
    /// <param name="bean">The object to fill.</param>
    /// <param name="lower">Looks for lower-case keys.</param>
    public void SetBeanProt(IDictionary<string, string> prots, string? prefix, object bean, bool lower)
    {
        if (!string.IsNullOrEmpty(prefix))
        {
            prefix += ".";
        }

        Type type = bean.GetType();

        foreach (FieldInfo field in Scanner.GetAllFields(type))
        {
            if (TryGetText(field.Name, out string? text))
            {
                field.SetValue(bean, str2Value(field.FieldType, text));
            }
        }

        foreach (PropertyInfo property in Scanner.GetAllProperties(type))
        {
            if (TryGetText(property.Name, out string? text))
            {
                property.SetValue(bean, str2Value(property.PropertyType, text));
            }
        }

        foreach (MethodInfo method in Scanner.GetAllMethods(type))
        {
            if ((method.Name.StartsWith("Set", StringComparison.Ordinal)
                    || method.Name.StartsWith("set", StringComparison.Ordinal))
                && method.GetParameters() is [var parameter]
                && TryGetText(method.Name[3..], out string? text))
            {
                object?[] args = ObjArrayPoolIns<object?>.Malloc(1);
                args[0] = str2Value(parameter.ParameterType, text);
                method.Invoke(bean, args);
                args[0] = null;
                ObjArrayPoolIns<object?>.Free(args);
            }
        }

        bool TryGetText(string name, out string text)
        {
            string key = prefix + name;
            return prots.TryGetValue(lower ? key.ToLowerInvariant() : key, out text!);
        }
    }
}
