/*
 * Lets a log record append a key and a value to its builder in a replaceable format. Overloads are
 * chosen by static type: an ISerialize2Json held as object reaches the object overload.
 */
using System.Text;

namespace zorv.log;

/// <summary>Turns one field into text.</summary>
public interface IFieldLoggerFormatter
{
    void AddTypeFormatter(Type type, Func<object, string?> formatter);

    void With(StringBuilder builder, string? key, long value);

    void With(StringBuilder builder, string? key, double value);

    void With(StringBuilder builder, string? key, bool value);

    void With(StringBuilder builder, string? key, string? value);

    void With(StringBuilder builder, string? key, object? value);

    void With(StringBuilder builder, string? key, ISerialize2Json? value);

    void Withraw(StringBuilder builder, string? key, string? value);
}
