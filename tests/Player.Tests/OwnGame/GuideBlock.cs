using System.Text.RegularExpressions;

namespace Player.Tests.OwnGame;

/// <summary>A fenced block of the guide: commands, or a file or a change to one, whose path stands in the line above.</summary>
internal sealed partial record GuideBlock(string Language, string File, string Text)
{
    public static IEnumerable<GuideBlock> Parse(string guide) => Fence().Matches(guide.ReplaceLineEndings("\n"))
        .Select(m => new GuideBlock(m.Groups["language"].Value, m.Groups["file"].Value, m.Groups["text"].Value));

    /// <summary>The lines of a change that begin with the sign, without it.</summary>
    public string Lines(char sign) => string.Join('\n', Text.Split('\n').Where(l => l.StartsWith(sign)).Select(l => l[1..]));

    [GeneratedRegex(@"^(`(?<file>[^`\n]+)`\n)?```(?<language>\w+)\n(?<text>.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Fence();
}
