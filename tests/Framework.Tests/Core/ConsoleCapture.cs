/*
 * Runs an action with a console stream redirected to memory and returns the lines written,
 * restoring the stream even if the action throws.
 */
namespace Framework.Tests.Core;

internal static class ConsoleCapture
{
    public static string[] Out(Action action) => Capture(Console.Out, Console.SetOut, action);

    public static string[] Error(Action action) => Capture(Console.Error, Console.SetError, action);

    private static string[] Capture(TextWriter original, Action<TextWriter> set, Action action)
    {
        var text = new StringWriter();
        set(text);
        try
        {
            action();
        }
        finally
        {
            set(original);
        }

        string[] lines = text.ToString().Split(Environment.NewLine);
        // Output must end with a line break; the empty piece after it is dropped.
        Assert.Equal("", lines[^1]);
        return lines[..^1];
    }
}
