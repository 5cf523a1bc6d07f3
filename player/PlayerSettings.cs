using Engine;

namespace Player;

/// <summary>What the packaged game calls itself.</summary>
internal sealed class PlayerSettings : ConfigurationAsset
{
    /// <summary>Shown in the window's title bar and on the launch screen.</summary>
    [Stored]
    public string? Title;

    /// <summary>The name of its folder among the user's application data; no other game may have the same.</summary>
    [Stored]
    public string? DataFolder;
}
