using System.Numerics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Looks at the world from where its object stands, along that object's z axis, and draws what it sees.</summary>
public sealed class Camera : Component
{
    [Stored("depth")]
    private float m_Depth;

    [Stored("target")]
    private RenderTexture? m_TargetTexture;

    [Stored("viewport")]
    private Rect m_Viewport = new(0, 0, 1, 1);

    [Stored("near")]
    private float m_Near = 0.3f;

    [Stored("far")]
    private float m_Far = 1000;

    [Stored("orthographic")]
    private bool m_IsOrthographic = true;

    [Stored("size")]
    private float m_OrthographicSize = 5;

    [Stored("fieldOfView")]
    private float m_FieldOfView = 60;

    [Stored("background")]
    private Color m_BackgroundColor = Color.Black;

    [Stored("cullingMask")]
    private int m_CullingMask = -1;

    [Stored("kind")]
    private CameraKind m_Kind;

    [Stored("opaqueSortMode")]
    private OpaqueSortMode m_OpaqueSortMode;

    // Never changed in place: an action may take itself out while all are being called.
    private Action<RenderTexture?, CommandBuffer>[]? m_CaptureActions;

    /// <summary>Cameras draw in ascending order.</summary>
    public float Depth { get => m_Depth; set => m_Depth = value; }

    public CameraKind Kind { get => m_Kind; set => m_Kind = value; }

    /// <summary>None for the screen.</summary>
    public RenderTexture? TargetTexture { get => m_TargetTexture.IsAlive() ? m_TargetTexture : null; set => m_TargetTexture = value; }

    /// <summary>The part of the target that it draws into, as parts of the target's size.</summary>
    public Rect Viewport { get => m_Viewport; set => m_Viewport = value; }

    public float Near { get => m_Near; set => m_Near = value; }

    public float Far { get => m_Far; set => m_Far = value; }

    public bool IsOrthographic { get => m_IsOrthographic; set => m_IsOrthographic = value; }

    /// <summary>Half the height that an orthographic camera sees, in units of the world.</summary>
    public float OrthographicSize { get => m_OrthographicSize; set => m_OrthographicSize = value; }

    /// <summary>The height that a perspective camera sees, in degrees.</summary>
    public float FieldOfView { get => m_FieldOfView; set => m_FieldOfView = value; }

    public Color BackgroundColor { get => m_BackgroundColor; set => m_BackgroundColor = value; }

    /// <summary>One bit for each layer that it sees.</summary>
    public int CullingMask { get => m_CullingMask; set => m_CullingMask = value; }

    public OpaqueSortMode OpaqueSortMode { get => m_OpaqueSortMode; set => m_OpaqueSortMode = value; }

    /// <summary>The part of the target that it draws into, in whole pixels.</summary>
    public Rect PixelRect
    {
        get
        {
            Vector2 size = TargetTexture is { } target ? new Vector2(target.Width, target.Height) : AppFacts.ScreenSize;
            Vector2 min = Round(m_Viewport.Min * size, size);
            Vector2 max = Round((m_Viewport.Min + m_Viewport.Size) * size, size);
            return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);

            static Vector2 Round(Vector2 corner, Vector2 limit) =>
                Vector2.Clamp(new Vector2(MathF.Round(corner.X), MathF.Round(corner.Y)), Vector2.Zero, limit);
        }
    }

    public int PixelWidth => (int)PixelRect.Width;

    public int PixelHeight => (int)PixelRect.Height;

    public float Aspect => PixelRect is { Width: > 0, Height: > 0 } rect ? rect.Width / rect.Height : 1;

    /// <summary>From the world to the camera's own space, in which it looks along negative z.</summary>
    public Matrix4x4 WorldToCamera
    {
        get
        {
            // The object's scale doesn't matter to what it sees.
            var placement = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            placement.Translation = Transform.Position;
            return (Matrix4x4.Invert(placement, out Matrix4x4 inverse) ? inverse : Matrix4x4.Identity) * Matrix4x4.CreateScale(1, 1, -1);
        }
    }

    /// <summary>From the camera's space to clip space, in which depth runs from -1 to 1.</summary>
    public Matrix4x4 Projection
    {
        get
        {
            float depth = m_Far - m_Near;
            if (m_IsOrthographic)
            {
                return new Matrix4x4(
                    1 / (m_OrthographicSize * Aspect), 0, 0, 0,
                    0, 1 / m_OrthographicSize, 0, 0,
                    0, 0, -2 / depth, 0,
                    0, 0, -(m_Far + m_Near) / depth, 1);
            }

            float height = 1 / MathF.Tan(float.DegreesToRadians(m_FieldOfView) / 2);
            return new Matrix4x4(
                height / Aspect, 0, 0, 0,
                0, height, 0, 0,
                0, 0, -(m_Far + m_Near) / depth, -1,
                0, 0, -2 * m_Far * m_Near / depth, 0);
        }
    }

    /// <summary>Called with the target and the command buffer when the camera's picture is complete, before it is shown.</summary>
    public IReadOnlyList<Action<RenderTexture?, CommandBuffer>>? CaptureActions => m_CaptureActions;

    /// <summary>The camera whose target and viewport this one was last drawn into: its stack's base camera, or itself.</summary>
    internal Camera Host { get => field.IsAlive() ? field : this; set; }

    public void AddCapture(Action<RenderTexture?, CommandBuffer> action) => m_CaptureActions = [.. m_CaptureActions ?? [], action];

    public void RemoveCapture(Action<RenderTexture?, CommandBuffer> action)
    {
        Action<RenderTexture?, CommandBuffer>[] left = [.. (m_CaptureActions ?? []).Where(a => a != action)];
        m_CaptureActions = left.Length == 0 ? null : left;
    }

    /// <summary>False when it can see nothing: its viewport or its view volume is empty.</summary>
    public bool TryGetCullingParameters(out CullingParameters parameters)
    {
        parameters = default;
        if (PixelRect is not { Width: > 0, Height: > 0 } || !(m_Far > m_Near))
        {
            return false;
        }

        Matrix4x4 viewProjection = WorldToCamera * Projection;
        float determinant = viewProjection.GetDeterminant();
        if (determinant == 0 || !float.IsFinite(determinant))
        {
            return false;
        }

        parameters = new CullingParameters(this, viewProjection, m_CullingMask);
        return true;
    }

    protected override void OnEnable() => World.Rendering.Add(this);

    protected override void OnDisable() => World.Rendering.Remove(this);
}
