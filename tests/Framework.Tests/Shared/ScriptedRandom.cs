using System.Globalization;
using zorv.utils;

namespace Framework.Tests.Shared;

/// <summary>
/// Draws what a script says and fails on any other draw. A script is a list of "bound=value"; a bound alone draws the
/// greatest value below it.
/// </summary>
internal sealed class ScriptedRandom(string script) : SeededRandom(0)
{
    private readonly Queue<string> steps = new(script.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    public override int Draw(int count)
    {
        Assert.True(steps.TryDequeue(out string? step), $"Unexpected draw of {count} after \"{script}\".");
        string[] parts = step.Split('=');
        int bound = int.Parse(parts[0], CultureInfo.InvariantCulture);
        Assert.True(bound == count, $"Draw of {count} instead of {step} in \"{script}\".");
        return parts.Length > 1 ? int.Parse(parts[1], CultureInfo.InvariantCulture) : bound - 1;
    }

    public void AssertAllDrawn() => Assert.True(steps.Count == 0, $"Not drawn: {string.Join(' ', steps)}");
}
