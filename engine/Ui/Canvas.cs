using System.Numerics;
using Engine.Rendering;

namespace Engine.Ui;

public enum CanvasMode : byte
{
    /// <summary>Lies on the screen, over all that cameras draw.</summary>
    Overlay,

    /// <summary>Stands before a camera and fills what that sees.</summary>
    Camera,
}

/// <summary>The root of a screen's UI: it covers the display, and says how large a unit is.</summary>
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

    public CanvasMode Mode { get => m_Mode; set => Set(ref m_Mode, value); }

    /// <summary>Without one, a camera canvas lies on the screen like the others.</summary>
    public Camera? WorldCamera { get => m_WorldCamera; set => Set(ref m_WorldCamera, value); }

    /// <summary>How far before its camera the canvas stands.</summary>
    public float Distance { get => m_Distance; set => Set(ref m_Distance, value); }

    /// <summary>The size in units that always fits into the display; the longer side gets more. None: the scale factor is fixed.</summary>
    public Vector2 ReferenceSize
    {
        get => m_ReferenceSize;
        set => Set(ref m_ReferenceSize, value);
    }

    /// <summary>Pixels of the display for one unit.</summary>
    public float ScaleFactor
    {
        get => m_ReferenceSize == default ? m_ScaleFactor : Math.Min(Pixels.Width / m_ReferenceSize.X, Pixels.Height / m_ReferenceSize.Y);
        set => Set(ref m_ScaleFactor, value);
    }

    /// <summary>Canvases with a higher number lie above those with a lower one.</summary>
    public int SortingOrder
    {
        get => m_SortingOrder;
        set
        {
            m_SortingOrder = value;
            Loop.Ui.SortCanvases();
        }
    }

    /// <summary>Whether another canvas above this one decides on its place.</summary>
    internal bool IsNested => Transform.Parent?.Owner.GetComponentInParent<Canvas>() != null;

    /// <summary>The camera that the canvas is seen through, if any.</summary>
    internal Camera? UsedCamera => m_Mode == CanvasMode.Camera && m_WorldCamera.IsAlive() ? m_WorldCamera : null;

    /// <summary>From the canvas's world to the screen.</summary>
    internal Matrix4x4 WorldToScreen => ScreenMapping.Of(UsedCamera, Transform.Position);

    private Rect Pixels => UsedCamera?.PixelRect ?? new Rect(0, 0, AppFacts.ScreenSize.X, AppFacts.ScreenSize.Y);

    internal void FitToScreen()
    {
        if (IsNested)
        {
            return;
        }

        var transform = (UiTransform)Transform;
        Rect pixels = Pixels;
        float scale = ScaleFactor;
        transform.AnchorMin = transform.AnchorMax = transform.Pivot = new Vector2(0.5f);
        transform.Size = pixels.Size / scale;
        if (UsedCamera is not { } camera)
        {
            Place(transform, new Vector3(pixels.Center, 0), Quaternion.Identity, scale);
            return;
        }

        float seenHeight = 2 * (camera.IsOrthographic ? camera.OrthographicSize : MathF.Tan(float.DegreesToRadians(camera.FieldOfView) / 2) * m_Distance);
        Quaternion rotation = camera.Transform.Rotation;
        Vector3 position = camera.Transform.Position + Vector3.Transform(new Vector3(0, 0, m_Distance), rotation);
        Place(transform, position, rotation, scale * seenHeight / pixels.Height);
    }

    protected override void OnEnable()
    {
        Loop.Ui.Add(this);
        FitToScreen();
    }

    protected override void OnDisable() => Loop.Ui.Remove(this);

    private static void Place(UiTransform transform, Vector3 position, Quaternion rotation, float scale)
    {
        // A canvas that stands still must not count as changed.
        if (transform.LocalPosition != position || transform.LocalRotation != rotation || transform.LocalScale != new Vector3(scale))
        {
            transform.LocalPosition = position;
            transform.LocalRotation = rotation;
            transform.LocalScale = new Vector3(scale);
        }
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        FitToScreen();
    }
}
