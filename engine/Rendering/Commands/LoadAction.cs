namespace Engine.Rendering;

/// <summary>What a target holds when drawing into it begins. It saves a copy on devices that draw in tiles.</summary>
public enum LoadAction
{
    Load,
    DontCare,
}
