namespace Engine.Skeletons;

/// <summary>Something that happens at a time of an animation, such as a step or a hit.</summary>
public sealed record ClipEvent(float Time, string Name, int IntValue, float FloatValue, string? StringValue);
