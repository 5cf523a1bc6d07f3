using System.Numerics;
using Engine.Input;

namespace Engine.Ui;

/// <summary>What sliders and scroll bars share: a handle that is dragged along a track.</summary>
public abstract class SlidingControl : Selectable, IDragTarget, IKeyTarget
{
    [Stored("handleRect")]
    private UiTransform? m_HandleRect;

    [Stored("direction")]
    private SlideDirection m_Direction;

    private float m_Grip;

    public UiTransform? HandleRect
    {
        get => m_HandleRect;
        set
        {
            m_HandleRect = value;
            Place();
        }
    }

    public SlideDirection Direction { get => m_Direction; set => SetDirection(value, includeRectLayouts: false); }

    protected Axis Axis => m_Direction.Axis();

    /// <summary>Where it stands, from 0 to 1.</summary>
    protected abstract float Position { get; set; }

    /// <summary>The fraction of the track that the handle covers; 0 where the handle has a fixed size.</summary>
    protected virtual float HandleShare => 0;

    /// <summary>What an arrow key adds.</summary>
    protected virtual float KeyStep => 0.1f;

    /// <summary>Whether a new press at an end leads on to the next control. A key that is held stops there.</summary>
    private protected virtual bool KeysLeaveAtEnds => false;

    /// <summary>With <paramref name="includeRectLayouts"/>, a change of axis also turns the control's rectangles.</summary>
    public void SetDirection(SlideDirection direction, bool includeRectLayouts)
    {
        bool turns = direction.Axis() != m_Direction.Axis();
        m_Direction = direction;
        if (includeRectLayouts && turns)
        {
            UiTransform.SwapAxes();
        }

        Place();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!TakesDrag(pointer) || !m_HandleRect.IsAlive())
        {
            return;
        }

        // A press on the handle keeps its offset within the handle; a press beside it moves the handle there.
        if (m_HandleRect.Covers(pointer.Position))
        {
            m_Grip = (m_HandleRect.FromScreen(pointer.Position) - m_HandleRect.Rect.Center).Along(Axis);
        }
        else
        {
            m_Grip = 0;
            MoveTo(pointer.Position);
        }
    }

    public virtual void OnDragBegin(PointerEvent pointer)
    {
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (TakesDrag(pointer))
        {
            MoveTo(pointer.Position);
        }
    }

    public virtual void OnDragEnd(PointerEvent pointer)
    {
    }

    public bool OnKey(in InputEvent input)
    {
        float step = input switch
        {
            { Kind: not InputEventKind.KeyDown } => 0,
            { Key: Key.Left } when Axis == Axis.Horizontal => -KeyStep,
            { Key: Key.Right } when Axis == Axis.Horizontal => KeyStep,
            { Key: Key.Down } when Axis == Axis.Vertical => -KeyStep,
            { Key: Key.Up } when Axis == Axis.Vertical => KeyStep,
            _ => 0,
        };
        if (step == 0 || !IsInteractable())
        {
            return false;
        }

        float next = Math.Clamp(Position + (m_Direction.IsReversed() ? -step : step), 0, 1);

        // Content that is rounded to whole pixels may never quite reach its end.
        bool wasAtEnd = Math.Abs(next - Position) < KeyStep / 10;
        Position = next;
        return !(wasAtEnd && KeysLeaveAtEnds && !input.IsRepeat);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Place();
    }

    /// <summary>Puts the handle where the value says.</summary>
    protected virtual void Place()
    {
        if (!m_HandleRect.IsAlive())
        {
            return;
        }

        float share = Math.Clamp(HandleShare, 0, 1);
        float from = (m_Direction.IsReversed() ? 1 - Position : Position) * (1 - share);
        m_HandleRect.AnchorMin = Vector2.Zero.With(Axis, from);
        m_HandleRect.AnchorMax = Vector2.One.With(Axis, from + share);
    }

    private bool TakesDrag(PointerEvent pointer) => pointer.Button == PointerButton.Primary && IsActiveAndEnabled && IsInteractable();

    private void MoveTo(Vector2 screenPosition)
    {
        if (!m_HandleRect.IsAlive() || m_HandleRect.Parent is not UiTransform track)
        {
            return;
        }

        Rect area = track.Rect;
        float length = area.Size.Along(Axis) * (1 - HandleShare);
        if (length <= 0 || !track.TryFromScreen(screenPosition, out Vector2 point))
        {
            return;
        }

        float place = (point - area.Min).Along(Axis) - m_Grip - (area.Size.Along(Axis) * HandleShare / 2);
        float position = Math.Clamp(place / length, 0, 1);
        Position = m_Direction.IsReversed() ? 1 - position : position;
    }
}
