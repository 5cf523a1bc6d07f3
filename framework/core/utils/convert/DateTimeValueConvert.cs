/*
 * Parses dates by the invariant culture, so the machine's regional settings don't change the
 * result.
 */
using System.Globalization;

namespace zorv.utils;

public class DateTimeValueConvert : IValueConvert
{
    public object ToValue(Type t, string? str) => DateTime.Parse(str!, CultureInfo.InvariantCulture);

    public void SetValueConvert(Type t, IValueConvert convert) => throw new NotImplementedException();
}
