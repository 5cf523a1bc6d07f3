namespace Engine.Rendering;

/// <summary>The name of a render graph's recording, and the context and buffer that it executes into.</summary>
public readonly record struct RenderGraphParameters(string ExecutionName, RenderContext Context, CommandBuffer Commands)
{
    /// <summary>No effect: the graph doesn't tell frames apart by it.</summary>
    public long FrameIndex { get; init; }
}
