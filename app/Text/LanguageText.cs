/*
 * Fills the text components beside it with the text that a key gives, asking a static method of
 * the game that is found by reflection. Creation, enabling and start each try again until a text
 * has been set; Refresh does it anew at any time. The method found is shared by all instances in a
 * static field.
 */
using System.Reflection;
using Engine;
using Engine.Ui;

/// <summary>Gives a label its text by key, from the game's own texts as soon as the game is there.</summary>
public class LanguageText : Component
{
    private static Func<string, string?>? s_LangResolver;

    [Stored]
    private string m_LanguageKey = "";

    private RichText? m_RichText;
    private Text? m_Text;
    private bool m_TextComponentsCached;
    private bool m_HasAppliedText;

    public void Refresh()
    {
        // A flag, not a null check, so that a component that is missing isn't looked for on every
        // refresh.
        if (!m_TextComponentsCached)
        {
            m_TextComponentsCached = true;
            m_RichText = GetComponent<RichText>();
            m_Text = GetComponent<Text>();
        }

        // Cleared first, so that a failed refresh leaves the old text but is tried again by the
        // next RefreshIfNeeded.
        m_HasAppliedText = false;
        if (string.IsNullOrEmpty(m_LanguageKey)
            || (!m_RichText.IsAlive() && !m_Text.IsAlive())
            || Resolve(m_LanguageKey) is not { Length: > 0 } text)
        {
            return;
        }

        if (m_RichText.IsAlive())
        {
            m_RichText.Text = text;
        }

        if (m_Text.IsAlive())
        {
            m_Text.Text = text;
        }

        m_HasAppliedText = true;
    }

    public void RefreshIfNeeded()
    {
        if (!m_HasAppliedText)
        {
            Refresh();
        }
    }

    protected override void OnCreate() => RefreshIfNeeded();

    protected override void OnEnable() => RefreshIfNeeded();

    protected override void OnStart() => RefreshIfNeeded();

    // Whatever goes wrong in the game's code, the label keeps the text of its scene.
    private static string Resolve(string key)
    {
        try
        {
            return FindResolver()?.Invoke(key) ?? "";
        }
        catch
        {
            return "";
        }
    }

    private static Func<string, string?>? FindResolver()
    {
        if (s_LangResolver != null)
        {
            return s_LangResolver;
        }

        const BindingFlags AnyStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (Assembly module in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (module.GetType("GameApp.UIUtil")?.GetMethod("Lang", AnyStatic, [typeof(string)]) is { } lang)
            {
                return s_LangResolver = lang.CreateDelegate<Func<string, string?>>();
            }
        }

        // Null isn't remembered, so a later call finds the method once its assembly is loaded.
        return null;
    }
}
