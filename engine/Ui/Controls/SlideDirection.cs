/*
 * Names the four ways a sliding control can run, tells the axis and whether the low end lies at
 * the right or top, and can exchange x and y throughout a control's rectangles.
 */
using System.Numerics;

namespace Engine.Ui;

public enum SlideDirection : byte
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}

internal static class SlideDirections
{
    /// <summary>
    /// Relies on the order of the enum: both horizontal values must stay below BottomToTop.
    /// </summary>
    public static Axis Axis(this SlideDirection direction) =>
        direction < SlideDirection.BottomToTop ? Ui.Axis.Horizontal : Ui.Axis.Vertical;

    public static bool IsReversed(this SlideDirection direction) => direction is SlideDirection.RightToLeft or SlideDirection.TopToBottom;

    /// <summary>Turns a control between horizontal and vertical in place, by swapping the axes of it and its descendants.</summary>
    public static void SwapAxes(this UiTransform transform)
    {
        // The root's own anchors and position are left alone, since they place it in a parent that
        // does not turn.
        transform.Pivot = Swapped(transform.Pivot);
        transform.SizeDelta = Swapped(transform.SizeDelta);
        foreach (UiTransform child in transform.Children.OfType<UiTransform>())
        {
            child.AnchorMin = Swapped(child.AnchorMin);
            child.AnchorMax = Swapped(child.AnchorMax);
            child.AnchoredPosition = Swapped(child.AnchoredPosition);
            child.SwapAxes();
        }
    }

    private static Vector2 Swapped(Vector2 v) => new(v.Y, v.X);
}
