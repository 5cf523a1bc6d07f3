/*
 * Runs a list of effects when the toggle plays its state, on top of what the base toggle does.
 * OnCreate gathers the three stored lists into m_AllEffects, and PlayEffect passes IsOn to each
 * entry's Apply, which picks the entry's selected or normal value. Pointer events drive a separate
 * press animation on the toggle's own transform. The merged list is pooled: it is taken in
 * OnCreate and given back in OnDestroy, and while it is null PlayEffect runs only the base effect.
 */
using Engine;
using Engine.Graphics;
using Engine.Ui;

namespace CustomUi;

/// <summary>A toggle that recolours graphics, swaps pictures and shows or hides objects as it goes on and off.</summary>
public class CustomToggle : Toggle
{
    [Stored]
    private ClickScaleTransition? m_ScaleTransition = new();

    [Stored]
    private List<NodeActiveChange>? m_NodeActiveChanges;

    [Stored]
    private List<GraphicColorChange>? m_GraphicColorChanges;

    [Stored]
    private List<ImageSpriteChange>? m_ImageSpriteChanges;

    private List<IChangeEffect>? m_AllEffects;

    public interface IChangeEffect
    {
        void Apply(bool isOn);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        m_ScaleTransition?.PlayDownScaleAnim();
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        m_ScaleTransition?.PlayUpScaleAnim();
    }

    public override void OnPointerExit(PointerEvent pointer)
    {
        base.OnPointerExit(pointer);
        // Leaving while pressed must also undo the press scale, as the pointer may come up
        // elsewhere.
        m_ScaleTransition?.PlayUpScaleAnim();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Overrides whatever navigation and transition were stored with the toggle.
        CloseTransitionAndNavigation();
        InitEffectChanges();
        m_ScaleTransition?.SetTarget(Transform);
    }

    protected override void PlayEffect(bool instant)
    {
        base.PlayEffect(instant);

        // What an effect shows may destroy the toggle, and the list is gone with it.
        for (int i = 0; i < m_AllEffects?.Count; i++)
        {
            // Apply may null the field, so the loop reads it afresh on each pass instead of
            // holding a local; a null count makes the comparison false.
            m_AllEffects[i].Apply(IsOn);
        }
    }

    protected override void OnDisable()
    {
        // Disabling may come in the middle of a press, so the scale isn't left to the up
        // animation.
        m_ScaleTransition?.ResetDefaultScale();
        base.OnDisable();
    }

    protected override void OnDestroy()
    {
        if (m_AllEffects != null)
        {
            ListPool<IChangeEffect>.Return(m_AllEffects);
            // Nulling keeps PlayEffect off a list that the pool may already have lent to another
            // toggle.
            m_AllEffects = null;
        }

        base.OnDestroy();
    }

    /// <summary>Colours first, then pictures, then what is shown: a hidden object appears in its final look.</summary>
    private void InitEffectChanges()
    {
        m_AllEffects ??= ListPool<IChangeEffect>.Take();
        // Emptied first, so that a second run wouldn't list the effects twice.
        m_AllEffects.Clear();
        m_AllEffects.AddRange(m_GraphicColorChanges ?? []);
        m_AllEffects.AddRange(m_ImageSpriteChanges ?? []);
        m_AllEffects.AddRange(m_NodeActiveChanges ?? []);
    }

    private void CloseTransitionAndNavigation()
    {
        Navigation.Mode = NavigationMode.None;
        Transition = Transition.None;
    }

    [Storable]
    public class GraphicColorChange : IChangeEffect
    {
        [Stored]
        private Graphic? m_Graphic;

        [Stored]
        private Color m_Normal = Color.White;

        [Stored]
        private Color m_Selected = Color.White;

        public void Apply(bool isOn)
        {
            if (m_Graphic.IsAlive())
            {
                m_Graphic.Color = isOn ? m_Selected : m_Normal;
            }
        }
    }

    [Storable]
    public class ImageSpriteChange : IChangeEffect
    {
        [Stored]
        private Image? m_Image;

        [Stored]
        private Sprite? m_Normal;

        [Stored]
        private Sprite? m_Selected;

        public void Apply(bool isOn)
        {
            if (m_Image.IsAlive())
            {
                // A stored null is assigned as well, so an unset picture clears the image's
                // sprite.
                m_Image.Sprite = isOn ? m_Selected : m_Normal;
            }
        }
    }

    [Storable]
    public class NodeActiveChange : IChangeEffect
    {
        [Stored]
        private UiTransform? m_Target;

        [Stored]
        private VisiblilityState m_Normal;

        [Stored]
        private VisiblilityState m_Selected;

        public enum VisiblilityState : byte
        {
            /// <summary>Leaves the object as it is.</summary>
            None = 0,
            Show = 1,
            Hide = 2,
        }

        public void Apply(bool isOn)
        {
            // With m_Normal None and m_Selected Show, switching on shows the target and switching
            // off leaves it shown.
            VisiblilityState state = isOn ? m_Selected : m_Normal;
            if (m_Target.IsAlive() && state != VisiblilityState.None)
            {
                m_Target.Owner.SetActive(state == VisiblilityState.Show);
            }
        }
    }
}
