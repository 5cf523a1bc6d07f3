/*
 * Holds the stored tints for five control states and the length of the fade between them, taking
 * whatever values are set without checking them.
 */
namespace Engine.Ui;

/// <summary>What a control's graphic is multiplied by in each state.</summary>
[Storable]
public sealed class StateColors
{
    /// <summary>
    /// White multiplies by one, so the graphic keeps its own color.
    /// </summary>
    [Stored("normal")]
    private Color m_Normal = Color.White;

    [Stored("hovered")]
    private Color m_Hovered = new(0.96f, 0.96f, 0.96f);

    [Stored("pressed")]
    private Color m_Pressed = new(0.78f, 0.78f, 0.78f);

    [Stored("selected")]
    private Color m_Selected = new(0.96f, 0.96f, 0.96f);

    /// <summary>
    /// The same grey as the default for pressed; only the fourth component, 0.5, sets it apart.
    /// </summary>
    [Stored("disabled")]
    private Color m_Disabled = new(0.78f, 0.78f, 0.78f, 0.5f);

    [Stored("fadeSeconds")]
    private float m_FadeSeconds = 0.1f;

    public Color Normal { get => m_Normal; set => m_Normal = value; }

    public Color Hovered { get => m_Hovered; set => m_Hovered = value; }

    public Color Pressed { get => m_Pressed; set => m_Pressed = value; }

    public Color Selected { get => m_Selected; set => m_Selected = value; }

    public Color Disabled { get => m_Disabled; set => m_Disabled = value; }

    public float FadeSeconds { get => m_FadeSeconds; set => m_FadeSeconds = value; }
}
