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
            // Whatever a camera did: textures age, and who waits for the frame's end hears of it.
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

    /// <summary>Draws one camera from its finished record.</summary>
    internal void RenderSingleCamera(RenderContext context, ref CameraData cameraData)
    {
        if (!cameraData.camera.TryGetCullingParameters(out CullingParameters cullingParameters))
        {
            return;
        }
        CommandBuffer cmd = CommandBuffer.Take();
        try
        {
            using (Profiling.TryGetOrAddCameraSampler(cameraData.camera).Open(cmd))
            {
                context.Execute(cmd);
                cmd.Clear();
                var renderingData = new RenderingData
                {
                    cameraData = cameraData,
                    cullingResults = context.Cull(cullingParameters),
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

        // Event handlers may change the stack, so what is drawn is settled before the first of them runs.
        List<Camera> overlays = ListPool<Camera>.Take();
        try
        {
            int lastActiveOverlay = FindOverlays(additionalData, overlays);

            BeginCamera(context, baseCamera);
            bool canDraw = baseCamera.TryGetCullingParameters(out _);
            InitializeCameraData(baseCamera, out CameraData baseCameraData);
            InitializeAdditionalCameraData(baseCamera, additionalData, lastActiveOverlay < 0, ref baseCameraData);
            RenderSingleCamera(context, ref baseCameraData);
            EndCamera(context, baseCamera);

            // Without the base camera's picture there is nothing to draw over.
            if (!canDraw)
            {
                return;
            }
            for (int i = 0; i < overlays.Count; i++)
            {
                Camera overlay = overlays[i];
                CameraData overlayData = baseCameraData;
                overlayData.camera = overlay;
                overlayData.baseCamera = baseCamera;
                BeginCamera(context, overlay);
                InitializeAdditionalCameraData(overlay, overlay.GetSimple2DCameraAdditionalData(), i == lastActiveOverlay, ref overlayData);
                RenderSingleCamera(context, ref overlayData);
                EndCamera(context, overlay);
            }
        }
        finally
        {
            ListPool<Camera>.Return(overlays);
        }
    }

    /// <summary>Collects a stack's active overlays.</summary>
    /// <returns>The place among them of the last that can draw, which finishes the picture; -1 when none can.</returns>
    private static int FindOverlays(Simple2DCameraAdditionalData additionalData, List<Camera> overlays)
    {
        List<Camera?> stack = additionalData.cameraStack!;
        foreach (Camera? entry in stack)
        {
            if (!entry.IsAlive())
            {
                additionalData.UpdateCameraStack();
                break;
            }
        }

        int last = -1;
        foreach (Camera? entry in stack)
        {
            Simple2DCameraAdditionalData? data = entry!.GetSimple2DCameraAdditionalData();
            if (data is not { renderType: CameraRenderType.Overlay })
            {
                string type = (data?.renderType ?? CameraRenderType.Base).GetName();
                EngineConsole.Warning($"Stack can only contain Overlay cameras. The camera: {entry!.Name} has a type {type} that is not supported. Will skip rendering.");
            }
            else if (entry!.IsActiveAndEnabled)
            {
                if (entry.TryGetCullingParameters(out _))
                {
                    last = overlays.Count;
                }
                overlays.Add(entry);
            }
        }
        return last;
    }

    // There are few cameras, mostly in order already, and equal depths keep theirs.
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
