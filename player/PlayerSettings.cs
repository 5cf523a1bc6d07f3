using Engine;

namespace Player;

/// <summary>What the packaged game calls itself.</summary>
internal sealed class PlayerSettings : ConfigurationAsset
{
    /// <summary>Of the window and the launch screen.</summary>
    [Stored]
    public string? Title;

    /// <summary>The name of its folder among the user's application data; no other game may have the same.</summary>
    [Stored]
    public string? DataFolder;
}
