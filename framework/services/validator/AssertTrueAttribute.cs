namespace zorv.validator;

public class AssertTrueAttribute(string message = "") : MemberValidateAttribute(message)
{
    public override bool IsValueTypeMatch(Type tp) => tp == typeof(bool);

    public override bool Validate(object? value) => value is true;
}
