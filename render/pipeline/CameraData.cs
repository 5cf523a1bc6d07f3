/*
 * Holds one camera's settings, target and matrices for the passes that draw it. Passes store it
 * inside their copy of the rendering data, so changing a field afterwards does not reach a pass
 * already recorded. The two matrices are private and set as a pair, while the properties derive
 * screen and orientation answers from the current fields.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>What the pipeline knows of the camera that it is drawing. A value: each step may keep its copy.</summary>
public struct CameraData
{
    public Camera camera;

    /// <summary>The camera over whose picture an overlay camera draws.</summary>
    public Camera? baseCamera;
    public CameraKind cameraType;
    public CameraRenderType renderType;
    public RenderTexture? targetTexture;
    public float renderScale;
    public Vector3 worldSpaceCameraPos;
    public bool clearDepth;
    public bool requiresDepthTexture;

    /// <summary>It is the last to draw into the frame's target.</summary>
    public bool resolveFinalTarget;
    public bool requiresOpaqueTexture;
    public Color backgroundColor;
    internal float aspectRatio;
    public Rect pixelRect;
    internal int pixelWidth;
    internal int pixelHeight;
    private Matrix4x4 viewMatrix;
    private Matrix4x4 projectionMatrix;
    public RenderTextureDescriptor cameraTargetDescriptor;
    public SortingCriteria defaultOpaqueSortFlags;
    public IReadOnlyList<Action<RenderTexture?, CommandBuffer>>? captureActions;

    public readonly bool isSceneViewCamera => cameraType == CameraKind.SceneView;

    public readonly bool isPreviewCamera => cameraType == CameraKind.Preview;

    /// <summary>
    /// True only for a game camera without a texture of its own that is last to draw; a base camera
    /// with more to come on top does not qualify.
    /// </summary>
    internal readonly bool resolveToScreen => targetTexture == null && resolveFinalTarget && cameraType == CameraKind.Game;

    public readonly bool rendersOverlayUI => GraphicsSettings.PipelineDrawsOverlayUi && resolveToScreen;

    internal void SetViewAndProjectionMatrix(in Matrix4x4 view, in Matrix4x4 projection)
    {
        viewMatrix = view;
        projectionMatrix = projection;
    }

    public readonly Matrix4x4 GetViewMatrix() => viewMatrix;

    public readonly Matrix4x4 GetProjectionMatrix() => projectionMatrix;

    /// <summary>
    /// Converts the stored projection on each call, since the result depends on whether drawing
    /// goes into a texture.
    /// </summary>
    public readonly Matrix4x4 GetGPUProjectionMatrix(bool renderIntoTexture) =>
        GraphicsFacts.ToDeviceProjection(projectionMatrix, renderIntoTexture);

    /// <summary>
    /// Depth decides only when there is no valid colour handle. A target texture gives true
    /// whatever the handles are, if the device's texture origin is at the top.
    /// </summary>
    public readonly bool IsRenderTargetProjectionMatrixFlipped(TextureHandle color, TextureHandle depth = default) =>
        GraphicsFacts.TextureOriginIsTop && (targetTexture != null || IsHandleYFlipped(color.IsValid ? color : depth));

    /// <summary>
    /// Scene view and preview cameras count as drawing into a texture even when the handle is the
    /// screen.
    /// </summary>
    public readonly bool IsHandleYFlipped(TextureHandle handle) =>
        GraphicsFacts.TextureOriginIsTop && (isSceneViewCamera || isPreviewCamera || !handle.IsScreen);
}
