using System.Text.Json;
using System.Text.RegularExpressions;
using static QXSDKHelper;

namespace Demo;

/// <summary>The data that an answer of the SDK carries: a JSON object, or any other text.</summary>
public sealed partial class AnswerData(string? text)
{
    // White space, also in the escaped form that it has in JSON within a JSON string.
    private const string Space = @"(?> (?: \s | \\+ (?: [nrt] | u000[9aAdD] | u0020 ) )* )";

    private readonly OrderedDictionary<string, string>? m_Members = ReadMembers(text ?? "");

    /// <summary>As it came: not for the log or the screen.</summary>
    public string? Text => text;

    /// <summary>The text without a login's token.</summary>
    public string Shown => Mask(text ?? "");

    /// <summary>Written as the bridge writes objects, without a login's token. None for what is no JSON object.</summary>
    public string? ShownAsJson => m_Members == null ? null : Mask(Write(m_Members));

    /// <summary>The member's value with its escapes and without its quotes; empty when there is none.</summary>
    public string Member(string name)
    {
        const string Before = "{\"v\":\"", After = "\"}";
        return Write([new("v", m_Members?.GetValueOrDefault(name) ?? "")])[Before.Length..^After.Length];
    }

    private static string Write(IEnumerable<KeyValuePair<string, string>> members) =>
        members.Aggregate(QXJsonParam.Builder(), static (json, member) => json.put(member.Key, member.Value)).toJson();

    private static OrderedDictionary<string, string>? ReadMembers(string text)
    {
        try
        {
            using var json = JsonDocument.Parse(text);
            OrderedDictionary<string, string> members = [];
            foreach (JsonProperty member in json.RootElement.EnumerateObject())
            {
                JsonElement value = member.Value;
                members[member.Name] = value.ValueKind == JsonValueKind.String ? value.GetString()! : value.GetRawText();
            }

            return members;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            return null;
        }
    }

    private static string Mask(string text) => Token().Replace(text, "${name}${quote}***${quote}");

    // On the text, not on the parsed object: the token may stand in JSON that is cut off, or in JSON within a JSON string.
    // Where a list or an object ends can't be told there, so the rest of the text goes with it.
    [GeneratedRegex($$"""
        (?<name>
            (?<!\\) (?<quote> \\*" | \\+u0022 )
            (?: t | \\+u0074 ) (?: o | \\+u006[fF] ) (?: k | \\+u006[bB] ) (?: e | \\+u0065 ) (?: n | \\+u006[eE] )
            \k<quote> {{Space}} : {{Space}} )
        (?: \k<quote> .*? (?: (?<!\\) \k<quote> | \z ) | [\[{] .* | [^,}]* )
        """, RegexOptions.IgnorePatternWhitespace | RegexOptions.Singleline)]
    private static partial Regex Token();
}
