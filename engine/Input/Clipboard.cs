namespace Engine.Input;

/// <summary>The system's clipboard where a window has connected it, else one of the process's own.</summary>
public static class Clipboard
{
    private static string s_Text = "";
    private static Func<string> s_Read = () => s_Text;
    private static Action<string> s_Write = text => s_Text = text;

    public static string Text
    {
        get => s_Read();
        set => s_Write(value);
    }

    public static void Connect(Func<string> read, Action<string> write) => (s_Read, s_Write) = (read, write);

    public static void Disconnect() => (s_Read, s_Write) = (() => s_Text, text => s_Text = text);
}
