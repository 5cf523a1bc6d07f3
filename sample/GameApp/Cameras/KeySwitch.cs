using Engine;
using Engine.Input;
using Engine.Ui;

namespace GameApp;

/// <summary>Turns objects on and off with a key, or with a click on its own image, which fades while they are off.</summary>
internal sealed class KeySwitch : Component, IClickTarget
{
    [Stored("key")]
    private Key m_Key;

    [Stored("targets")]
    private SceneObject[] m_Targets = [];

    private bool m_IsDown;

    public void OnPointerClick(PointerEvent pointer) => Toggle();

    protected override void OnFrame()
    {
        foreach (InputEvent input in Loop.Input.Events)
        {
            if (input.Key != m_Key || input.Kind is not (InputEventKind.KeyDown or InputEventKind.KeyUp))
            {
                continue;
            }

            // A held key is reported again and again.
            bool isDown = input.Kind == InputEventKind.KeyDown;
            if (isDown && !m_IsDown)
            {
                Toggle();
            }

            m_IsDown = isDown;
        }
    }

    private void Toggle()
    {
        bool on = !m_Targets[0].ActiveSelf;
        foreach (SceneObject target in m_Targets)
        {
            target.SetActive(on);
        }

        if (Owner.TryGetComponent(out Image? image))
        {
            image.Color = image.Color.WithAlpha(on ? 1 : 0.45f);
        }
    }
}
