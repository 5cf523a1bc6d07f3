using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>
/// Draws a frame's cameras in the order of their depth, each base camera with its stack of overlays.
/// This part walks the cameras; the others fill a camera's records and record its passes.
/// </summary>
public sealed partial class Simple2DRP : RenderPipeline
{
    private const uint k_DefaultRenderingLayerMask = 1;

    private readonly Comparison<Camera> cameraComparison = static (a, b) => ((int)a.Depth).CompareTo((int)b.Depth);

    internal Simple2DRP(Simple2DRPAsset asset)
    {
        GraphicsSettings.UsesPipelineBatcher = asset.supportsSRPBacher;
        GraphicsSettings.MsaaSamples = 0;
        Shader blitShader = asset.shaders.blitPS
            ?? throw new InvalidOperationException($"{nameof(Simple2DRPAsset)} '{asset.Name}' names no {nameof(asset.shaders.blitPS)}.");
        m_RenderGraph = new RenderGraph("Simple2DRPGraph");
        m_BlitMat = new Material(blitShader);
        m_Blitter = new Blitter();
    }

    public static Simple2DRPAsset? asset => GraphicsSettings.PipelineAsset as Simple2DRPAsset;

    /// <exception cref="ArgumentNullException">There is no camera.</exception>
    public static bool IsGameCamera(Camera? camera)
    {
        ArgumentNullException.ThrowIfNull(camera);
        return camera.Kind is CameraKind.Game or CameraKind.VR;
    }

    public void Render(RenderContext context, Camera[] cameras) => Render(context, new List<Camera>(cameras));

    public override void Render(RenderContext context, List<Camera> cameras)
    {
        using ProfilingSampler.Scope total = Profiling.Get(Simple2DRPProfileId.Simple2DRenderTotal).Open();
        try
        {
            using (Profiling.beginContextRendering.Open())
            {
                context.Events.RaiseFrameBegins(cameras);
            }

            GraphicsSettings.LightsUseLinearIntensity = GraphicsSettings.ActiveColorSpace == ColorSpace.Linear;
            GraphicsSettings.LightsUseColorTemperature = true;
            GraphicsSettings.DefaultRenderingLayerMask = k_DefaultRenderingLayerMask;
            SortCameras(cameras);
            foreach (Camera camera in cameras)
            {
                if (IsGameCamera(camera))
                {
                    RenderCameraStack(context, camera);
                }
                else
                {
                    BeginCamera(context, camera);
                    RenderSingleCameraInternal(context, camera);
                    EndCamera(context, camera);
                }
            }
        }
        finally
        {
            // Even if a camera threw: unused textures must be released, and FrameEnds must be raised.
            m_RenderGraph.EndFrame();
            using (Profiling.endContextRendering.Open())
            {
                context.Events.RaiseFrameEnds(cameras);
            }
        }
    }

    /// <summary>Draws one camera on its own.</summary>
    internal void RenderSingleCameraInternal(RenderContext context, Camera camera)
    {
        Simple2DCameraAdditionalData? additionalData = IsGameCamera(camera) ? camera.GetSimple2DCameraAdditionalData() : null;
        if (additionalData != null && additionalData.renderType != CameraRenderType.Base)
        {
            EngineConsole.Warning("Only Base cameras can be rendered with standalone RenderSingleCamera. Camera will be skipped.");
            return;
        }

        InitializeCameraData(camera, out CameraData cameraData);
        InitializeAdditionalCameraData(camera, additionalData, resolveFinalTarget: true, ref cameraData);
        RenderSingleCamera(context, ref cameraData);
    }

    /// <summary>Draws one camera from its finished record; false when it can see nothing.</summary>
    internal bool RenderSingleCamera(RenderContext context, ref CameraData cameraData)
    {
        if (!cameraData.camera.TryGetCullingParameters(out CullingParameters cullingParameters))
        {
            return false;
        }

        RenderPasses(context, ref cameraData, cullingParameters with { Host = cameraData.baseCamera ?? cameraData.camera });
        return true;
    }

    /// <summary>Without culling parameters the passes find nothing to draw.</summary>
    private void RenderPasses(RenderContext context, ref CameraData cameraData, CullingParameters? cullingParameters)
    {
        var cmd = CommandBuffer.Take();
        try
        {
            using (Profiling.TryGetOrAddCameraSampler(cameraData.camera).Open(cmd))
            {
                context.Execute(cmd);
                cmd.Clear();
                var renderingData = new RenderingData
                {
                    cameraData = cameraData,
                    cullingResults = cullingParameters is { } parameters ? context.Cull(parameters) : CullingResults.Empty,
                    commandBuffer = cmd,
                    perObjectData = PerObjectData.None,
                    supportsDynamicBatching = asset?.supportsDynamicBatching ?? false,
                };
                RecordAndExecuteRenderGraph(m_RenderGraph, context, ref renderingData);
            }

            context.Execute(cmd);
        }
        finally
        {
            CommandBuffer.Return(cmd);
        }

        using (Profiling.submit.Open())
        {
            context.Submit();
        }
    }

