/*
 * Turns clicks of the primary pointer button and submits into one event; both meet in Click, which
 * raises it only while the button is active, enabled and interactable, and otherwise drops the
 * input.
 */
using Engine.Input;

namespace Engine.Ui;

/// <summary>A control that does something when it is clicked.</summary>
public class Button : Selectable, IClickTarget, ISubmitTarget
{
    [Stored("onClick")]
    private ClickEvent m_OnClick = new();

    public ClickEvent OnClick => m_OnClick;

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.Button == PointerButton.Primary)
        {
            Click();
        }
    }

    public virtual void OnSubmit() => Click();

    private void Click()
    {
        if (IsActiveAndEnabled && IsInteractable())
        {
            m_OnClick.Invoke();
        }
    }

    public class ClickEvent : EngineEvent;
}
