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
    public static Axis Axis(this SlideDirection direction) => direction < SlideDirection.BottomToTop ? Ui.Axis.Horizontal : Ui.Axis.Vertical;

    public static bool IsReversed(this SlideDirection direction) => direction is SlideDirection.RightToLeft or SlideDirection.TopToBottom;

    /// <summary>Lays a control and all below it down or stands it up: every width becomes a height.</summary>
    public static void SwapAxes(this UiTransform transform)
    {
        transform.AnchorMin = Swapped(transform.AnchorMin);
        transform.AnchorMax = Swapped(transform.AnchorMax);
        transform.Pivot = Swapped(transform.Pivot);
        transform.AnchoredPosition = Swapped(transform.AnchoredPosition);
        transform.SizeDelta = Swapped(transform.SizeDelta);
        foreach (Transform child in transform.Children)
        {
            (child as UiTransform)?.SwapAxes();
        }
    }

    private static Vector2 Swapped(Vector2 v) => new(v.Y, v.X);
}
