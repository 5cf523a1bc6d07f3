namespace Engine.Ui;

/// <summary>
/// Controls that code draws anew in every frame, in pixels from the screen's top left. They are backed by ordinary controls,
/// so they take pointers and keys like all others, and aren't repainted while they stay the same.
/// </summary>
public sealed class ImmediateGui
{
    // Above the game's screens, below its dialogs.
    private const int SortingOrder = 500;

    private readonly List<GuiControl> m_Controls = [];
    private SceneObject? m_Canvas;
    private bool m_IsInPass;
    private int m_Drawn;

    internal ImmediateGui(GameLoop loop) => loop.Attach(LoopPhase.ImmediateGui, RunPass);

    /// <summary>Raised once a frame: the only time to draw.</summary>
    public event Action? Pass;

    public GuiSkin Skin => field ??= Resources.Load<GuiSkin>(nameof(GuiSkin)) ?? new GuiSkin();

    public void Label(Rect area, string text) => Next(isButton: false).Show(area, text, Skin.Label);

    public void Box(Rect area, string text) => Next(isButton: false).Show(area, text, Skin.Box);

    /// <summary>Whether it was clicked since the last pass.</summary>
    public bool Button(Rect area, string text)
    {
        GuiControl button = Next(isButton: true);
        button.Show(area, text, Skin.Button);
        return button.TakeClick();
    }

    private void RunPass()
    {
        m_Drawn = 0;
        m_IsInPass = true;
        foreach (Action draw in Delegate.EnumerateInvocationList(Pass))
        {
            LifeCycle.Guard(draw, static d => d());
        }

        m_IsInPass = false;
        DropUndrawn();
        if (m_Drawn == 0)
        {
            m_Canvas?.DestroyNow();
            m_Canvas = null;
        }
    }

    /// <summary>Calls are told apart by their order within the pass.</summary>
    private GuiControl Next(bool isButton)
    {
        if (!m_IsInPass)
        {
            throw new InvalidOperationException("Immediate-mode controls can only be drawn during a pass.");
        }

        // The canvas goes with a scene like any other object.
        if (!m_Canvas.IsAlive())
        {
            m_Controls.Clear();
            m_Drawn = 0;
            m_Canvas = new SceneObject(nameof(ImmediateGui));
            m_Canvas.AddComponent<Canvas>().SortingOrder = SortingOrder;
        }

        if (m_Drawn == m_Controls.Count || m_Controls[m_Drawn].IsButton != isButton)
        {
            DropUndrawn();
            m_Controls.Add(new GuiControl(m_Canvas.Transform, isButton));
        }

        return m_Controls[m_Drawn++];
    }

    private void DropUndrawn()
    {
        while (m_Controls.Count > m_Drawn)
        {
            m_Controls[^1].Destroy();
            m_Controls.RemoveAt(m_Controls.Count - 1);
        }
    }
}
