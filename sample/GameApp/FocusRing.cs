/*
 * Remembers across frames whether a key or a pointer was pressed last, and after a key lays its
 * image around the selected element.
 */
using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Ui;

namespace GameApp;

/// <summary>Frames what has the keyboard on its own canvas, from the first key until the next click.</summary>
[Requires(typeof(Image))]
[ExecutionOrder(1)]
public sealed class FocusRing : Component
{
    private const float Gap = 4;

    private bool m_UsesKeys;

    protected override void OnLateFrame()
    {
        foreach (InputEvent input in Loop.Input.Events)
        {
            // Events are taken in order, so the last press decides: a key and then a click gives
            // false. Other kinds change nothing.
            m_UsesKeys = input.Kind == InputEventKind.KeyDown || (m_UsesKeys && input.Kind != InputEventKind.PointerDown);
        }

        Image ring = GetComponent<Image>()!;
        UiTransform? target = m_UsesKeys ? Loop.Ui.Selection.Selected?.Transform as UiTransform : null;
        ring.Enabled = target != null && target.Owner.GetComponentInParent<Canvas>() == Owner.GetComponentInParent<Canvas>();
        if (target != null && ring.Enabled)
        {
            // The target may have another parent, so its centre goes through screen space into the
            // coordinates of the ring's parent.
            ring.UiTransform.AnchoredPosition = ((UiTransform)Transform.Parent!).FromScreen(target.ScreenCenter);
            ring.UiTransform.Size = target.Size + new Vector2(2 * Gap);
        }
    }
}
