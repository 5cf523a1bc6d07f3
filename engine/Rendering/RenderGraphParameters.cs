namespace Engine.Rendering;

/// <summary>For whom a render graph is recorded, and what it executes into.</summary>
public readonly record struct RenderGraphParameters(string ExecutionName, RenderContext Context, CommandBuffer Commands)
{
    public long FrameIndex { get; init; }
}

/// <summary>What a pass draws through.</summary>
public readonly record struct RenderGraphContext(RenderGraph Graph, RenderContext Context, CommandBuffer Commands);
