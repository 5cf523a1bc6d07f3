namespace Engine.Rendering;

/// <summary>What becomes of a target's picture when drawing into it ends.</summary>
public enum StoreAction
{
    Store,
    DontCare,
}
