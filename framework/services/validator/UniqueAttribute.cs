namespace zorv.validator;

/// <summary>Wants a collection without equal elements.</summary>
public class UniqueAttribute(string message = "") : MemberValidateAttribute(message)
{
    public override bool IsValueTypeMatch(Type tp) => Elements.IsCollection(tp);

    public override bool Validate(object? value) => Elements.Of(value)?.All(new HashSet<object?>().Add) != false;
}
