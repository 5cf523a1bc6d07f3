/*
 * Filters materials by render queue for RendererList; with both bounds included, 2500 counts as
 * Opaque and 2501 as Transparent, never as both.
 */
namespace Engine.Rendering;

/// <summary>A range of render queues, including both bounds.</summary>
public readonly record struct RenderQueueRange(int Lower, int Upper)
{
    public static RenderQueueRange Opaque { get; } = new(0, 2500);

    public static RenderQueueRange Transparent { get; } = new(2501, 5000);

    public static RenderQueueRange All { get; } = new(0, 5000);

    public bool Contains(int queue) => queue >= Lower && queue <= Upper;
}
