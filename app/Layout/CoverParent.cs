using System.Numerics;
using Engine;
using Engine.Ui;

/// <summary>Keeps an image so large that it covers its parent, whatever the window's shape, and is never distorted.</summary>
[Requires(typeof(Image))]
internal sealed class CoverParent : Component
{
    private Image m_Image = null!;

    protected override void OnCreate() => m_Image = GetComponent<Image>()!;

    protected override void OnLateFrame()
    {
        if (m_Image.Sprite.IsAlive() && Transform.Parent is UiTransform parent)
        {
            Vector2 picture = m_Image.Sprite.Rect.Size;
            m_Image.UiTransform.Size = picture * Math.Max(parent.Size.X / picture.X, parent.Size.Y / picture.Y);
        }
    }
}
