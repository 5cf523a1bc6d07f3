namespace Skeleton.Gpu;

/// <summary>Something that an animation tells the game at a certain moment.</summary>
public sealed class AnimationEvent(float time, string name, int intValue, float floatValue, string? stringValue)
{
    /// <summary>Seconds from the start of the animation.</summary>
    public float time { get; } = time;

    public string name { get; } = name;

    public int intValue { get; } = intValue;

    public float floatValue { get; } = floatValue;

    public string? stringValue { get; } = stringValue;
}
