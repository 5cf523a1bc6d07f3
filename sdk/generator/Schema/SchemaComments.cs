using System.Text.RegularExpressions;

namespace Tavu.Generator.Schema;

/// <summary>
/// The comments of one .proto file, which the parser drops. A declaration has those on the lines right above it and at the end of
/// its own line.
/// </summary>
internal sealed class SchemaComments
{
    private static readonly Regex typeLine = new(@"^\s*(?:message|enum|service)\s+(\w+)");
    private static readonly Regex memberLine = new(@"^\s*rpc\s+(?<name>\w+)|(?<name>\w+)\s*=\s*-?\d");

    private readonly Dictionary<string, string> comments = [];

    public SchemaComments(string source)
    {
        string type = "";
        string comment = "";
        foreach (string line in source.Split('\n'))
        {
            string[] parts = line.Split(["//"], 2, StringSplitOptions.None);
            if (parts.Length == 2)
            {
                comment = $"{comment} {parts[1].Trim()}".Trim();
                if (string.IsNullOrWhiteSpace(parts[0]))
                {
                    continue;
                }
            }

            if (typeLine.Match(parts[0]) is { Success: true } declared)
            {
                type = declared.Groups[1].Value;
                comments[type] = comment;
            }
            else if (memberLine.Match(parts[0]) is { Success: true } member)
            {
                comments[$"{type}.{member.Groups["name"].Value}"] = comment;
            }

            comment = "";
        }
    }

    /// <summary>As a sentence; empty when there is none.</summary>
    public string Of(string type, string? member = null) =>
        comments.TryGetValue(member is null ? type : $"{type}.{member}", out string? text) && text.Length > 0
            ? char.ToUpperInvariant(text[0]) + text.Substring(1) + (text[text.Length - 1] is '.' or '?' or '!' ? "" : ".")
            : "";
}
