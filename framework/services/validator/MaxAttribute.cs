using System.Globalization;

namespace zorv.validator;

public class MaxAttribute(long value, string message = "") : MemberValidateAttribute(message)
{
    public long Value { get; } = value;

    public override bool IsValueTypeMatch(Type tp) => IsConvertible(tp);

    public override bool Validate(object? value) =>
        value is not null && Convert.ToInt64(value, CultureInfo.InvariantCulture) <= Value;
}
