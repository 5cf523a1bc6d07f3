/*
 * Records the passes of one camera into the render graph and then runs them. For each camera the
 * targets are chosen first, then come the frame's setup, the clear, the depth, opaque and
 * transparent objects and the overlay UI, and last the capture and the copy to the back buffer.
 * The active handles and m_TargetIsBackbuffer carry the choice of targets to the later steps.
 * m_UseIntermediateTexture lasts longer: a base camera sets it and its overlays reuse it, so the
 * base must be recorded before them.
 */
using Engine.Graphics;
using Engine.Rendering;
using Render.Pipeline.Passes;

namespace Render.Pipeline;

public sealed partial class Simple2DRP
{
    private const DepthFormat k_DepthStencilFormat = DepthFormat.Depth24Stencil8;

    /// <summary>
    /// Used for opaque and transparent objects alike; the queue range given to each pass tells them
    /// apart.
    /// </summary>
    private static readonly ShaderTag[] s_DefualtShaderTagIds = [new("SRPDefaultUnlit"), new("ForwardBase")];
    private static readonly ShaderTag[] s_DpethOnlyTagIds = [new("DepthOnly")];

    private readonly RenderGraph m_RenderGraph;
    private readonly Material m_BlitMat;
    private readonly Blitter m_Blitter;
    private readonly RenderGraphFrameResources frameResources = new();
    /// <summary>
    /// Handles are valid for one recording only, so both are assigned anew for each camera before a
    /// pass uses them.
    /// </summary>
    private TextureHandle m_ActiveRenderGraphColor;
    private TextureHandle m_ActiveRenderGraphDepth;
    private bool m_TargetIsBackbuffer;

    // A base camera decides it for its whole stack.
    private bool m_UseIntermediateTexture;

    /// <summary>
    /// The constructor made both and nothing replaces them, so no camera can be drawn after this.
    /// </summary>
    protected override void Dispose(bool disposing)
    {
        m_Blitter.Dispose();
        m_RenderGraph.Dispose();
    }

    private void RecordAndExecuteRenderGraph(RenderGraph renderGraph, RenderContext context, ref RenderingData renderingData)
    {
        // The sampler is cached for each camera, so its name isn't put together again every frame.
        string executionName = Profiling.TryGetOrAddCameraSampler(renderingData.cameraData.camera).Name;
        renderGraph.Begin(new RenderGraphParameters(executionName, context, renderingData.commandBuffer)
        {
            FrameIndex = renderingData.cameraData.camera.Time.FrameCount,
        });
        try
        {
            RecordRenderGraph(renderGraph, ref renderingData);
        }
        catch
        {
            // Execute won't be reached, so the recording begun above has to be dropped before
            // another camera can begin its own. The bare throw keeps the exception's stack trace.
            renderGraph.Abandon();
            throw;
        }

        // Up to here the passes were only recorded; their work is carried out now.
        renderGraph.Execute();
    }

    private void RecordRenderGraph(RenderGraph renderGraph, ref RenderingData renderingData)
    {
        // Must come first: the three steps after it read the handles and the flag that it sets.
        CreateRenderGraphCameraRenderTargets(renderGraph, ref renderingData);
        OnBeforeRendering(renderGraph, ref renderingData);
        OnMainRendering(renderGraph, ref renderingData);
        OnAfterRendering(renderGraph, ref renderingData);
    }

    private void CreateRenderGraphCameraRenderTargets(RenderGraph renderGraph, ref RenderingData renderingData)
    {
        ref CameraData cameraData = ref renderingData.cameraData;
        // Imported even when the camera draws to an intermediate texture, because the final copy
        // writes to it.
        frameResources.backBufferColor = renderGraph.Import(cameraData.targetTexture, cameraData.pixelRect);
        // An overlay can't decide for itself. The last one resolves the target, so the test could
        // give false for it, and it would draw straight to the back buffer while the base camera's
        // picture is still in the texture.
        if (cameraData.renderType == CameraRenderType.Base)
        {
            m_UseIntermediateTexture = RequiresColorAndDepthTextures(ref cameraData);
        }

        if (!m_UseIntermediateTexture)
        {
            // The imported target serves as both colour and depth, so both handles are the same.
            m_ActiveRenderGraphColor = frameResources.backBufferColor;
            m_ActiveRenderGraphDepth = frameResources.backBufferColor;
            m_TargetIsBackbuffer = true;
            return;
        }

        // The cameras of a stack ask for the same textures one after another, and so draw onto one picture.
        RenderTextureDescriptor color = cameraData.cameraTargetDescriptor;
        color.HasMipMaps = false;
        color.GeneratesMipMaps = false;
        // Depth gets a texture of its own below, so this one holds colour alone.
        color.DepthFormat = DepthFormat.None;
        frameResources.cameraColor = RenderingUtils.ReAllocateIfNeeded(
            renderGraph, ref color, FilterMode.Bilinear, WrapMode.Clamp, name: "_CameraTargetAttachment");

        RenderTextureDescriptor depth = cameraData.cameraTargetDescriptor;
        depth.HasMipMaps = false;
        depth.GeneratesMipMaps = false;
        depth.BindsMultisampled = false;
        // Without a colour format the description is of a depth texture only.
        depth.ColorFormat = null;
        depth.DepthFormat = k_DepthStencilFormat;
        frameResources.cameraDepth = RenderingUtils.ReAllocateIfNeeded(
            renderGraph, ref depth, FilterMode.Point, WrapMode.Clamp, name: "_CameraDepthAttachment");

        m_ActiveRenderGraphColor = frameResources.cameraColor;
        m_ActiveRenderGraphDepth = frameResources.cameraDepth;
        m_TargetIsBackbuffer = false;
    }

