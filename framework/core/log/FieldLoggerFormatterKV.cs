/*
 * Appends log fields to a record's builder as plain text. The overloads convert their value and,
 * except for JSON values, meet in Append, which writes the pair. Objects go through a formatter
 * registered for their type, or else through the default conversion. A null key or value is
 * written as the word null.
 */
using System.Globalization;
using System.Text;

namespace zorv.log;

/// <summary>Writes each field as key, "=", value and a blank. Nothing is quoted or escaped.</summary>
public class FieldLoggerFormatterKV : IFieldLoggerFormatter
{
    public const char EQUAL = '=';
    public const char COMMA = ' ';

    private const string Null = "null";

    /// <summary>
    /// Not synchronized, while one formatter may serve many loggers: register types before threads
    /// begin to log. A second formatter for the same type throws.
    /// </summary>
    private readonly Dictionary<Type, Func<object, string?>> formatters = [];
    private Func<object, string?> defaultTypeToString = value => value.ToString();

    public void AddTypeFormatter(Type type, Func<object, string?> formatter) => formatters.Add(type, formatter);

    public void SetDefaultTypeToString(Func<object, string?> formatter) => defaultTypeToString = formatter;

    public void With(StringBuilder builder, string? key, long value)
    {
        // The longest long, -9223372036854775808, takes exactly 20 characters.
        Span<char> digits = stackalloc char[20];
        value.TryFormat(digits, out int length, default, CultureInfo.InvariantCulture);
        Append(builder, key, digits[..length]);
    }

    public void With(StringBuilder builder, string? key, double value)
    {
        Span<char> digits = stackalloc char[32];
        // Fifteen significant digits hide binary rounding: 0.1 + 0.2 is written as 0.3.
        value.TryFormat(digits, out int length, "G15", CultureInfo.InvariantCulture);
        Append(builder, key, digits[..length]);
    }

    public void With(StringBuilder builder, string? key, bool value) =>
        Append(builder, key, value ? bool.TrueString : bool.FalseString);

    public void With(StringBuilder builder, string? key, string? value) => Append(builder, key, value ?? Null);

    public void With(StringBuilder builder, string? key, object? value)
    {
        if (value is null)
        {
            Append(builder, key, Null);
        }
        else if (formatters.TryGetValue(value.GetType(), out Func<object, string?>? formatter))
        {
            Append(builder, key, formatter(value));
        }
        else
        {
            Append(builder, key, defaultTypeToString(value));
        }
    }

    public void With(StringBuilder builder, string? key, ISerialize2Json? value)
    {
        if (value is null)
        {
            Append(builder, key, Null);
            return;
        }

        // The value writes straight into the builder, so the key and the closing blank are placed
        // around it by hand instead of through Append.
        builder.Append(key ?? Null).Append(EQUAL);
        value.SerializeJson(builder);
        builder.Append(COMMA);
    }

    public void Withraw(StringBuilder builder, string? key, string? value) => With(builder, key, value);

    private static void Append(StringBuilder builder, string? key, ReadOnlySpan<char> value) =>
        builder.Append(key ?? Null).Append(EQUAL).Append(value).Append(COMMA);
}
