namespace zorv.validator;

/// <summary>A rule for the value of a field or property.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public abstract class MemberValidateAttribute(string message = "") : Attribute
{
    /// <summary>What is reported when the rule fails.</summary>
    public virtual string Message { get; set; } = message;

    /// <summary>Whether the rule makes sense for members of this type.</summary>
    public abstract bool IsValueTypeMatch(Type tp);

    public abstract bool Validate(object? value);

    protected static bool IsConvertible(Type tp) => typeof(IConvertible).IsAssignableFrom(tp);
}
