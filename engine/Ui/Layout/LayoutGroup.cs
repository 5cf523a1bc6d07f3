/*
 * Measures and places the children of a row or column, one axis at a time. PreferredSize reports
 * what the group wants, while Arrange works with the size that the group really has: ArrangeInLine
 * handles the main axis, and across it each child is placed on its own. Both pick children with
 * Arranged and measure them with SizeOf, so they agree on what counts. Place writes the outcome
 * into the child's rectangle, before the layout pass goes on to that child.
 */
using System.Numerics;

namespace Engine.Ui;

/// <summary>Sets the objects below it in a row or a column, in their order.</summary>
[Requires(typeof(UiTransform))]
public abstract class LayoutGroup : Component, ILayoutSize, ILayoutController
{
    [Stored("padding")]
    private Vector4 m_Padding;

    [Stored("spacing")]
    private float m_Spacing;

    [Stored("childAlignment")]
    private TextAlign m_ChildAlignment;

    [Stored("controlsWidth")]
    private bool m_ControlsWidth;

    [Stored("controlsHeight")]
    private bool m_ControlsHeight;

    [Stored("expandsWidth")]
    private bool m_ExpandsWidth = true;

    [Stored("expandsHeight")]
    private bool m_ExpandsHeight = true;

    /// <summary>Left, bottom, right and top.</summary>
    public Vector4 Padding { get => m_Padding; set => Set(ref m_Padding, value); }

    public float Spacing { get => m_Spacing; set => Set(ref m_Spacing, value); }

    public TextAlign ChildAlignment { get => m_ChildAlignment; set => Set(ref m_ChildAlignment, value); }

    /// <summary>Gives the children the width that they want; else they keep the one they have.</summary>
    public bool ControlsWidth { get => m_ControlsWidth; set => Set(ref m_ControlsWidth, value); }

    public bool ControlsHeight { get => m_ControlsHeight; set => Set(ref m_ControlsHeight, value); }

    /// <summary>Shares the room that is left over out among all children.</summary>
    public bool ExpandsWidth { get => m_ExpandsWidth; set => Set(ref m_ExpandsWidth, value); }

    public bool ExpandsHeight { get => m_ExpandsHeight; set => Set(ref m_ExpandsHeight, value); }

    /// <summary>Along which the children stand one after the other.</summary>
    protected abstract Axis MainAxis { get; }

    /// <summary>
    /// Along the main axis sizes add up; across it the largest one counts. Sizes of 30 and 50 with
    /// padding 5 on both sides and spacing 10 give 80 + 10 + 10 = 100 along the axis, but 50 + 10 =
    /// 60 across it.
    /// </summary>
    public float PreferredSize(Axis axis)
    {
        float size = 0;
        int count = 0;
        IReadOnlyList<Transform> children = Transform.Children;
        for (int i = 0; i < children.Count; i++)
        {
            if (Arranged(children[i]) is { } child)
            {
                float wanted = SizeOf(child, axis);
                size = axis == MainAxis ? size + wanted : Math.Max(size, wanted);
                count++;
            }
        }

        // The lower bound of 0 keeps an empty group from subtracting a spacing.
        return size + PaddingBefore(axis) + PaddingAfter(axis) + (axis == MainAxis ? m_Spacing * Math.Max(0, count - 1) : 0);
    }

    void ILayoutController.Arrange(Axis axis)
    {
        List<UiTransform> children = ListPool<UiTransform>.Take();
        IReadOnlyList<Transform> all = Transform.Children;
        for (int i = 0; i < all.Count; i++)
        {
            if (Arranged(all[i]) is { } child)
            {
                children.Add(child);
            }
        }

        float room = ((UiTransform)Transform).Size.Along(axis) - PaddingBefore(axis) - PaddingAfter(axis);
        if (axis == MainAxis)
        {
            ArrangeInLine(children, axis, room);
        }
        else
        {
            foreach (UiTransform child in children)
            {
                // A controlled child fills the room if it expands or has a flexible share, and
                // otherwise is at most as large as the room. Where there is room for 100, a child
                // that wants 140 gets 100 if controlled, but stays at 140 if not.
                float size = Controls(axis) && (Expands(axis) || FlexibleShare(child, axis) > 0)
                    ? room
                    : Math.Min(SizeOf(child, axis), Controls(axis) ? room : float.MaxValue);
                Place(child, axis, PaddingBefore(axis) + ((room - size) * AlignmentAlong(axis)), size);
            }
        }

        ListPool<UiTransform>.Return(children);
    }

    protected override void OnEnable() => ((UiTransform)Transform).AddLayoutController(this, first: false);

    protected override void OnDisable() => ((UiTransform)Transform).RemoveLayoutController(this);

