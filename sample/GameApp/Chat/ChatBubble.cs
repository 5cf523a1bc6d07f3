/*
 * Fills in the speaker and the text of a chat line, then sizes the bubble's face and its row to
 * fit.
 */
using System.Numerics;
using Engine;
using Engine.Ui;
using GameLogicProto;

namespace GameApp;

/// <summary>One thing said, as wide as its text up to a limit.</summary>
public sealed class ChatBubble : Component
{
    private const float MaxTextWidth = 330;
    private const float Margin = 16;
    private const float NameHeight = 24;

    [Stored]
    private Text m_Speaker = null!;

    [Stored]
    private Text m_Text = null!;

    [Stored]
    private UiTransform m_Face = null!;

    public void Show(ChatLine line)
    {
        m_Speaker.Text = line.Speaker;
        m_Text.Text = line.Text;
        float width = Math.Min(m_Text.PreferredSize(Axis.Horizontal), MaxTextWidth);
        // The width has to be set first, as the height the text asks for depends on where its
        // lines break. A text 500 wide is held to 330, which makes the face 362.
        m_Face.Size = new Vector2(width + (2 * Margin), 0);
        float height = m_Text.PreferredSize(Axis.Vertical) + Margin;
        m_Face.Size = new Vector2(width + (2 * Margin), height);
        var row = (UiTransform)Transform;
        row.Size = row.Size with { Y = height + NameHeight };
    }
}
