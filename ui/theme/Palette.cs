using Engine;

namespace Theme;

/// <summary>The product's colours. Code takes them from here; scene files hold the same values.</summary>
public static class Palette
{
    /// <summary>Behind everything.</summary>
    public static readonly Color Paper = Color.Parse("#fff6e9");

    /// <summary>Cards, dialogs and fields.</summary>
    public static readonly Color Card = Color.Parse("#ffffff");

    /// <summary>Quiet areas on a card: tracks, rows, idle tabs.</summary>
    public static readonly Color Sand = Color.Parse("#f6ead9");

    /// <summary>Skies, and areas that tell something.</summary>
    public static readonly Color Mist = Color.Parse("#d6ecff");

    /// <summary>Lines and outlines.</summary>
    public static readonly Color Line = Color.Parse("#e9d8c1");

    /// <summary>Text and dark areas.</summary>
    public static readonly Color Ink = Color.Parse("#3b2f4a");

    /// <summary>Text of second rank.</summary>
    public static readonly Color Muted = Color.Parse("#8b7d94");

    /// <summary>What the person is to press next.</summary>
    public static readonly Color Accent = Color.Parse("#ff7a45");

    /// <summary>Done, switched on, well.</summary>
    public static readonly Color Leaf = Color.Parse("#3cb878");

    /// <summary>Links and things to know.</summary>
    public static readonly Color Sky = Color.Parse("#3f8cff");

    /// <summary>Rewards.</summary>
    public static readonly Color Gold = Color.Parse("#ffb62e");

    /// <summary>Failures, and what can't be undone.</summary>
    public static readonly Color Berry = Color.Parse("#e5484d");
}
