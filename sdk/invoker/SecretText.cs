using System.Text.RegularExpressions;

namespace Tavu;

/// <summary>
/// Makes a line fit for the log. Frames and close reasons may carry a token anywhere, also one that we don't know, so every long
/// unbroken run of letters and digits is masked too. A dot breaks a run, so stack traces stay readable; a URL's host is kept.
/// </summary>
internal static partial class SecretText
{
    /// <summary>Anything shorter would be found in ordinary words.</summary>
    private const int ShortestToken = 8;

    public static string Mask(string text, params ReadOnlySpan<string?> tokens)
    {
        foreach (string? token in tokens)
        {
            if (token is { Length: >= ShortestToken })
            {
                text = text.Replace(token, "***");
            }
        }

        return HostOrLongRun()
            .Replace(TokenMember().Replace(text, "$1***"), static run => run.Groups["host"].Success ? run.Value : "***");
    }

    [GeneratedRegex("""("[^"]*token"\s*:\s*")[^"]*""", RegexOptions.IgnoreCase)]
    private static partial Regex TokenMember();

    // What stands before an "@" in a URL is a user and a password, not the host.
    [GeneratedRegex("""
        (?<host> (?: :// | @ (?<= ://[^/\s@]*@ ) ) (?> [A-Za-z0-9_.-]+ ) (?! [^/?\s@]*@ ) )
        | [A-Za-z0-9_+/=-]{32,}
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex HostOrLongRun();
}
