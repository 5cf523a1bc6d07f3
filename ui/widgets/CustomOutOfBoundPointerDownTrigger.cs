/*
 * Checks the touches of each frame and raises an event when one begins outside the component's
 * rectangle: OnEnable picks the camera for the test, OnFrame tests and invokes.
 */
using Engine;
using Engine.Input;
using Engine.Rendering;
using Engine.Ui;

namespace CustomUi;

/// <summary>Tells when a touch begins beside its rectangle, as to close a pop-up.</summary>
[Requires(typeof(UiTransform))]
public class CustomOutOfBoundPointerDownTrigger : Component
{
    [Stored]
    private PressDownEvent m_OnDownEvent = new();

    private UiTransform m_RectTrs = null!;
    private Camera? m_UICamera;

    public PressDownEvent OnDownEvent => m_OnDownEvent;

    protected override void OnEnable()
    {
        m_RectTrs = (UiTransform)Transform;
        m_UICamera = null;
        // An overlay canvas, or no canvas at all, leaves the camera null for the test.
        if (Owner.GetComponentInParent<Canvas>() is { Mode: not CanvasMode.Overlay } canvas)
        {
            m_UICamera = canvas.WorldCamera;
        }
    }

    protected override void OnFrame()
    {
        IReadOnlyList<Touch> touches = Loop.Input.Touches;
        for (int i = 0; i < touches.Count; i++)
        {
            Touch touch = touches[i];
            if (touch.Phase != TouchPhase.Began)
            {
                continue;
            }

            bool isInside = m_RectTrs.Covers(touch.Position, m_UICamera);
            EngineConsole.Info($"是否在区域内={isInside}, touchPos={touch.Position}");
            if (!isInside)
            {
                m_OnDownEvent.Invoke();
                // Stops at the first touch outside, so two of them in one frame raise the event
                // once.
                return;
            }
        }
    }

    public class PressDownEvent : EngineEvent;
}
