using System.Numerics;
using Engine.Rendering;

namespace Engine.Ui;

public enum CanvasMode : byte
{
    /// <summary>Lies on the screen, over all that cameras draw.</summary>
    Overlay,

    /// <summary>Stands before a camera and fills what that sees. The camera draws it among its transparent things.</summary>
    Camera,
}

/// <summary>
/// The root of a screen's UI: it covers the display, and says how large a unit is. Below another canvas it is a plain
/// rectangle, and has the mode, camera and scale factor of the topmost.
/// </summary>
[Requires(typeof(UiTransform))]
public class Canvas : Component
{
    [Stored("mode")]
    private CanvasMode m_Mode;

    [Stored("worldCamera")]
    private Camera? m_WorldCamera;

    [Stored("distance")]
    private float m_Distance = 100;

    [Stored("referenceSize")]
    private Vector2 m_ReferenceSize;

    [Stored("scaleFactor")]
    private float m_ScaleFactor = 1;

    [Stored("sortingOrder")]
    private int m_SortingOrder;

    public CanvasMode Mode { get => Root.m_Mode; set => Set(ref m_Mode, value); }

    /// <summary>Without one, a camera canvas lies on the screen like the others.</summary>
    public Camera? WorldCamera { get => Root.m_WorldCamera; set => Set(ref m_WorldCamera, value); }

    /// <summary>How far before its camera the canvas stands.</summary>
    public float Distance { get => m_Distance; set => Set(ref m_Distance, value); }

    /// <summary>
    /// The size in units that always fits into the display; the longer side gets more. With zero, the scale factor is fixed.
    /// </summary>
    public Vector2 ReferenceSize
    {
        get => m_ReferenceSize;
        set => Set(ref m_ReferenceSize, value);
    }

    /// <summary>Pixels of the display for one unit.</summary>
    public float ScaleFactor
    {
        get => IsNested ? Root.ScaleFactor
            : m_ReferenceSize == default ? m_ScaleFactor
            : Math.Min(Pixels.Width / m_ReferenceSize.X, Pixels.Height / m_ReferenceSize.Y);
        set => Set(ref m_ScaleFactor, value);
    }

    /// <summary>Canvases with a higher number lie above those with a lower one.</summary>
    public int SortingOrder { get => m_SortingOrder; set => Set(ref m_SortingOrder, value); }

    /// <summary>Whether another canvas above this one decides on its place.</summary>
    internal bool IsNested => Root != this;

    /// <summary>The camera that the canvas is seen through, if any.</summary>
    internal Camera? UsedCamera => m_Mode == CanvasMode.Camera && m_WorldCamera.IsAlive() ? m_WorldCamera : null;

    /// <summary>From the canvas's world to the screen.</summary>
    internal Matrix4x4 WorldToScreen => ScreenMapping.Of(UsedCamera, Transform.Position);

    private Canvas Root => RootOf(Transform.Parent) ?? this;

    private Rect Pixels => UsedCamera?.Host.PixelRect ?? UiSystem.Screen;

    /// <summary>The topmost canvas on an object or above it.</summary>
    internal static Canvas? RootOf(Transform? transform)
    {
        Canvas? root = null;
        for (; transform != null; transform = transform.Parent)
        {
            root = transform.GetComponent<Canvas>() ?? root;
        }

        return root;
    }

    /// <summary>As cameras sort them: of equal orders, the farther first.</summary>
    internal bool LiesBelow(Canvas other) => m_SortingOrder != other.m_SortingOrder
        ? m_SortingOrder < other.m_SortingOrder
        : (UsedCamera == null ? 0 : m_Distance) > (other.UsedCamera == null ? 0 : other.m_Distance);

    /// <summary>Its topmost object that takes pointers at a place on the screen.</summary>
    internal SceneObject? Hit(Vector2 position) => Hit(Transform, position, UsedCamera);

    internal void FitToScreen()
    {
        Rect pixels = Pixels;
        if (IsNested || pixels is not { Width: > 0, Height: > 0 })
        {
            return;
        }

        var transform = (UiTransform)Transform;
        float scale = ScaleFactor;
        transform.AnchorMin = transform.AnchorMax = transform.Pivot = new Vector2(0.5f);
        transform.Size = pixels.Size / scale;
        if (UsedCamera is not { } camera)
        {
            Place(transform, new Vector3(pixels.Center, 0), Quaternion.Identity, scale);
            return;
        }

        float halfHeight = camera.IsOrthographic
            ? camera.OrthographicSize
            : MathF.Tan(float.DegreesToRadians(camera.FieldOfView) / 2) * m_Distance;
        Quaternion rotation = camera.Transform.Rotation;
        Vector3 position = camera.Transform.Position + Vector3.Transform(new Vector3(0, 0, m_Distance), rotation);
        Place(transform, position, rotation, scale * 2 * halfHeight / pixels.Height);
    }

    protected override void OnEnable()
    {
        Loop.Ui.Add(this);
        FitToScreen();
    }

    protected override void OnDisable() => Loop.Ui.Remove(this);

    // The reverse of the drawing order: what is drawn last lies on top.
    private static SceneObject? Hit(Transform transform, Vector2 position, Camera? camera)
    {
        if (!transform.Owner.ActiveInHierarchy || (transform is UiTransform { Mask: not null } mask && !mask.Covers(position, camera)))
        {
            return null;
        }

        for (int i = transform.Children.Count - 1; i >= 0; i--)
        {
            if (Hit(transform.Children[i], position, camera) is { } hit)
            {
                return hit;
            }
        }

        return transform is UiTransform { Graphic.RaycastTarget: true } own && own.Covers(position, camera) ? transform.Owner : null;
    }

    /// <summary>Sets its world placement, whatever its parent's is.</summary>
    private static void Place(UiTransform transform, Vector3 position, Quaternion rotation, float size)
    {
        var scale = new Vector3(size);
        if (transform.Parent is { } parent && Matrix4x4.Invert(parent.LocalToWorld, out Matrix4x4 toParent))
        {
            position = Vector3.Transform(position, toParent);
            Matrix4x4 axes = Matrix4x4.CreateFromQuaternion(rotation) * toParent;
            rotation = Quaternion.Inverse(parent.Rotation) * rotation;
            axes *= Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
            scale *= new Vector3(axes.M11, axes.M22, axes.M33);
        }

        // A canvas that stands still must not count as changed.
        transform.LocalPosition = position;
        if (transform.LocalRotation != rotation || transform.LocalScale != scale)
        {
            transform.LocalRotation = rotation;
            transform.LocalScale = scale;
        }
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        FitToScreen();
        Loop.Ui.MarkChanged();
    }
}
