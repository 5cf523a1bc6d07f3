namespace Engine.Rendering;

/// <summary>For whom a render graph is recorded, and what it executes into.</summary>
public readonly record struct RenderGraphParameters(string ExecutionName, RenderContext Context, CommandBuffer Commands)
{
    /// <summary>No effect: the graph doesn't tell frames apart by it.</summary>
    public long FrameIndex { get; init; }
}
