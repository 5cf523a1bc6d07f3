using System.Diagnostics.CodeAnalysis;
using Engine.Graphics;
using SkiaSharp;

namespace Engine.Ui;

/// <summary>What draws something in its object's rectangle, and may take the pointer there.</summary>
[Requires(typeof(UiTransform))]
[Requires(typeof(UiRenderer))]
public abstract class Graphic : Component
{
    [Stored("color")]
    private Color m_Color = Color.White;

    [Stored("raycastTarget")]
    private bool m_RaycastTarget = true;

    [Stored("material")]
    private Material? m_Material;

    private Tween? m_Fade;

    public UiTransform UiTransform => (UiTransform)Transform;

    public Color Color
    {
        get => m_Color;
        set
        {
            if (m_Color != value)
            {
                m_Color = value;
                SetVerticesDirty();
            }
        }
    }

    /// <summary>What draws a graphic as it is.</summary>
    public static Material DefaultMaterial =>
        field ??= new Material(Shader.FromUiFilter("UI", "half4 main(half4 color) { return color; }"));

    /// <summary>Changes how everything that it draws is coloured. None stands for the default.</summary>
    [AllowNull]
    public Material Material
    {
        get => m_Material.IsAlive() ? m_Material : DefaultMaterial;
        set
        {
            if (m_Material != value)
            {
                m_Material = value;
                SetMaterialDirty();
            }
        }
    }

    /// <summary>Whether pointers hit it; what lies behind it then doesn't get them.</summary>
    public bool RaycastTarget
    {
        get => m_RaycastTarget;
        set => m_RaycastTarget = value;
    }

    /// <summary>What the painter sends its colours through, if anything.</summary>
    internal SKColorFilter? Filter => m_Material.IsAlive() && m_Material != DefaultMaterial ? m_Material.Shader.UiFilter : null;

    internal UiRenderer Renderer => field ??= Owner.GetComponent<UiRenderer>()!;

    public void FadeAlpha(float alpha, float seconds, bool ignoreTimeScale) =>
        FadeTint(Renderer.Tint.WithAlpha(alpha), seconds, ignoreTimeScale);

    public void FadeTint(Color tint, float seconds, bool ignoreTimeScale)
    {
        m_Fade?.Kill();
        if (seconds <= 0)
        {
            Renderer.Tint = tint;
        }
        else if (Renderer.Tint != tint)
        {
            Color from = Renderer.Tint;
            m_Fade = Loop.Tweens.Float(
                0, 1, seconds, t => Renderer.Tint = Color.Lerp(from, tint, t), ignoreTimeScale: ignoreTimeScale, target: this);
        }
    }

    /// <summary>To be called when what it draws has changed, so that it is drawn anew.</summary>
    public virtual void SetVerticesDirty()
    {
        Renderer.Mesh.IsStale = true;
        Loop.Ui.MarkChanged();
    }

    /// <summary>To be called when it is to be coloured in another way.</summary>
    public virtual void SetMaterialDirty() => Renderer.MarkStale();

    /// <summary>Says what to draw. The mesh still holds what was drawn before.</summary>
    protected virtual void OnPopulateMesh(UiMesh mesh)
    {
        mesh.Clear();
        mesh.AddBox(UiTransform.Rect, Color);
    }

    protected override void OnEnable()
    {
        UiTransform.Graphic = this;
        SetVerticesDirty();
        Loop.Ui.MarkChanged();
    }

    protected override void OnDisable()
    {
        // The one that replaces it may be there already.
        if (UiTransform.Graphic == this)
        {
            UiTransform.Graphic = null;
            Loop.Ui.MarkChanged();
        }
    }

    /// <summary>Drops whatever it has built from assets that are now destroyed, so that it is repainted without them.</summary>
    internal virtual void DropDestroyedAssets()
    {
        if (Renderer.Mesh.ShowsGoneSprite)
        {
            DropMesh();
        }

        if (m_Material is { IsDestroyed: true } or { Shader.IsDestroyed: true })
        {
            Renderer.MarkStale();
        }
    }

    private protected void DropMesh()
    {
        Renderer.Mesh.Clear();
        SetVerticesDirty();
    }

    /// <summary>Draws anew only when the content or the rectangle has changed.</summary>
    internal void RefreshMesh()
    {
        Rect rect = UiTransform.Rect;
        UiMesh mesh = Renderer.Mesh;
        if (mesh.IsStale || mesh.DrawnRect != rect)
        {
            mesh.IsStale = false;
            mesh.DrawnRect = rect;
            Renderer.Version++;
            OnPopulateMesh(mesh);
        }
    }
}
