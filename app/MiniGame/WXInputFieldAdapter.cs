using Engine;
using Engine.Ui;

/// <summary>How a mini-game host's own keyboard is to serve an input field; the app's own needs none of it.</summary>
[Requires(typeof(InputField))]
public class WXInputFieldAdapter : Component
{
    public static bool DisableInput;

    [Stored]
    public string ConfirmType = "done";

    [Stored]
    public int MaxLength = 20;

    [Stored]
    public bool AllowDisableInput = true;

    public string DefaultValue { get; set; } = "";
}
