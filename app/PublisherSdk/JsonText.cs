using System.Globalization;
using System.Text;
using System.Text.Json;

/// <summary>JSON in the form that the publisher's SDK is used to: every value a text, a blank after each comma of an object.</summary>
internal static class JsonText
{
    public static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);

    public static string Object(IEnumerable<KeyValuePair<string, string?>> members) => $"{{{string.Join(", ", members.Select(Member))}}}";

    /// <summary>An array's item stands as it is, callers may have escaped it, unless that would break the JSON.</summary>
    public static string Item(string? item)
    {
        string quoted = $"\"{item}\"";
        return IsOneString(quoted) ? quoted : Quote(item!);
    }

    private static bool IsOneString(string json)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            return document.RootElement.ValueKind == JsonValueKind.String;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    private static string Quote(string text)
    {
        StringBuilder quoted = new StringBuilder(text.Length + 2).Append('"');
        foreach (char c in text)
        {
            _ = c switch
            {
                '"' => quoted.Append("\\\""),
                '\\' => quoted.Append("\\\\"),
                '\b' => quoted.Append("\\b"),
                '\t' => quoted.Append("\\t"),
                '\n' => quoted.Append("\\n"),
                '\f' => quoted.Append("\\f"),
                '\r' => quoted.Append("\\r"),
                < ' ' => quoted.Append(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"),
                _ => quoted.Append(c),
            };
        }

        return quoted.Append('"').ToString();
    }

    private static string Member(KeyValuePair<string, string?> member) =>
        $"{Quote(member.Key)}:{Quote(member.Value ?? throw new InvalidOperationException($"\"{member.Key}\" has no value."))}";
}
