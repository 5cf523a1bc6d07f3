namespace zorv.validator;

/// <summary>Wants a value that its enumeration names.</summary>
public class EnumAttribute(string message = "") : MemberValidateAttribute(message)
{
    public override bool IsValueTypeMatch(Type tp) => tp.IsEnum;

    public override bool Validate(object? value) => value is not null && Enum.IsDefined(value.GetType(), value);
}
