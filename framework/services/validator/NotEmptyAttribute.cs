namespace zorv.validator;

public class NotEmptyAttribute(string message = "") : MemberValidateAttribute(message)
{
    public override bool IsValueTypeMatch(Type tp) => Elements.IsCollection(tp);

    public override bool Validate(object? value) => Elements.Of(value)?.Any() == true;
}
