/*
 * Keeps a content transform moving behind a viewport. Drags, wheel steps, bar values, the
 * NormalizedPosition setter and the gliding or springing back in OnLateFrame all end in MoveBy,
 * which places the content, asks Beyond how far it has left its ends, corrects that and raises
 * OnValueChanged. The position is held twice, exact and rounded to pixels, and Exact reconciles
 * the two when other code has moved the content. FollowLayout runs the other way: it decides which
 * bars are needed, sizes the viewport and then sets the bars without notifying, so that they don't
 * move the content in return. Y grows upwards, and content that fits rests at the upper left.
 */
using System.Numerics;

namespace Engine.Ui;

public enum ScrollMovement : byte
{
    /// <summary>Gives way a little beyond the ends and comes back.</summary>
    Elastic,

    /// <summary>Stops at the ends.</summary>
    Clamped,
}

public enum ScrollbarVisibility : byte
{
    /// <summary>
    /// Shown even when the content fits.
    /// </summary>
    Permanent,
    /// <summary>
    /// Hidden while the content fits; this alone doesn't resize the viewport.
    /// </summary>
    AutoHide,

    /// <summary>The viewport takes the room of a hidden bar.</summary>
    AutoHideAndExpandViewport,
}

/// <summary>Shows a part of something larger and moves it with the pointer, the wheel and its bars.</summary>
[Requires(typeof(UiTransform))]
public class ScrollRect : Component, IDragTarget, IWheelTarget
{
    /// <summary>
    /// In units of the content's position for each wheel step.
    /// </summary>
    private const float WheelStep = 48;
    /// <summary>
    /// A glide at 1000 units per second is down to 135 a second later, whatever the frame rate.
    /// </summary>
    private const float SpeedLeftAfterSecond = 0.135f;
    /// <summary>
    /// In units per second. The decay alone would never reach zero, so slower glides are ended.
    /// </summary>
    private const float SlowestSpeed = 8;

    [Stored("content")]
    private UiTransform? m_Content;

    [Stored("viewport")]
    private UiTransform? m_Viewport;

    [Stored("horizontal")]
    private bool m_Horizontal = true;

    [Stored("vertical")]
    private bool m_Vertical = true;

    [Stored("movement")]
    private ScrollMovement m_Movement;

    [Stored("horizontalScrollbar")]
    private Scrollbar? m_HorizontalScrollbar;

    [Stored("verticalScrollbar")]
    private Scrollbar? m_VerticalScrollbar;

    [Stored("horizontalScrollbarVisibility")]
    private ScrollbarVisibility m_HorizontalScrollbarVisibility;

    [Stored("verticalScrollbarVisibility")]
    private ScrollbarVisibility m_VerticalScrollbarVisibility;

    [Stored("horizontalScrollbarSpacing")]
    private float m_HorizontalScrollbarSpacing;

    [Stored("verticalScrollbarSpacing")]
    private float m_VerticalScrollbarSpacing;

    [Stored("onValueChanged")]
    private ChangeEvent m_OnValueChanged = new();

    /// <summary>
    /// The unrounded position, and below it the rounded one last written to the content. They may
    /// differ by up to half a pixel.
    /// </summary>
    private Vector2 m_Exact;
    private Vector2 m_Applied;
    /// <summary>
    /// Where the pointer was pressed, in the viewport's space; m_ContentStart is the content's
    /// exact position at that time. Each drag step is measured from this pair.
    /// </summary>
    private Vector2 m_DragStart;
    private Vector2 m_ContentStart;
    private Vector2 m_Velocity;
    /// <summary>
    /// The exact position at the previous frame of a drag, from which OnLateFrame takes the speed.
    /// </summary>
    private Vector2 m_Before;
    /// <summary>
    /// The pointer that holds the content, or null. While it is set, neither the glide nor the
    /// spring runs.
    /// </summary>
    private PointerEvent? m_Drag;

    public UiTransform? Content { get => m_Content; set => Set(ref m_Content, value); }

    /// <summary>What the content is seen through; the scroll view itself when none is set.</summary>
    public UiTransform? Viewport { get => m_Viewport; set => Set(ref m_Viewport, value); }

    public bool Horizontal { get => m_Horizontal; set => Set(ref m_Horizontal, value); }

    public bool Vertical { get => m_Vertical; set => Set(ref m_Vertical, value); }

