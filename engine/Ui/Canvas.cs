using System.Numerics;

namespace Engine.Ui;

/// <summary>The root of a screen's UI: it covers the display, and says how large a unit is.</summary>
[Requires(typeof(UiTransform))]
public class Canvas : Component
{
    [Stored("referenceSize")]
    private Vector2 m_ReferenceSize;

    [Stored("scaleFactor")]
    private float m_ScaleFactor = 1;

    [Stored("sortingOrder")]
    private int m_SortingOrder;

    /// <summary>The size in units that always fits into the display; the longer side gets more. None: the scale factor is fixed.</summary>
    public Vector2 ReferenceSize
    {
        get => m_ReferenceSize;
        set
        {
            m_ReferenceSize = value;
            FitToScreen();
        }
    }

    /// <summary>Pixels of the display for one unit.</summary>
    public float ScaleFactor
    {
        get => m_ReferenceSize == default ? m_ScaleFactor : Math.Min(Screen.X / m_ReferenceSize.X, Screen.Y / m_ReferenceSize.Y);
        set
        {
            m_ScaleFactor = value;
            FitToScreen();
        }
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

    private static Vector2 Screen => AppFacts.ScreenSize;

    /// <summary>Brings all canvases' layout up to date at once, for code that needs sizes before the frame's layout step.</summary>
    public static void ForceUpdateCanvases() => GameLoop.Main.Ui.UpdateLayout();

    internal void FitToScreen()
    {
        if (IsNested)
        {
            return;
        }

        var transform = (UiTransform)Transform;
        float scale = ScaleFactor;
        transform.AnchorMin = transform.AnchorMax = transform.Pivot = new Vector2(0.5f);
        transform.AnchoredPosition = Screen / 2;
        transform.SizeDelta = Screen / scale;
        if (transform.LocalScale != new Vector3(scale, scale, 1))
        {
            transform.LocalScale = new Vector3(scale, scale, 1);
        }
    }

    protected override void OnEnable()
    {
        Loop.Ui.Add(this);
        FitToScreen();
    }

    protected override void OnDisable() => Loop.Ui.Remove(this);
}
