/*
 * Records a pass that draws the source texture into the destination through the shared blit
 * helper. Only the destination is declared as a colour target; the source is kept as a handle, and
 * both are resolved to textures when the pass runs.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>Copies a finished stack from its own texture to where it is shown.</summary>
public static class FinalBlitPass
{
    private static readonly ProfilingSampler sampler_FinalBlit = new("Final Blit");

    internal static void BuildPass(
        RenderGraph renderGraph, ref RenderingData renderingData, TextureHandle src, TextureHandle dest, Material blitMat, Blitter blitter)
    {
        RenderGraphPass<PassData> pass = renderGraph.AddPass<PassData>("Final Blit", sampler_FinalBlit);
        pass.Data.source = src;
        pass.Data.destination = pass.UseColor(dest);
        pass.Data.renderingData = renderingData;
        pass.Data.blitMaterial = blitMat;
        pass.Data.blitter = blitter;
        pass.SetFunction(static (data, context) =>
        {
            // Taken by reference because the helper wants one, which also avoids copying a large
            // struct. It points into the pass's own copy, not the caller's data.
            ref CameraData cameraData = ref data.renderingData.cameraData;
            RenderingUtils.FinalBlit(
                data.renderingData.commandBuffer, ref cameraData,
                context.Graph.Resolve(data.source), context.Graph.Resolve(data.destination),
                cameraData.isSceneViewCamera ? LoadAction.DontCare : LoadAction.Load, StoreAction.Store,
                data.blitMaterial, 0, data.blitter);
        });
    }

    private sealed class PassData
    {
        public Material blitMaterial = null!;
        public Blitter blitter = null!;
        public TextureHandle source;
        public TextureHandle destination;
        public RenderingData renderingData;
    }
}
