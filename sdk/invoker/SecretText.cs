using System.Text.RegularExpressions;

namespace Tavu;

/// <summary>
/// Makes received text fit for a log line. Frames carry tokens, and a damaged frame may carry one anywhere, so every
/// long unbroken run of letters and digits is masked too.
/// </summary>
internal static partial class SecretText
{
    public static string Mask(string text) => LongRun().Replace(TokenMember().Replace(text, "$1***"), "***");

    [GeneratedRegex("""("[^"]*token"\s*:\s*")[^"]*""", RegexOptions.IgnoreCase)]
    private static partial Regex TokenMember();

    [GeneratedRegex("""[A-Za-z0-9_+/=.-]{32,}""")]
    private static partial Regex LongRun();
}
