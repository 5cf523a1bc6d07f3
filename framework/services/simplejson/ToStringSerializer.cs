using System.Globalization;
using System.Text;

namespace zorv.simplejson;

/// <summary>Writes a value's plain text, with neither quotes nor escapes.</summary>
public class ToStringSerializer : IJsonSerializer
{
    public void Serialize(object? obj, StringBuilder builder)
    {
        ArgumentNullException.ThrowIfNull(obj);
        builder.Append(obj is IFormattable value ? value.ToString(null, CultureInfo.InvariantCulture) : obj.ToString());
    }
}
