/*
 * Records a pass that draws one subset of the camera's gizmos onto existing colour and depth
 * targets. Gizmos are drawn by the context, so buffered commands are flushed around them to keep
 * the order.
 */
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>For callers that record a graph of their own: a frame has no gizmos.</summary>
public static class GizmosPass
{
    private static readonly ProfilingSampler profillingDrawGizmos = new("Setup Camera Parameters");

    public static void BuildPass(
        RenderGraph renderGraph, TextureHandle color, TextureHandle depth, GizmoSubset gizmoSubset, ref RenderingData renderingData)
    {
        RenderGraphPass<DrawGizmosPassData> pass = renderGraph.AddPass<DrawGizmosPassData>("Draw Gizmos Pass", profillingDrawGizmos);
        pass.UseColor(color);
        // Read access lets scene depth hide gizmos without gizmos changing it.
        pass.UseDepth(depth, DepthAccess.Read);
        pass.Data.renderingData = renderingData;
        pass.Data.gizmoSubset = gizmoSubset;
        pass.SetFunction(static (data, context) =>
        {
            CommandBuffer cmd = data.renderingData.commandBuffer;
            // Earlier commands must reach the context before the gizmos do, and the buffer is then
            // emptied so that they do not run twice.
            context.Context.Execute(cmd);
            cmd.Clear();
            context.Context.DrawGizmos(data.renderingData.cameraData.camera, data.gizmoSubset);
            context.Context.Execute(cmd);
            cmd.Clear();
        });
    }

    private sealed class DrawGizmosPassData
    {
        public RenderingData renderingData;
        public GizmoSubset gizmoSubset;
    }
}
