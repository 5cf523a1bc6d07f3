namespace Skeleton.Gpu;

/// <summary>Describes one baked animation, for the game's logic and for tools.</summary>
public struct InstancingAnimationInfo
{
    public string? animationName;
    public int frameOffset;
    public int frameCount;
    public int fps;

    public readonly bool IsValid => frameCount > 0 && fps > 0;
}
