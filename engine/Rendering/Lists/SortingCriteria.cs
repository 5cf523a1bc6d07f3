namespace Engine.Rendering;

/// <summary>What decides the order of draws. What is left equal keeps the order in which it came into the world.</summary>
[Flags]
public enum SortingCriteria
{
    None = 0,
    SortingLayer = 1,
    RenderQueue = 2,
    BackToFront = 4,

    /// <summary>Coarsely: draws at about the same distance may be reordered by other criteria.</summary>
    QuantizedFrontToBack = 8,
    OptimizeStateChanges = 16,
    CanvasOrder = 32,
    RendererPriority = 64,
}