    private void RenderCameraStack(RenderContext context, Camera baseCamera)
    {
        using ProfilingSampler.Scope scope = Profiling.Get(Simple2DRPProfileId.RenderCameraStack).Open();
        if (baseCamera.GetSimple2DCameraAdditionalData() is not { renderType: CameraRenderType.Base } additionalData)
        {
            return;
        }

        // Event handlers may change the stack, so its entries are settled before the first of them runs.
        List<Camera> overlays = ListPool<Camera>.Take();
        try
        {
            int lastActiveOverlay = FindOverlays(additionalData, overlays);

            BeginCamera(context, baseCamera);
            InitializeCameraData(baseCamera, out CameraData baseCameraData);
            InitializeAdditionalCameraData(baseCamera, additionalData, lastActiveOverlay < 0, ref baseCameraData);
            bool hasPicture = RenderSingleCamera(context, ref baseCameraData);
            EndCamera(context, baseCamera);

            // Without the base camera's picture there is nothing to draw over.
            for (int i = 0; hasPicture && i <= lastActiveOverlay; i++)
            {
                bool isLast = i == lastActiveOverlay;
                if (!RenderOverlay(context, overlays[i], baseCameraData, isLast) && isLast)
                {
                    ResolveStack(context, baseCameraData);
                }
            }
        }
        finally
        {
            ListPool<Camera>.Return(overlays);
        }
    }

    /// <summary>False when it sees nothing or is no longer an active overlay: an event handler may have changed it.</summary>
    private bool RenderOverlay(RenderContext context, Camera overlay, CameraData cameraData, bool resolveFinalTarget)
    {
        if (!overlay.IsActiveAndEnabled || overlay.GetSimple2DCameraAdditionalData() is not { renderType: CameraRenderType.Overlay } data)
        {
            return false;
        }

        cameraData.baseCamera = cameraData.camera;
        cameraData.camera = overlay;
        BeginCamera(context, overlay);
        InitializeAdditionalCameraData(overlay, data, resolveFinalTarget, ref cameraData);
        bool isDrawn = overlay.IsActiveAndEnabled && RenderSingleCamera(context, ref cameraData);
        EndCamera(context, overlay);
        return isDrawn;
    }

    /// <summary>Copies a stack's picture to its target when the last overlay, which normally does that, wasn't drawn.</summary>
    private void ResolveStack(RenderContext context, CameraData cameraData)
    {
        cameraData.baseCamera = cameraData.camera;
        InitializeAdditionalCameraData(cameraData.camera, null, resolveFinalTarget: true, ref cameraData);
        RenderPasses(context, ref cameraData, cullingParameters: null);
    }

    /// <summary>Collects a stack's overlays.</summary>
    /// <returns>The place among them of the last active one, which finishes the picture; -1 when there is none.</returns>
    private static int FindOverlays(Simple2DCameraAdditionalData additionalData, List<Camera> overlays)
    {
        List<Camera?> stack = additionalData.cameraStack!;
        if (stack.Exists(static entry => !entry.IsAlive()))
        {
            additionalData.UpdateCameraStack();
        }

        foreach (Camera? entry in stack)
        {
            CameraRenderType type = entry!.GetSimple2DCameraAdditionalData()?.renderType ?? CameraRenderType.Base;
            if (type == CameraRenderType.Overlay)
            {
                overlays.Add(entry!);
            }
            else
            {
                EngineConsole.Warning($"Stack can only contain Overlay cameras. The camera: {entry!.Name} "
                    + $"has a type {type.GetName()} that is not supported. Will skip rendering.");
            }
        }

        return overlays.FindLastIndex(static overlay => overlay.IsActiveAndEnabled);
    }

    // An insertion sort: cameras are few and mostly in order already, and equal depths must keep their order.
    private void SortCameras(List<Camera> cameras)
    {
        for (int i = 1; i < cameras.Count; i++)
        {
            Camera moved = cameras[i];
            int place = i;
            for (; place > 0 && cameraComparison(cameras[place - 1], moved) > 0; place--)
            {
                cameras[place] = cameras[place - 1];
            }

            cameras[place] = moved;
        }
    }

    private static void BeginCamera(RenderContext context, Camera camera)
    {
        using (Profiling.beginCameraRendering.Open())
        {
            context.Events.RaiseCameraBegins(camera);
        }
    }

    private static void EndCamera(RenderContext context, Camera camera)
    {
        using (Profiling.endCameraRendering.Open())
        {
            context.Events.RaiseCameraEnds(camera);
        }
    }
}
