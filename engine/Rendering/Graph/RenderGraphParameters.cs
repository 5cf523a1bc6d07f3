namespace Engine.Rendering;

/// <summary>For whom a render graph is recorded, and what it executes into.</summary>
public readonly record struct RenderGraphParameters(string ExecutionName, RenderContext Context, CommandBuffer Commands)
{
    public long FrameIndex { get; init; }
}
