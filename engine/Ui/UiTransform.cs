using System.Numerics;
using Engine.Rendering;

namespace Engine.Ui;

/// <summary>
/// The place of a rectangle within its parent's. The anchors are points of the parent, as parts of its width and
/// height; the rectangle keeps its distances to them when the parent's size changes.
/// </summary>
public class UiTransform : Transform
{
    [Stored("anchorMin")]
    private Vector2 m_AnchorMin = new(0.5f);

    [Stored("anchorMax")]
    private Vector2 m_AnchorMax = new(0.5f);

    [Stored("pivot")]
    private Vector2 m_Pivot = new(0.5f);

    [Stored("anchoredPosition")]
    private Vector2 m_AnchoredPosition;

    [Stored("sizeDelta")]
    private Vector2 m_SizeDelta = new(100);

    [Stored("depth")]
    private float m_Depth;

    /// <summary>The anchors of the lower left corner.</summary>
    public Vector2 AnchorMin
    {
        get => m_AnchorMin;
        set => Set(ref m_AnchorMin, value);
    }

    /// <summary>The anchors of the upper right corner.</summary>
    public Vector2 AnchorMax
    {
        get => m_AnchorMax;
        set => Set(ref m_AnchorMax, value);
    }

    /// <summary>The point, as parts of the own size, that is placed and around which the rectangle turns and grows.</summary>
    public Vector2 Pivot
    {
        get => m_Pivot;
        set => Set(ref m_Pivot, value);
    }

    /// <summary>Where the pivot is, seen from its place between the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => m_AnchoredPosition;
        set => Set(ref m_AnchoredPosition, value);
    }

    /// <summary>How much larger the rectangle is than the one that its anchors span.</summary>
    public Vector2 SizeDelta
    {
        get => m_SizeDelta;
        set => Set(ref m_SizeDelta, value);
    }

    /// <summary>From the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => m_AnchoredPosition - (m_SizeDelta * m_Pivot);
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>From the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => m_AnchoredPosition + (m_SizeDelta * (Vector2.One - m_Pivot));
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The resulting size; setting it leaves the anchors as they are.</summary>
    public Vector2 Size
    {
        get => AnchoredSize + m_SizeDelta;
        set => SizeDelta = value - AnchoredSize;
    }

    /// <summary>The rectangle as the object itself sees it: its pivot is at (0, 0).</summary>
    public Rect Rect
    {
        get
        {
            Vector2 size = Size;
            return new Rect(-m_Pivot.X * size.X, -m_Pivot.Y * size.Y, size.X, size.Y);
        }
    }

    public override Vector3 LocalPosition
    {
        get => new(AnchorPoint + m_AnchoredPosition, m_Depth);
        set
        {
            AnchoredPosition = new Vector2(value.X, value.Y) - AnchorPoint;
            if (m_Depth != value.Z)
            {
                m_Depth = value.Z;
                MarkChanged();
            }
        }
    }

    /// <summary>The rectangle's middle in pixels of the screen.</summary>
    public Vector2 ScreenCenter => ToScreen(Rect.Center);

    internal Graphic? Graphic { get; set; }

    internal RectMask? Mask { get; set; }

    internal List<ILayoutController>? LayoutControllers { get; private set; }

    private Camera? UsedCamera => Canvas.RootOf(this)?.UsedCamera;

    private Vector2 AnchoredSize =>
        Parent is UiTransform parent && m_AnchorMin != m_AnchorMax ? parent.Size * (m_AnchorMax - m_AnchorMin) : Vector2.Zero;

    private Vector2 AnchorPoint => Parent is UiTransform parent
        ? parent.Size * (m_AnchorMin + ((m_AnchorMax - m_AnchorMin) * m_Pivot) - parent.m_Pivot)
        : Vector2.Zero;

    /// <summary>Lets the rectangle follow its parent's edges at the given distances.</summary>
    public void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        SetOffsets(new Vector2(left, bottom), new Vector2(-right, -top));
    }

    /// <summary>Converts a screen position to the object's local space; NaN while the object or a parent has scale 0.</summary>
    public Vector2 FromScreen(Vector2 pixels) => FromScreen(pixels, UsedCamera);

    /// <summary>The same for a caller that stores the result. False while the scale is 0, or so small that lengths overflow.</summary>
    public bool TryFromScreen(Vector2 pixels, out Vector2 point)
    {
        point = FromScreen(pixels);
        return float.IsFinite(point.LengthSquared());
    }

    public Vector2 ToScreen(Vector2 point) => Vector2.Transform(point, LocalToWorld * ScreenMapping.Of(UsedCamera, Position));

    /// <summary>Whether the rectangle covers a place on the screen.</summary>
    public bool Covers(Vector2 pixels) => Covers(pixels, UsedCamera);

    /// <summary>The same, as seen through a camera; without one the world is measured in the screen's pixels.</summary>
    public bool Covers(Vector2 pixels, Camera? camera) => Rect.Contains(FromScreen(pixels, camera));

    internal void AddLayoutController(ILayoutController controller, bool first)
    {
        LayoutControllers ??= [];
        LayoutControllers.Insert(first ? 0 : LayoutControllers.Count, controller);
        Loop.Ui.MarkChanged();
    }

    internal void RemoveLayoutController(ILayoutController controller)
    {
        LayoutControllers!.Remove(controller);
        Loop.Ui.MarkChanged();
    }

    private Vector2 FromScreen(Vector2 pixels, Camera? camera)
    {
        // A screen point is a ray through the world: find where it meets the rectangle's plane.
        Matrix4x4 seen = LocalToWorld * ScreenMapping.Of(camera, Position);
        float determinant = (seen.M11 * seen.M22) - (seen.M12 * seen.M21);
        Vector2 way = pixels - new Vector2(seen.M41, seen.M42);
        return determinant == 0
            ? new Vector2(float.NaN)
            : new Vector2((way.X * seen.M22) - (way.Y * seen.M21), (way.Y * seen.M11) - (way.X * seen.M12)) / determinant;
    }

    private void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + (m_SizeDelta * m_Pivot);
    }

    private void Set(ref Vector2 field, Vector2 value)
    {
        if (field != value)
        {
            field = value;
            MarkChanged();
        }
    }
}