    /// <summary>
    /// The first loop sums up what the children want, the second hands out the difference to the
    /// room. With room 200, spacing 10 and children of 50 and 70, 70 is left; at one share each,
    /// the slots become 85 and 105, starting at 0 and 95 after the padding.
    /// </summary>
    private void ArrangeInLine(List<UiTransform> children, Axis axis, float room)
    {
        float used = m_Spacing * Math.Max(0, children.Count - 1);
        float shares = 0, shrinkable = 0;
        foreach (UiTransform child in children)
        {
            float size = SizeOf(child, axis);
            used += size;
            shares += ShareOf(child, axis);
            // A hint of 0 or more fixes the size; without one, or with the default of -1, a
            // controlled child can shrink.
            shrinkable += CanShrink(child, axis) ? size : 0;
        }

        // Negative when the children want too much. With room 100 for children of 50 and 70 and
        // spacing 10 it is -30; if both can shrink, each keeps 1 - 30 / 120 = 0.75 of its size,
        // giving 37.5 and 52.5.
        float left = room - used;
        float perShare = shares > 0 && left > 0 ? left / shares : 0;

        // Where there is too little room, long texts give way and wrap.
        float kept = left < 0 && shrinkable > 0 ? Math.Max(0, 1 + (left / shrinkable)) : 1;
        // Children that grew or shrank start right at the padding. If none could do either, the
        // whole rest is aligned, and a negative rest moves the start back before the padding
        // unless the alignment is 0.
        bool isFull = perShare > 0 || kept < 1;
        float place = PaddingBefore(axis) + (isFull ? 0 : left * AlignmentAlong(axis));
        foreach (UiTransform child in children)
        {
            float size = SizeOf(child, axis) * (CanShrink(child, axis) ? kept : 1);
            float slot = size + (perShare * ShareOf(child, axis));
            // A child whose size isn't controlled keeps it and is only aligned within its slot.
            float shown = Controls(axis) ? slot : size;
            Place(child, axis, place + ((slot - shown) * AlignmentAlong(axis)), shown);
            place += slot + m_Spacing;
        }
    }

    /// <param name="child">One of the group's.</param>
    /// <param name="axis">The direction meant.</param>
    /// <param name="place">From the group's left or top edge.</param>
    /// <param name="size">What the child gets.</param>
    private void Place(UiTransform child, Axis axis, float place, float size)
    {
        // Only the given axis is touched, as the other has its own turn. The position is that of
        // the pivot: place 20, size 100 and a pivot of 0.5 give 70 from the left edge, or -70 from
        // the top, since Y points up.
        if (axis == Axis.Horizontal)
        {
            child.AnchorMin = child.AnchorMin with { X = 0 };
            child.AnchorMax = child.AnchorMax with { X = 0 };
            child.SizeDelta = child.SizeDelta with { X = size };
            child.AnchoredPosition = child.AnchoredPosition with { X = place + (size * child.Pivot.X) };
        }
        else
        {
            child.AnchorMin = child.AnchorMin with { Y = 1 };
            child.AnchorMax = child.AnchorMax with { Y = 1 };
            child.SizeDelta = child.SizeDelta with { Y = size };
            child.AnchoredPosition = child.AnchoredPosition with { Y = -place - (size * (1 - child.Pivot.Y)) };
        }
    }

    /// <summary>
    /// A fitter on the child runs only after the group, so the child's present size may be
    /// outdated; the preferred size is what the fitter will set.
    /// </summary>
    private float SizeOf(UiTransform child, Axis axis) =>
        Controls(axis) || child.Owner.GetComponent<ContentSizeFitter>()?.Fits(axis) == true
            ? child.PreferredSize(axis)
            : child.Size.Along(axis);

    /// <summary>
    /// Expanding gives each child at least one share, and a larger flexible hint wins: hints of 3
    /// and 0 split a rest of 80 into 60 and 20.
    /// </summary>
    private float ShareOf(UiTransform child, Axis axis) => Math.Max(Expands(axis) ? 1 : 0, FlexibleShare(child, axis));

    /// <summary>A size that a layout hint names stays.</summary>
    private bool CanShrink(UiTransform child, Axis axis) =>
        Controls(axis) && !(child.Owner.GetComponent<LayoutHint>()?.PreferredSize(axis) >= 0);

    private static float FlexibleShare(UiTransform child, Axis axis) => child.Owner.GetComponent<LayoutHint>()?.Flexible.Along(axis) ?? 0;

    /// <summary>
    /// Null for children to be passed over, which then take up neither room nor spacing.
    /// </summary>
    private static UiTransform? Arranged(Transform child) =>
        child is UiTransform rectangle && child.Owner.ActiveSelf && child.Owner.GetComponent<LayoutHint>()?.IgnoresLayout != true
            ? rectangle
            : null;

    private bool Controls(Axis axis) => axis == Axis.Horizontal ? m_ControlsWidth : m_ControlsHeight;

    private bool Expands(Axis axis) => axis == Axis.Horizontal ? m_ExpandsWidth : m_ExpandsHeight;

    /// <summary>
    /// Vertical places count from the top, so the top padding comes first.
    /// </summary>
    private float PaddingBefore(Axis axis) => axis == Axis.Horizontal ? m_Padding.X : m_Padding.W;

    private float PaddingAfter(Axis axis) => axis == Axis.Horizontal ? m_Padding.Z : m_Padding.Y;

    private float AlignmentAlong(Axis axis) => axis == Axis.Horizontal ? m_ChildAlignment.Across() : m_ChildAlignment.Down();

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Loop.Ui.MarkChanged();
    }
}

public sealed class HorizontalLayoutGroup : LayoutGroup
{
    protected override Axis MainAxis => Axis.Horizontal;
}

public sealed class VerticalLayoutGroup : LayoutGroup
{
    protected override Axis MainAxis => Axis.Vertical;
}
