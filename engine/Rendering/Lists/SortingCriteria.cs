namespace Engine.Rendering;

/// <summary>What decides the order of draws. What is left equal keeps the order in which it came into the world.</summary>
[Flags]
public enum SortingCriteria
{
    None = 0,
    SortingLayer = 1,
    RenderQueue = 2,
    BackToFront = 4,

    /// <summary>Roughly: what is about equally far away may be grouped otherwise.</summary>
    QuantizedFrontToBack = 8,
    OptimizeStateChanges = 16,
    CanvasOrder = 32,
    RendererPriority = 64,
}
