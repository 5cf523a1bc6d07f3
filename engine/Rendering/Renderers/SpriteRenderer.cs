/*
 * Turns a sprite, its color and its flip into shader values and local bounds for one shared square
 * mesh. Describe does the whole calculation: on enabling, on a change of sprite or flip, and when
 * SetProperties has cleared the block. Its results stay in the property block and in m_Bounds,
 * which the base class reads through LocalBounds.
 */
using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>
/// Draws a sprite. All sprites share one square, which the shader places and textures by values of each,
/// so neighbours of one texture and material go to the device together.
/// </summary>
public sealed class SpriteRenderer : Renderer
{
    private static readonly int s_Area = ShaderProperty.ToId("SpriteArea");
    private static readonly int s_TextureArea = ShaderProperty.ToId("SpriteTextureArea");
    private static readonly int s_Color = ShaderProperty.ToId("SpriteColor");
    private static readonly Mesh s_Square = CreateSquare();
    /// <summary>
    /// Shared by sprites that have no material of their own; OnCreate makes a new one when this is
    /// gone or its shader isn't the loaded one.
    /// </summary>
    private static Material? s_Material;

    [Stored("sprite")]
    private Sprite? m_Sprite;

    [Stored("color")]
    private Color m_Color = Color.White;

    [Stored("flipX")]
    private bool m_FlipX;

    private Bounds m_Bounds;

    public Sprite? Sprite
    {
        get => m_Sprite;
        set
        {
            m_Sprite = value;
            Describe();
        }
    }

    public Color Color
    {
        get => m_Color;
        set
        {
            m_Color = value;
            EditProperties().SetColor(s_Color, value);
        }
    }

    public bool FlipX
    {
        get => m_FlipX;
        set
        {
            m_FlipX = value;
            Describe();
        }
    }

    internal override Mesh? DrawnMesh => m_Sprite.IsAlive() ? s_Square : null;

    protected override Bounds LocalBounds => m_Bounds;

    protected override void OnCreate()
    {
        // Most sprites want nothing special, and share a material so that they can be drawn together.
        if (SharedMaterial == null)
        {
            Shader shader = Resources.Load<Shader>("shaders/Sprite")
                ?? throw new FileNotFoundException("There is no shader \"shaders/Sprite\".");
            SharedMaterial = s_Material.IsAlive() && s_Material.Shader == shader ? s_Material : s_Material = new Material(shader);
        }
    }

    protected override void OnEnable()
    {
        // Stored fields can be filled without the setters, so the values are worked out here,
        // before the base call lets cameras find the renderer.
        Describe();
        base.OnEnable();
    }

    private protected override void Describe()
    {
        PropertyBlock properties = EditProperties();
        properties.SetColor(s_Color, m_Color);
        if (!m_Sprite.IsAlive())
        {
            return;
        }

        Rect rect = m_Sprite.Rect;
        Vector2 size = rect.Size / m_Sprite.TexelsPerUnit;
        // The square spans 0 to 1, so this is where its origin lands. A sprite 1 unit wide with
        // pivot 0.25 starts at -0.25; flipped, it starts at 0.25 with width -1, and so covers 0.25
        // down to -0.75, mirrored about the pivot.
        Vector2 corner = -m_Sprite.Pivot * size;
        if (m_FlipX)
        {
            (corner.X, size.X) = (-corner.X, -size.X);
        }

        var texture = new Vector2(m_Sprite.Texture.Width, m_Sprite.Texture.Height);
        properties.SetTexture(Material.MainTexture, m_Sprite.Texture);
        properties.SetVector(s_Area, new Vector4(corner, size.X, size.Y));
        // Fractions of the texture: 32 texels from x = 64 on, in a texture 256 wide, give offset
        // 0.25 and width 0.125.
        properties.SetVector(s_TextureArea, new Vector4(rect.Min / texture, rect.Width / texture.X, rect.Height / texture.Y));
        // A flipped width is negative, hence the absolute value for the half size.
        m_Bounds = new Bounds(new Vector3(corner + (size / 2), 0), new Vector3(Vector2.Abs(size) / 2, 0));
    }

    private static Mesh CreateSquare()
    {
        var square = new Mesh { Name = "sprite" };
        square.SetPositions([new(0, 0, 0), new(1, 0, 0), new(0, 1, 0), new(1, 1, 0)]);
        square.SubMeshCount = 1;
        square.SetTriangles(0, [0, 1, 2, 2, 1, 3]);
        return square;
    }
}
