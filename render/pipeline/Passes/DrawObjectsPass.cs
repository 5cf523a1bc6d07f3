/*
 * Records a pass that draws a filtered and sorted set of renderers into the given colour and depth
 * targets. BuildPass only stores the choices; the renderer list is created and drawn when the
 * graph runs the function.
 */
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>Draws what the camera sees of some queues, with the passes that have one of the tags.</summary>
public static class DrawObjectsPass
{
    internal static void BuildPass(
        RenderGraph renderGraph, TextureHandle colorTarget, TextureHandle depthTarget, ShaderTag[] shaderTagIds,
        RenderQueueRange renderQueueRange, SortingCriteria sortingCriteria, ref RenderingData renderingData,
        ProfilingSampler profilingSampler)
    {
        RenderGraphPass<PassData> pass = renderGraph.AddPass<PassData>("Draw Objects Pass", profilingSampler);
        pass.Data.albedo = pass.UseColor(colorTarget);
        pass.Data.depth = pass.UseDepth(depthTarget, DepthAccess.Write);
        pass.Data.shaderTagIds = shaderTagIds;
        pass.Data.renderQueueRange = renderQueueRange;
        pass.Data.sortingCriteria = sortingCriteria;
        // A ref parameter cannot be captured by a lambda, and this one is static as well, so what
        // it needs travels in the pass data. The copy keeps the camera values as they are at
        // recording.
        pass.Data.renderingData = renderingData;
        pass.SetFunction(static (data, context) =>
        {
            // Tags, queue range and sorting together decide which renderers are drawn, with which
            // shader pass and in what order.
            RendererListSettings settings = RenderingUtils.CreateRenderListParams(
                data.shaderTagIds, data.renderQueueRange, data.sortingCriteria, ref data.renderingData);
            context.Commands.DrawRenderers(context.Context.CreateRendererList(settings));
        });
    }

    private sealed class PassData
    {
        public TextureHandle albedo;
        public TextureHandle depth;
        public ShaderTag[] shaderTagIds = [];
        public RenderQueueRange renderQueueRange;
        public SortingCriteria sortingCriteria;
        public RenderingData renderingData;
    }
}
