namespace zorv.validator;

/// <summary>Wants a text of at least one character; a blank counts.</summary>
public class NotBlankAttribute(string message = "") : MemberValidateAttribute(message)
{
    public override bool IsValueTypeMatch(Type tp) => tp == typeof(string);

    public override bool Validate(object? value) => value is string { Length: > 0 };
}
