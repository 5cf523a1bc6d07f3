using System.Reflection;

namespace zorv.utils;

/// <summary>Checks an object's public properties against the validation marks they carry.</summary>
public static class Validator
{
    private const string InterfaceName = "gameprotocol.IValidationAttribute, gameprotocol";

    /// <summary>The texts of all failed checks.</summary>
    public static List<string> Validate(object obj)
    {
        var errors = new List<string>();
        PropertyInfo[] properties = obj.GetType().GetProperties();
        if (properties.Length == 0)
        {
            return errors;
        }

        Type markType = FindMarkType() ?? throw new Exception($"Type '{InterfaceName}' could not be found.");
        foreach (PropertyInfo property in properties)
        {
            // Unlike the property's own lookup, this one finds inherited marks.
            foreach (Attribute mark in Attribute.GetCustomAttributes(property, inherit: true).Where(markType.IsInstanceOfType))
            {
                if (Check(markType, mark, property.GetValue(obj)) is { } message)
                {
                    errors.Add($"Property '{property.Name}': {message}");
                }
            }
        }

        return errors;
    }

    private static string? Check(Type markType, Attribute mark, object? value)
    {
        MethodInfo? isValid = markType.GetMethod("IsValid");
        PropertyInfo? errorMessage = markType.GetProperty("ErrorMessage");
        if (isValid is null || errorMessage is null)
        {
            throw new Exception($"The type '{markType.FullName}' does not implement the required members.");
        }

        return isValid.Invoke(mark, [value]) is true ? null : errorMessage.GetValue(mark) as string ?? "";
    }

    // Modules loaded from bytes are not found by name alone.
    private static Type? FindMarkType() =>
        Type.GetType(InterfaceName) ?? Type.GetType(InterfaceName, FindLoadedAssembly, typeResolver: null);

    private static Assembly? FindLoadedAssembly(AssemblyName name) =>
        AppDomain.CurrentDomain.GetAssemblies().FirstOrDefault(assembly => assembly.GetName().Name == name.Name);
}
