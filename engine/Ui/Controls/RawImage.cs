using Engine.Graphics;

namespace Engine.Ui;

/// <summary>Shows a whole texture, or a part of it, without a sprite.</summary>
public class RawImage : Graphic
{
    [Stored("texture")]
    private Texture2D? m_Texture;

    [Stored("uvRect")]
    private Rect m_UvRect = new(0, 0, 1, 1);

    public Texture2D? Texture
    {
        get => m_Texture;
        set
        {
            m_Texture = value;
            SetVerticesDirty();
        }
    }

    /// <summary>The part that is shown, as parts of the texture's size.</summary>
    public Rect UvRect
    {
        get => m_UvRect;
        set
        {
            m_UvRect = value;
            SetVerticesDirty();
        }
    }

    protected override void OnPopulateMesh(UiMesh mesh)
    {
        if (!m_Texture.IsAlive())
        {
            base.OnPopulateMesh(mesh);
            return;
        }

        mesh.Clear();
        mesh.AddTexture(m_Texture, UiTransform.Rect, Color, new Rect(
            m_UvRect.X * m_Texture.Width, m_UvRect.Y * m_Texture.Height, m_UvRect.Width * m_Texture.Width, m_UvRect.Height * m_Texture.Height));
    }
}
