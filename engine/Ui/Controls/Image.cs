using System.Numerics;
using Engine.Graphics;

namespace Engine.Ui;

public enum ImageType : byte
{
    /// <summary>Stretched over the rectangle.</summary>
    Simple,

    /// <summary>Stretched but for its borders.</summary>
    Sliced,

    /// <summary>Only a part is shown, as in a progress bar.</summary>
    Filled,
}

/// <summary>The side from which a filled image grows.</summary>
public enum FillOrigin : byte
{
    Left,
    Right,
    Bottom,
    Top,
}

/// <summary>Shows a sprite, or a plain rectangle when it has none. A destroyed one shows nothing.</summary>
public class Image : Graphic, ILayoutSize
{
    [Stored("sprite")]
    private Sprite? m_Sprite;

    [Stored("imageType")]
    private ImageType m_Type;

    [Stored("fillOrigin")]
    private FillOrigin m_FillOrigin;

    [Stored("fillAmount")]
    private float m_FillAmount = 1;

    [Stored("preservesAspect")]
    private bool m_PreservesAspect;

    public Sprite? Sprite { get => m_Sprite; set => Set(ref m_Sprite, value); }

    public ImageType Type { get => m_Type; set => Set(ref m_Type, value); }

    public FillOrigin FillOrigin { get => m_FillOrigin; set => Set(ref m_FillOrigin, value); }

    /// <summary>The part that a filled image shows, from 0 to 1.</summary>
    public float FillAmount { get => m_FillAmount; set => Set(ref m_FillAmount, Math.Clamp(value, 0, 1)); }

    /// <summary>Fits the sprite into the rectangle instead of distorting it.</summary>
    public bool PreservesAspect { get => m_PreservesAspect; set => Set(ref m_PreservesAspect, value); }

    public float PreferredSize(Axis axis) =>
        m_Sprite.IsAlive() ? m_Sprite.Rect.Size.Along(axis) * SpritePicture.UsualTexelsPerUnit / m_Sprite.TexelsPerUnit : 0;

    protected override void OnPopulateMesh(UiMesh mesh)
    {
        mesh.Clear();
        Rect area = UiTransform.Rect;
        Rect? window = m_Type == ImageType.Filled ? FilledPart(area) : null;
        if (m_Sprite == null)
        {
            mesh.AddBox(window ?? area, Color);
        }
        else if (m_Type == ImageType.Simple || m_Sprite.Border == Vector4.Zero)
        {
            mesh.AddSprite(m_Sprite, m_PreservesAspect ? Fit(m_Sprite.Rect.Size, area) : area, Color, window);
        }
        else
        {
            mesh.AddSlicedSprite(m_Sprite, area, Color, window);
        }
    }

    private Rect FilledPart(Rect area)
    {
        float width = area.Width * m_FillAmount, height = area.Height * m_FillAmount;
        return m_FillOrigin switch
        {
            FillOrigin.Left => area with { Width = width },
            FillOrigin.Right => area with { X = area.XMax - width, Width = width },
            FillOrigin.Bottom => area with { Height = height },
            _ => area with { Y = area.YMax - height, Height = height },
        };
    }

    private static Rect Fit(Vector2 content, Rect area)
    {
        Vector2 size = content * Math.Min(area.Width / content.X, area.Height / content.Y);
        return new Rect(area.Center.X - (size.X / 2), area.Center.Y - (size.Y / 2), size.X, size.Y);
    }

    private void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            SetVerticesDirty();
        }
    }
}
