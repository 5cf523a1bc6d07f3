using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>All that the passes of one camera's frame work with.</summary>
public struct RenderingData
{
    public CameraData cameraData;
    public CullingResults cullingResults;
    public CommandBuffer commandBuffer;
    public PerObjectData perObjectData;
    public bool supportsDynamicBatching;
}
