using Engine.Graphics;

namespace Engine.Ui;

/// <summary>The look of one kind of immediate-mode control: a text in the middle of a face.</summary>
[Storable]
public sealed class GuiStyle
{
    [Stored("fontSize")]
    private float m_FontSize = 14;

    [Stored("textColor")]
    private Color m_TextColor = Color.White;

    [Stored("sprite")]
    private Sprite? m_Sprite;

    [Stored("face")]
    private Color m_Face = Color.Clear;

    [Stored("selectedFace")]
    private Color m_SelectedFace = new(0.5f, 0.5f, 0.5f);

    /// <summary>In pixels; it holds for what is drawn from now on.</summary>
    public float FontSize { get => m_FontSize; set => m_FontSize = value; }

    internal Color TextColor => m_TextColor;

    internal Sprite? Sprite => m_Sprite;

    internal Color Face { get => m_Face; init => m_Face = value; }

    /// <summary>Of the button that has the keyboard.</summary>
    internal Color SelectedFace => m_SelectedFace;
}
