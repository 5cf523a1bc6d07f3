namespace Engine.Rendering;

/// <summary>What becomes of a target's picture when drawing into it ends. No effect: it is always kept.</summary>
public enum StoreAction
{
    Store,
    DontCare,
}
