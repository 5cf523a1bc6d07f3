namespace zorv.ioc;

/// <summary>A member that receives a bean.</summary>
public class AutoWireDefition
{
    /// <summary>The member's type; of an array, its element type.</summary>
    public required Type type;
    public bool array;
    public string? name;
    public bool required = true;

    /// <summary>What the member received.</summary>
    public object? autowireIns;
    public AutowiredScope scope;
    public required Action<object, object?> autoWireCall;

    public static AutoWireDefition MakeAutoWireDefition(
        AutowiredAttribute autowiredAttribute, Type type, Action<object, object?> setter) =>
        new()
        {
            type = type.IsArray ? type.GetElementType()! : type,
            array = type.IsArray,
            name = autowiredAttribute.Name,
            required = autowiredAttribute.Required,
            scope = autowiredAttribute.Scope,
            autoWireCall = setter,
        };
}
