/*
 * Records a pass that draws the overlay UI over the colour target. The UI is drawn through the
 * context and not the command buffer, so the pass has to keep the two in step itself.
 */
using Engine.Rendering;

namespace Render.Pipeline.Passes;

public static class DrawScreenSpaceUIPass
{
    private static readonly ProfilingSampler s_DrawUI = new("Draw UI");

    internal static void BuildPass(
        RenderGraph renderGraph, ref TextureHandle colorBuffer, ref TextureHandle depthBuffer, ref RenderingData renderingData)
    {
        RenderGraphPass<PassData> pass = renderGraph.AddPass<PassData>("Draw Screen Space UI Pass - Overlay", s_DrawUI);
        pass.UseColor(colorBuffer);
        pass.UseDepth(depthBuffer, DepthAccess.ReadWrite);
        pass.Data.cmd = renderingData.commandBuffer;
        pass.Data.camera = renderingData.cameraData.camera;
        pass.SetFunction(static (data, context) =>
        {
            // The context draws at once, so flush the buffer first: its commands belong below the UI.
            context.Context.Execute(data.cmd);
            // Executing leaves the commands in the buffer; without clearing, they would run again
            // at the next flush.
            data.cmd.Clear();
            context.Context.DrawOverlayUi(data.camera);
        });
    }

    private sealed class PassData
    {
        public CommandBuffer cmd = null!;
        public Camera camera = null!;
    }
}
