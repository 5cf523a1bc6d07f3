using System.Text.RegularExpressions;

namespace zorv.validator;

/// <summary>Wants a text in which the expression finds a match anywhere.</summary>
public class PatternAttribute(string regexp, RegexOptions options = RegexOptions.None, string message = "")
    : MemberValidateAttribute(message)
{
    public PatternAttribute(string regexp, string message)
        : this(regexp, RegexOptions.None, message)
    {
    }

    public string Regexp { get; } = regexp;

    public RegexOptions Options { get; } = options;

    public override bool IsValueTypeMatch(Type tp) => tp == typeof(string);

    public override bool Validate(object? value) => value is string text && Regex.IsMatch(text, Regexp, Options);
}
