namespace Engine.Rendering;

/// <summary>What a target holds when drawing into it begins. No effect: only devices that draw in tiles gain by it.</summary>
public enum LoadAction
{
    Load,
    DontCare,
}
