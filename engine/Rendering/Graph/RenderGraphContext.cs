namespace Engine.Rendering;

/// <summary>What a pass draws through.</summary>
public readonly record struct RenderGraphContext(RenderGraph Graph, RenderContext Context, CommandBuffer Commands);
