/*
 * Fills the CameraData record from which a camera is drawn, in two steps. InitializeCameraData
 * resets it and sets what a whole stack shares; InitializeAdditionalCameraData then adds what
 * belongs to one camera, and so has to run second. An overlay skips the first step: it starts from
 * a copy of its base camera's record, with baseCamera set, and keeps the base's target, rectangle
 * and texture description.
 */
using System.Numerics;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline;

public sealed partial class Simple2DRP
{
    /// <summary>
    /// Nearer objects come first, so that the depth test can reject pixels hidden behind them.
    /// </summary>
    private const SortingCriteria k_CommonOpaque = SortingCriteria.SortingLayer | SortingCriteria.RenderQueue
        | SortingCriteria.QuantizedFrontToBack | SortingCriteria.OptimizeStateChanges | SortingCriteria.CanvasOrder;

    /// <summary>
    /// Farther objects come first, because blending gives the right colour only over what already
    /// lies behind.
    /// </summary>
    private const SortingCriteria k_CommonTransparent = SortingCriteria.SortingLayer | SortingCriteria.RenderQueue
        | SortingCriteria.BackToFront | SortingCriteria.OptimizeStateChanges | SortingCriteria.RendererPriority;

    private static void InitializeCameraData(Camera camera, out CameraData cameraData)
    {
        using ProfilingSampler.Scope scope = Profiling.initializeCameraData.Open();
        // Has to come before everything else. It also leaves baseCamera null, which the second
        // step takes as the sign of a base camera.
        cameraData = default;
        InitializeStackedCameraData(camera, ref cameraData);
        cameraData.camera = camera;
        cameraData.cameraTargetDescriptor = CreateRenderTextureDescriptor(camera, 1);
    }

    /// <summary>What the overlays of a stack share with their base camera.</summary>
    private static void InitializeStackedCameraData(Camera baseCamera, ref CameraData cameraData)
    {
        using ProfilingSampler.Scope scope = Profiling.initializeStackedCameraData.Open();
        cameraData.targetTexture = baseCamera.TargetTexture;
        cameraData.cameraType = baseCamera.Kind;
        cameraData.pixelRect = baseCamera.PixelRect;
        cameraData.pixelWidth = baseCamera.PixelWidth;
        cameraData.pixelHeight = baseCamera.PixelHeight;
        // The cast keeps the fraction: 1920 by 1080 gives about 1.78, where whole numbers would
        // give 1.
        cameraData.aspectRatio = cameraData.pixelWidth / (float)cameraData.pixelHeight;
        cameraData.renderScale = 1;
        // Sorting by distance is dropped if the camera asks for that, or if it leaves the choice
        // open and the device removes hidden surfaces itself. Any other mode keeps it.
        bool canSkipFrontToBackSorting = (baseCamera.OpaqueSortMode == OpaqueSortMode.Default && GraphicsFacts.RemovesHiddenSurfaces)
            || baseCamera.OpaqueSortMode == OpaqueSortMode.NoDistanceSort;
        cameraData.defaultOpaqueSortFlags =
            canSkipFrontToBackSorting ? k_CommonOpaque & ~SortingCriteria.QuantizedFrontToBack : k_CommonOpaque;
        cameraData.captureActions = baseCamera.CaptureActions;
    }

    private static void InitializeAdditionalCameraData(
        Camera camera, Simple2DCameraAdditionalData? additionalData, bool resolveFinalTarget, ref CameraData cameraData)
    {
        using ProfilingSampler.Scope scope = Profiling.initializeAdditionalCameraData.Open();
        // Not read from the component, which an event handler may have changed or removed since the stack was collected.
        cameraData.renderType = cameraData.baseCamera is null ? CameraRenderType.Base : CameraRenderType.Overlay;
        // A base camera clears depth whatever its component says. A missing component doesn't
        // match the pattern, so an overlay without one clears nothing.
        cameraData.clearDepth = cameraData.renderType == CameraRenderType.Base || additionalData is { clearDepth: true };
        cameraData.requiresDepthTexture |= cameraData.isSceneViewCamera;
        cameraData.resolveFinalTarget = resolveFinalTarget;
        if (cameraData.renderType == CameraRenderType.Overlay)
        {
            // The record was copied from the base camera, whose request for this texture mustn't
            // carry over to the overlay.
            cameraData.requiresOpaqueTexture = false;
        }

        Matrix4x4 projection = camera.Projection;
        // M11 of a perspective matrix is the horizontal scale, already divided by the camera's
        // aspect. Multiplying by that aspect and dividing by the base's swaps the two: with 1.5,
        // an overlay aspect of 1 and a base aspect of 2, it becomes 0.75. The matrix is a copy, so
        // the camera keeps its own.
        if (cameraData.renderType == CameraRenderType.Overlay && !camera.IsOrthographic && camera.PixelRect != cameraData.pixelRect)
        {
            // It draws into the base camera's viewport, so its picture must have that shape.
            projection.M11 = projection.M11 * camera.Aspect / cameraData.aspectRatio;
        }

        cameraData.SetViewAndProjectionMatrix(camera.WorldToCamera, projection);
        cameraData.worldSpaceCameraPos = camera.Transform.Position;

        // The active colour space is always gamma, which takes an sRGB colour as it is.
        cameraData.backgroundColor = camera.BackgroundColor;
    }

    private static RenderTextureDescriptor CreateRenderTextureDescriptor(Camera camera, float renderScale)
    {
        // The cast drops the fraction: 101 pixels at a scale of 0.5 give 50.
        int scaledWidth = (int)(camera.PixelWidth * renderScale);
        int scaledHeight = (int)(camera.PixelHeight * renderScale);
        RenderTextureDescriptor descriptor;
        if (camera.TargetTexture is { } target)
        {
            // Takes over the target's formats, but its size is replaced below by the camera's own,
            // which may be smaller.
            descriptor = target.Descriptor;
            if (camera.Kind == CameraKind.SceneView)
            {
                descriptor.ColorFormat = TextureFormat.Rgba32;
            }
        }
        else
        {
            descriptor = new RenderTextureDescriptor(scaledWidth, scaledHeight)
            {
                ColorFormat = TextureFormat.Rgba32,
                DepthFormat = DepthFormat.Depth24Stencil8,
                IsSrgb = GraphicsSettings.ActiveColorSpace == ColorSpace.Linear,
            };
        }

        // A texture needs at least one pixel each way, and a small camera can be cut to 0 above: 1
        // pixel at a scale of 0.5 gives 0, then 1 here.
        descriptor.Width = Math.Max(1, scaledWidth);
        descriptor.Height = Math.Max(1, scaledHeight);
        // From here on the settings hold for both branches, so a multisampled target texture still
        // gets a description with one sample.
        descriptor.Samples = 1;
        descriptor.AllowsRandomWrite = false;
        descriptor.BindsMultisampled = false;
        descriptor.ScalesDynamically = false;
        return descriptor;
    }
}