    public ScrollMovement Movement { get => m_Movement; set => Set(ref m_Movement, value); }

    public Scrollbar? HorizontalScrollbar
    {
        get => m_HorizontalScrollbar;
        set => Replace(ref m_HorizontalScrollbar, value, FollowHorizontalBar);
    }

    public Scrollbar? VerticalScrollbar { get => m_VerticalScrollbar; set => Replace(ref m_VerticalScrollbar, value, FollowVerticalBar); }

    public ScrollbarVisibility HorizontalScrollbarVisibility
    {
        get => m_HorizontalScrollbarVisibility;
        set => Set(ref m_HorizontalScrollbarVisibility, value);
    }

    public ScrollbarVisibility VerticalScrollbarVisibility
    {
        get => m_VerticalScrollbarVisibility;
        set => Set(ref m_VerticalScrollbarVisibility, value);
    }

    /// <summary>Between the viewport and the bar.</summary>
    public float HorizontalScrollbarSpacing { get => m_HorizontalScrollbarSpacing; set => Set(ref m_HorizontalScrollbarSpacing, value); }

    public float VerticalScrollbarSpacing { get => m_VerticalScrollbarSpacing; set => Set(ref m_VerticalScrollbarSpacing, value); }

    /// <summary>Gets the normalized position whenever the content has moved.</summary>
    public ChangeEvent OnValueChanged => m_OnValueChanged;

    /// <summary>Which part is seen: (0, 0) the lower left end of the content, (1, 1) the upper right one.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            if (!m_Content.IsAlive())
            {
                // The upper left, as for content that fits.
                return new Vector2(0, 1);
            }

