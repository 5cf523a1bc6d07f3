/*
 * Records a pass that passes the source picture to each capture action in list order, together
 * with the command buffer to record into. The handle is resolved while the pass runs, not when it
 * is built.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>Gives the camera's finished picture to those who asked for it.</summary>
internal static class CapturePass
{
    private static readonly ProfilingSampler s_Capture = new("Capture");

    public static void BuildPass(RenderGraph renderGraph, TextureHandle source, ref RenderingData renderingData)
    {
        RenderGraphPass<PassData> pass = renderGraph.AddPass<PassData>("Capture", s_Capture);
        pass.Data.source = source;
        pass.Data.renderingData = renderingData;
        pass.SetFunction(static (data, context) =>
        {
            // The list may be null on the camera data, so callers build this pass only when there
            // are actions.
            foreach (Action<RenderTexture?, CommandBuffer> action in data.renderingData.cameraData.captureActions!)
            {
                action(context.Graph.Resolve(data.source), context.Commands);
            }
        });
    }

    private sealed class PassData
    {
        public TextureHandle source;
        public RenderingData renderingData;
    }
}
