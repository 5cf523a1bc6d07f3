/*
 * Records a pass that clears a colour and a depth target. The clear command names no texture: it
 * acts on the targets that the pass has bound, which is why both are declared through UseColor and
 * UseDepth first.
 */
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline.Passes;

internal static class ClearTargetPass
{
    private static readonly ProfilingSampler s_ClearProfilingSampler = new("Clear Targets");

    public static void BuildPass(
        RenderGraph graph, TextureHandle activeRenderGraphColor, TextureHandle activeRenderGraphDepth,
        ClearFlags clearFlags, Color clearColor)
    {
        RenderGraphPass<PassData> pass = graph.AddPass<PassData>("Clear Targets Pass", s_ClearProfilingSampler);
        pass.Data.color = pass.UseColor(activeRenderGraphColor);
        // Clearing depth changes it, so write access is declared even if the flags leave depth
        // alone.
        pass.Data.depth = pass.UseDepth(activeRenderGraphDepth, DepthAccess.Write);
        pass.Data.clearFlags = clearFlags;
        pass.Data.clearColor = clearColor;
        pass.SetFunction(static (data, context) => context.Commands.Clear(data.clearFlags, data.clearColor));
    }

    private sealed class PassData
    {
        public TextureHandle color;
        public TextureHandle depth;
        public ClearFlags clearFlags;
        public Color clearColor;
    }
}
