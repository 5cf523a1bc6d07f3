using System.Collections;
using System.Globalization;

namespace zorv.validator;

/// <summary>Bounds the length of a text, the count of a collection or a number. A negative bound is none.</summary>
public class SizeAttribute(long min, long max, string message = "") : MemberValidateAttribute(message)
{
    public long Min { get; } = min;

    public long Max { get; } = max;

    public override bool IsValueTypeMatch(Type tp) => IsConvertible(tp) || Elements.IsCollection(tp);

    public override bool Validate(object? value)
    {
        if (value is null)
        {
            return false;
        }

        long size = value switch
        {
            string text => text.Length,
            ICollection elements => elements.Count,
            _ => Elements.Of(value)?.LongCount() ?? Convert.ToInt64(value, CultureInfo.InvariantCulture),
        };
        return (Min < 0 || size >= Min) && (Max < 0 || size <= Max);
    }
}
