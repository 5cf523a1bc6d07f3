/*
 * Lists the enabled toggles that have joined, switches the rest off when one goes on, and refuses
 * to let the last one go off unless none is allowed.
 */
namespace Engine.Ui;

/// <summary>Toggles of which at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> m_Toggles = [];

    [Stored("allowsNone")]
    private bool m_AllowsNone;

    /// <summary>Whether the one that is on can be switched off.</summary>
    public bool AllowsNone { get => m_AllowsNone; set => m_AllowsNone = value; }

    internal void Add(Toggle toggle)
    {
        if (m_Toggles.Contains(toggle))
        {
            return;
        }

        m_Toggles.Add(toggle);
        // A toggle that arrives switched on wins over the one that was on before.
        if (toggle.IsOn)
        {
            SwitchOthersOff(toggle, notify: true);
        }
    }

    internal void Remove(Toggle toggle) => m_Toggles.Remove(toggle);

    /// <summary>
    /// A toggle outside the list is free to go off; a listed one needs another that is on.
    /// </summary>
    internal bool MaySwitchOff(Toggle toggle) =>
        m_AllowsNone || !m_Toggles.Contains(toggle) || m_Toggles.Exists(t => t != toggle && t.IsOn);

    internal void SwitchOthersOff(Toggle toggle, bool notify)
    {
        // Works on a copy, since listeners run by SetIsOn may add or remove toggles.
        foreach (Toggle other in m_Toggles.ToArray())
        {
            if (other != toggle)
            {
                other.SetIsOn(false, notify);
            }
        }
    }
}
