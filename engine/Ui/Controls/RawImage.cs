using System.Numerics;
using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a whole texture, or a part of it, without a sprite.</summary>
public class RawImage : Graphic
{
    [Stored("texture")]
    private Texture2D? m_Texture;

    [Stored("part")]
    private Rect m_Part = new(0, 0, 1, 1);

    private Sprite? m_Sprite;

    public Texture2D? Texture { get => m_Texture; set => Set(ref m_Texture, value); }

    /// <summary>The part that is shown, as parts of the texture's size.</summary>
    public Rect Part { get => m_Part; set => Set(ref m_Part, value); }

    protected override void OnPopulateMesh(UiMesh mesh)
    {
        if (m_Texture == null)
        {
            base.OnPopulateMesh(mesh);
            return;
        }

        var size = new Vector2(m_Texture.Width, m_Texture.Height);
        m_Sprite ??= new Sprite(m_Texture, new Rect(m_Part.X * size.X, m_Part.Y * size.Y, m_Part.Width * size.X, m_Part.Height * size.Y));
        mesh.Clear();
        mesh.AddSprite(m_Sprite, UiTransform.Rect, Color);
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        m_Sprite = null;
        SetVerticesDirty();
    }
}
