using Table;

namespace GameApp;

/// <summary>What the app's own labels ask the game for.</summary>
public static class UIUtil
{
    /// <summary>The text of a key; empty when there is none.</summary>
    public static string Lang(string key) => GameTables.Texts.GetValueOrDefault(key, "");
}
