namespace Engine.Ui;

/// <summary>The look of the immediate-mode controls. An app may package its own, by the name of this class.</summary>
public sealed class GuiSkin : ConfigurationAsset
{
    [Stored("label")]
    private GuiStyle m_Label = new();

    [Stored("button")]
    private GuiStyle m_Button = new() { Face = new Color(0.3f, 0.3f, 0.3f) };

    [Stored("box")]
    private GuiStyle m_Box = new() { Face = Color.Black.WithAlpha(0.6f) };

    public GuiStyle Label => m_Label;

    public GuiStyle Button => m_Button;

    public GuiStyle Box => m_Box;
}