    /// <summary>A stack is composed in an intermediate texture; so is a picture that must be read before it is shown.</summary>
    private static bool RequiresColorAndDepthTextures(ref CameraData cameraData) =>
        (RequiresIntermediateColorTexture(ref cameraData) && !cameraData.isPreviewCamera) || !cameraData.resolveFinalTarget;

    private static bool RequiresIntermediateColorTexture(ref CameraData cameraData)
    {
        // Such a base camera has overlays to come, which need a texture to draw onto.
        if (cameraData.renderType == CameraRenderType.Base && !cameraData.resolveFinalTarget)
        {
            return true;
        }

        // With a target texture of its own, a camera needs a second one only if the opaque picture
        // is to be read. Capture actions don't count here, as they do below.
        if (cameraData.targetTexture != null && !cameraData.isSceneViewCamera)
        {
            return cameraData.requiresOpaqueTexture;
        }

        // Reached by cameras without a target texture and by the scene view, which always gets
        // true here.
        return cameraData.requiresOpaqueTexture || cameraData.captureActions != null
            || cameraData.cameraTargetDescriptor.Dimension != TextureDimension.Plane || cameraData.isSceneViewCamera;
    }

    private void OnBeforeRendering(RenderGraph renderGraph, ref RenderingData renderingData) =>
        InitFramePass.Execute(renderGraph, ref renderingData, m_TargetIsBackbuffer);

    private void OnMainRendering(RenderGraph renderGraph, ref RenderingData renderingData)
    {
        ref CameraData cameraData = ref renderingData.cameraData;
        // An overlay must not clear colour, or the picture below it would be lost. ResolveStack
        // passes no component, so its record gives None and the finished picture stays as it is
        // for the copy.
        ClearFlags clearFlags = cameraData.renderType == CameraRenderType.Base ? ClearFlags.All
            : cameraData.clearDepth ? ClearFlags.Depth : ClearFlags.None;
        if (clearFlags != ClearFlags.None)
        {
            ClearTargetPass.BuildPass(
                renderGraph, m_ActiveRenderGraphColor, m_ActiveRenderGraphDepth, clearFlags, cameraData.backgroundColor);
        }

        // Depth goes first into the same target that the next passes use, so they can skip pixels
        // hidden behind nearer objects.
        DrawObjectsPass.BuildPass(renderGraph, m_ActiveRenderGraphColor, m_ActiveRenderGraphDepth, s_DpethOnlyTagIds,
            RenderQueueRange.Opaque, k_CommonOpaque, ref renderingData, Profiling.renderDepthOnly);
        DrawObjectsPass.BuildPass(renderGraph, m_ActiveRenderGraphColor, m_ActiveRenderGraphDepth, s_DefualtShaderTagIds,
            RenderQueueRange.Opaque, k_CommonOpaque, ref renderingData, Profiling.renderOpaque);
        // Transparent objects come after all opaque ones, since they blend over the colours
        // already there.
        DrawObjectsPass.BuildPass(renderGraph, m_ActiveRenderGraphColor, m_ActiveRenderGraphDepth, s_DefualtShaderTagIds,
            RenderQueueRange.Transparent, k_CommonTransparent, ref renderingData, Profiling.renderTransparent);
        if (cameraData.rendersOverlayUI)
        {
            // The handles go by reference, so the pass can replace them; the capture later reads
            // the colour handle as it was left here.
            DrawScreenSpaceUIPass.BuildPass(renderGraph, ref m_ActiveRenderGraphColor, ref m_ActiveRenderGraphDepth, ref renderingData);
        }
    }

    private void OnAfterRendering(RenderGraph renderGraph, ref RenderingData renderingData)
    {
        // Only the last drawn step of a stack goes on. The earlier cameras leave their picture in
        // the shared texture for the next one.
        if (!renderingData.cameraData.resolveFinalTarget)
        {
            return;
        }

        if (renderingData.cameraData.captureActions != null)
        {
            CapturePass.BuildPass(renderGraph, m_ActiveRenderGraphColor, ref renderingData);
        }

        // When the camera drew straight to the back buffer, the picture is already in place and
        // there is nothing to copy.
        if (!m_TargetIsBackbuffer)
        {
            FinalBlitPass.BuildPass(
                renderGraph, ref renderingData, frameResources.cameraColor, frameResources.backBufferColor, m_BlitMat, m_Blitter);
        }
    }
}