            // With content 300 high in a view 100 high, 200 are hidden. If the content's lower
            // edge lies 200 below the view's, the result is 200 / 200 = 1, the top. Clamping keeps
            // the value within 0 to 1 while elastic content is pulled beyond an end.
            Vector2 hidden = HiddenSize, start = View.Min - ContentArea.Min;
            return new Vector2(
                hidden.X > 0 ? Math.Clamp(start.X / hidden.X, 0, 1) : 0,
                hidden.Y > 0 ? Math.Clamp(start.Y / hidden.Y, 0, 1) : 1);
        }

        set
        {
            if (m_Content.IsAlive())
            {
                // The sizes must be current before the hidden part is measured.
                Loop.Ui.UpdateLayout();
                // The way below is measured from the rounded place, but MoveBy adds it to the
                // exact one. Stop makes both equal, so no fraction of a pixel is left over.
                Stop();
                // In the example above, 0.5 from the top gives 0 - 100 + 200 = 100: the content
                // rises by 100. A direction with nothing hidden isn't moved.
                Vector2 hidden = HiddenSize, way = View.Min - (hidden * value) - ContentArea.Min;
                MoveBy(new Vector2(hidden.X > 0 ? way.X : 0, hidden.Y > 0 ? way.Y : 0));
            }
        }
    }

    private UiTransform ViewTransform => m_Viewport.IsAlive() ? m_Viewport : (UiTransform)Transform;

    /// <summary>
    /// Without a canvas, one unit counts as one pixel.
    /// </summary>
    private float PixelsPerUnit => Canvas.RootOf(Transform)?.ScaleFactor ?? 1;

    private Rect View => ViewTransform.Rect;

    /// <summary>Where the content lies, as the viewport sees it.</summary>
    private Rect ContentArea
    {
        get
        {
            // Only the local position is added, so the result fits the viewport's space when the
            // content is its direct child, neither turned nor scaled.
            Rect rect = m_Content!.Rect;
            Vector3 place = m_Content.LocalPosition;
            return rect with { X = rect.X + place.X, Y = rect.Y + place.Y };
        }
    }

    /// <summary>
    /// Never negative: content smaller than the view hides nothing.
    /// </summary>
    private Vector2 HiddenSize => Vector2.Max(Vector2.Zero, ContentArea.Size - View.Size);

    /// <summary>
    /// The way counts from the press and not from where the drag was noticed, so the content
    /// catches up with the pointer. The check of m_Drag has to come before TryFromScreen, which
    /// would overwrite the start point of the drag that is under way.
    /// </summary>
    public void OnDragBegin(PointerEvent pointer)
    {
        // A second finger doesn't pull at what the first one holds.
        if (!m_Content.IsAlive() || m_Drag != null || !ViewTransform.TryFromScreen(pointer.PressPosition, out m_DragStart))
        {
            return;
        }

        m_Drag = pointer;
        Stop();
        m_Before = m_ContentStart = Exact;
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (m_Drag == pointer && m_Content.IsAlive() && ViewTransform.TryFromScreen(pointer.Position, out Vector2 point))
        {
            // The target comes from the start of the drag and not from the last step. Otherwise
            // the resistance beyond an end would be applied again to what it had already
            // shortened.
            Vector2 way = Allowed(point - m_DragStart);
            MoveBy(m_ContentStart + way - Exact, gives: m_Movement == ScrollMovement.Elastic);
        }
    }

    /// <summary>
    /// Only the holding pointer lets go. The speed remains, and OnLateFrame glides on with it.
    /// </summary>
    public void OnDragEnd(PointerEvent pointer) => m_Drag = m_Drag == pointer ? null : m_Drag;

    public void OnWheel(PointerEvent pointer)
    {
        if (m_Content.IsAlive())
        {
            // Most mice have only a vertical wheel, so a horizontal-only view scrolls with that.
            Vector2 steps = m_Vertical
                ? new Vector2(-pointer.Wheel.X, -pointer.Wheel.Y)
                : new Vector2(pointer.Wheel.Y - pointer.Wheel.X, 0);
            // A wheel step ends a glide. It doesn't give way, so it stops at the ends even when
            // the movement is elastic.
            m_Velocity = default;
            MoveBy(Allowed(steps) * WheelStep);
        }
    }

    /// <summary>After the content or the view has got another size.</summary>
    internal void FollowLayout()
    {
        if (!m_Content.IsAlive())
        {
            return;
        }

        // Comes first, since it can resize the viewport, on which both the ends and the bars'
        // values depend.
        ShowBars();
        // Elastic content is left to the spring in OnLateFrame, and content that is held or
        // gliding to the code that moves it.
        if (m_Drag == null && m_Velocity == default && Beyond() is var beyond && beyond != default && m_Movement == ScrollMovement.Clamped)
        {
            MoveBy(-beyond);
        }

        PlaceBars();
    }

    protected override void OnEnable()
    {
        m_HorizontalScrollbar?.OnValueChanged.AddListener(FollowHorizontalBar);
        m_VerticalScrollbar?.OnValueChanged.AddListener(FollowVerticalBar);
        Loop.Ui.Add(this);
    }

    protected override void OnDisable()
    {
        // No drag or glide may go on when the view is enabled again.
        m_Drag = null;
        m_Velocity = default;
        m_HorizontalScrollbar?.OnValueChanged.RemoveListener(FollowHorizontalBar);
        m_VerticalScrollbar?.OnValueChanged.RemoveListener(FollowVerticalBar);
        Loop.Ui.Remove(this);
    }

    protected override void OnLateFrame()
    {
        float seconds = Time.UnscaledDelta;
        // The speed of a drag is divided by this time, so a frame without duration is passed over.
        if (!m_Content.IsAlive() || seconds <= 0)
        {
            return;
        }

        if (m_Drag != null)
        {
            // Smoothed: the last frame before the release is a poor measure of the speed.
            m_Velocity = Vector2.Lerp(m_Velocity, (Exact - m_Before) / seconds, Math.Min(1, seconds * 10));
            m_Before = Exact;
            return;
        }

        Vector2 beyond = m_Movement == ScrollMovement.Elastic ? Beyond() : default;
        if (beyond != default)
        {
            m_Velocity = default;
            // Each frame covers a share of the rest, a fifth at 60 frames per second. Below half a
            // unit the whole rest is taken, or the approach would never end.
            Vector2 back = beyond.Length() < 0.5f ? beyond : beyond * Math.Min(1, seconds * 12);
            // Without giving way, MoveBy would put the content at the end at once and there would
            // be no spring.
            MoveBy(-back, gives: true);
        }
        else if (m_Velocity != default)
        {
            m_Velocity *= MathF.Pow(SpeedLeftAfterSecond, seconds);
            if (m_Velocity.Length() < SlowestSpeed)
            {
                m_Velocity = default;
            }

            MoveBy(m_Velocity * seconds, gives: m_Movement == ScrollMovement.Elastic);
        }
    }

    // The content's position before rounding. It is drawn on whole pixels, so that its text stays sharp.
    private Vector2 Exact
    {
        get
        {
            Vector2 place = m_Content!.AnchoredPosition;
            // Someone else has moved the content, so their position replaces both of ours.
            if (place != m_Applied)
            {
                m_Exact = m_Applied = place;
            }

            return m_Exact;
        }
    }

    /// <summary>
    /// Also drops the fraction that rounding had kept back, so that the next move starts from what
    /// is seen.
    /// </summary>
    private void Stop()
    {
        m_Velocity = default;
        m_Exact = m_Applied;
    }

    /// <summary>
    /// Moves by a way in content units and then deals with the ends. Locked directions must be zero
    /// in the way already: Beyond ignores them and wouldn't take the move back.
    /// </summary>
    private void MoveBy(Vector2 way, bool gives = false)
    {
        if (way == default)
        {
            return;
        }

        Vector2 from = Exact;
        // Placed first, because Beyond measures where the content really lies.
        Place(from + way);
        Vector2 beyond = Beyond();
        if (beyond != default)
        {
            // The farther beyond the end, the harder it gets.
            Place(gives ? from + way - (beyond * (beyond.Length() / (beyond.Length() + 120))) : from + way - beyond);
        }

        // Also raised when an end has taken back the whole way.
        m_OnValueChanged.Invoke(NormalizedPosition);
    }

    private void Place(Vector2 exact)
    {
        float scale = PixelsPerUnit;
        m_Exact = exact;
        // At a scale of 1.5, 10.1 becomes 15.15 pixels, is rounded to 15 and written as 10. The
        // exact value is kept, so slow moves of less than a pixel add up instead of being rounded
        // away each time.
        m_Applied = new Vector2(MathF.Round(exact.X * scale), MathF.Round(exact.Y * scale)) / scale;
        m_Content!.AnchoredPosition = m_Applied;
    }

    /// <summary>
    /// How far the content has left the ends that it should reach. Content smaller than the view stays at its upper left.
    /// </summary>
    private Vector2 Beyond()
    {
        // Positive to the right and upwards; moving by the negative result brings the content
        // back. With a view from 0 to 100 and content from -220 to 80, x is 80 - 100 = -20, so it
        // must go right by 20.
        Rect view = View, content = ContentArea;
        float x = content.Width <= view.Width || content.X > view.X ? content.X - view.X : Math.Min(0, content.XMax - view.XMax);
        float y = content.Height <= view.Height || content.YMax < view.YMax ? content.YMax - view.YMax : Math.Max(0, content.Y - view.Y);
        Vector2 beyond = Allowed(new Vector2(x, y));

        // On whole pixels it can't always reach an end exactly, and would tremble there for ever.
        float near = 0.51f / PixelsPerUnit;
        // Rounding leaves up to half a pixel, so anything below 0.51 pixels counts as having
        // arrived.
        return new Vector2(MathF.Abs(beyond.X) < near ? 0 : beyond.X, MathF.Abs(beyond.Y) < near ? 0 : beyond.Y);
    }

    private Vector2 Allowed(Vector2 way) => new(m_Horizontal ? way.X : 0, m_Vertical ? way.Y : 0);

    private void ShowBars()
    {
        // One bar takes room from the other direction, which may then need its own.
        Vector2 content = ContentArea.Size, room = ((UiTransform)Transform).Size;
        // Thickness together with spacing: what the bar takes from the viewport.
        float height = BarSize(m_HorizontalScrollbar, Axis.Vertical) + m_HorizontalScrollbarSpacing;
        float width = BarSize(m_VerticalScrollbar, Axis.Horizontal) + m_VerticalScrollbarSpacing;
        // Measured against the whole scroll view and not the viewport, whose size depends on the
        // outcome. In a room of 100 by 100 with bars of 10, content of 150 by 95 needs no vertical
        // bar at first, but the horizontal one leaves only 90, so then it does.
        bool needsVertical = m_Vertical && content.Y > room.Y + 0.01f;
        bool needsHorizontal = m_Horizontal && content.X > room.X - (needsVertical && m_VerticalScrollbar.IsAlive() ? width : 0) + 0.01f;
        needsVertical |= m_Vertical && needsHorizontal && m_HorizontalScrollbar.IsAlive() && content.Y > room.Y - height + 0.01f;
        bool hasHorizontal = Show(m_HorizontalScrollbar, m_HorizontalScrollbarVisibility, needsHorizontal);
        bool hasVertical = Show(m_VerticalScrollbar, m_VerticalScrollbarVisibility, needsVertical);

        if (m_Viewport.IsAlive()
            && (Expands(m_HorizontalScrollbar, m_HorizontalScrollbarVisibility)
                || Expands(m_VerticalScrollbar, m_VerticalScrollbarVisibility)))
        {
            // A bar that isn't shown gives its margin back.
            m_Viewport.Fill(right: hasVertical ? width : 0, bottom: hasHorizontal ? height : 0);
        }

        // Two bars leave the corner free, or one would cover the other's end.
        if (Expands(m_HorizontalScrollbar, m_HorizontalScrollbarVisibility) && Expands(m_VerticalScrollbar, m_VerticalScrollbarVisibility))
        {
            UiTransform across = m_HorizontalScrollbar!.UiTransform, upright = m_VerticalScrollbar!.UiTransform;
            (across.AnchorMin, across.AnchorMax) = (across.AnchorMin with { X = 0 }, across.AnchorMax with { X = 1 });
            (upright.AnchorMin, upright.AnchorMax) = (upright.AnchorMin with { Y = 0 }, upright.AnchorMax with { Y = 1 });
            // With both anchors at the ends, the negative size shortens the bar by the other's
            // thickness. The positions below make up for the pivot: a width of 10 and a pivot of
            // 0.5 give -5, which keeps the left end in place. The upright bar keeps its upper end.
            across.SizeDelta = across.SizeDelta with { X = hasVertical ? -width : 0 };
            upright.SizeDelta = upright.SizeDelta with { Y = hasHorizontal ? -height : 0 };
            across.AnchoredPosition = across.AnchoredPosition with { X = across.SizeDelta.X * across.Pivot.X };
            upright.AnchoredPosition = upright.AnchoredPosition with { Y = upright.SizeDelta.Y * (upright.Pivot.Y - 1) };
        }
    }

    private static bool Expands(Scrollbar? bar, ScrollbarVisibility visibility) =>
        bar.IsAlive() && visibility == ScrollbarVisibility.AutoHideAndExpandViewport;

    private static float BarSize(Scrollbar? bar, Axis axis) => bar.IsAlive() ? bar.UiTransform.Size.Along(axis) : 0;

    private static bool Show(Scrollbar? bar, ScrollbarVisibility visibility, bool isNeeded)
    {
        if (!bar.IsAlive())
        {
            return false;
        }

        bool isShown = isNeeded || visibility == ScrollbarVisibility.Permanent;
        bar.Owner.SetActive(isShown);
        return isShown;
    }

    private void PlaceBars()
    {
        // At least one unit, so that empty content doesn't divide by zero. A view of 100 over
        // content of 400 gives a handle of a quarter of the track; Scrollbar.Set limits larger
        // shares to 1.
        Vector2 position = NormalizedPosition, view = View.Size, content = Vector2.Max(Vector2.One, ContentArea.Size);
        if (m_HorizontalScrollbar.IsAlive())
        {
            m_HorizontalScrollbar.Set(position.X, view.X / content.X, notify: false);
        }

        if (m_VerticalScrollbar.IsAlive())
        {
            m_VerticalScrollbar.Set(position.Y, view.Y / content.Y, notify: false);
        }
    }

    /// <summary>
    /// The other direction is read back and set again unchanged, apart from an overshoot, which the
    /// clamped value ends.
    /// </summary>
    private void FollowHorizontalBar(float value) => NormalizedPosition = NormalizedPosition with { X = value };

    private void FollowVerticalBar(float value) => NormalizedPosition = NormalizedPosition with { Y = value };

    /// <summary>
    /// Listeners are attached only while this is enabled; OnEnable attaches them otherwise. Adding
    /// one here in a disabled view would make the bar call twice later.
    /// </summary>
    private void Replace(ref Scrollbar? bar, Scrollbar? value, Action<float> follow)
    {
        bar?.OnValueChanged.RemoveListener(follow);
        Set(ref bar, value);
        if (IsActiveAndEnabled)
        {
            bar?.OnValueChanged.AddListener(follow);
        }
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        Loop.Ui.MarkChanged();
    }

    /// <summary>Gets the normalized position.</summary>
    public class ChangeEvent : EngineEvent<Vector2>;
}
