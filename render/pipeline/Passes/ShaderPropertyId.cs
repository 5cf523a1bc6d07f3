/*
 * Turns shader property names into the integer ids under which the pipeline sets global values.
 * The work is done once, when the class is initialised, so code that sets a value each frame
 * passes an int and looks up no string. The fields hold ids only; the values live with the
 * graphics device or command buffer that receives them. Each string has to match the name the
 * shaders declare, letter for letter.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline.Passes;

/// <summary>The global shader properties that the pipeline sets for its shaders.</summary>
public static class ShaderPropertyId
{
    /// <summary>
    /// The ids are known only at run time, so these are readonly fields and not constants: they
    /// can't serve as case labels or attribute arguments.
    /// </summary>
    public static readonly int time = ShaderProperty.ToId("_Time");
    public static readonly int sinTime = ShaderProperty.ToId("_SinTime");
    public static readonly int cosTime = ShaderProperty.ToId("_CosTime");
    /// <summary>
    /// The prefix is part of the name that is looked up: "engine_DeltaTime" and "_DeltaTime" would
    /// be two different properties.
    /// </summary>
    public static readonly int deltaTime = ShaderProperty.ToId("engine_DeltaTime");
    public static readonly int timeParameters = ShaderProperty.ToId("_TimeParameters");

    public static readonly int scaledScreenParams = ShaderProperty.ToId("_ScaledScreenParams");
    public static readonly int worldSpaceCameraPos = ShaderProperty.ToId("_WorldSpaceCameraPos");
    public static readonly int screenParams = ShaderProperty.ToId("_ScreenParams");
    public static readonly int alphaToMaskAvailable = ShaderProperty.ToId("_AlphaToMaskAvailable");
    public static readonly int projectionParams = ShaderProperty.ToId("_ProjectionParams");
    public static readonly int zBufferParams = ShaderProperty.ToId("_ZBufferParams");
    public static readonly int orthoParams = ShaderProperty.ToId("engine_OrthoParams");
    public static readonly int globalMipBias = ShaderProperty.ToId("_GlobalMipBias");

    public static readonly int screenSize = ShaderProperty.ToId("_ScreenSize");
    public static readonly int screenCoordScaleBias = ShaderProperty.ToId("_ScreenCoordScaleBias");
    public static readonly int screenSizeOverride = ShaderProperty.ToId("_ScreenSizeOverride");

    /// <summary>
    /// These three ids come from the engine's own table and not from a name, so there is no string
    /// here to keep in step with the shaders.
    /// </summary>
    public static readonly int viewMatrix = BuiltInProperty.View;
    public static readonly int projectionMatrix = BuiltInProperty.Projection;
    public static readonly int viewAndProjectionMatrix = BuiltInProperty.ViewProjection;

    /// <summary>
    /// Each inverse is a property of its own. Setting a matrix above doesn't update it, so code
    /// that changes one has to set the other as well.
    /// </summary>
    public static readonly int inverseViewMatrix = ShaderProperty.ToId("engine_InverseView");
    public static readonly int inverseProjectionMatrix = ShaderProperty.ToId("engine_InverseProjection");
    public static readonly int inverseViewAndProjectionMatrix = ShaderProperty.ToId("engine_InverseViewProjection");

    /// <summary>
    /// A different id from projectionMatrix above: a value set under one isn't seen by a shader
    /// that reads the other.
    /// </summary>
    public static readonly int cameraProjectionMatrix = ShaderProperty.ToId("engine_CameraProjection");
    public static readonly int inverseCameraProjectionMatrix = ShaderProperty.ToId("engine_InverseCameraProjection");
    public static readonly int worldToCameraMatrix = ShaderProperty.ToId("engine_WorldToCamera");
    public static readonly int cameraToWorldMatrix = ShaderProperty.ToId("engine_CameraToWorld");

    public static readonly int cameraWorldClipPlanes = ShaderProperty.ToId("engine_CameraWorldClipPlanes");

    public static readonly int billboardNormal = ShaderProperty.ToId("engine_BillboardNormal");
    public static readonly int billboardTangent = ShaderProperty.ToId("engine_BillboardTangent");
    public static readonly int billboardCameraParams = ShaderProperty.ToId("engine_BillboardCameraParams");

    /// <summary>
    /// _BlitTexture and _SourceTex are separate properties, as are their scale and bias vectors, so
    /// a pass must set the ones that its own shader reads.
    /// </summary>
    public static readonly int blitTexture = ShaderProperty.ToId("_BlitTexture");
    public static readonly int blitScaleBias = ShaderProperty.ToId("_BlitScaleBias");
    public static readonly int sourceTex = ShaderProperty.ToId("_SourceTex");
    public static readonly int scaleBias = ShaderProperty.ToId("_ScaleBias");
    public static readonly int scaleBiasRt = ShaderProperty.ToId("_ScaleBiasRt");

    public static readonly int rendererColor = ShaderProperty.ToId("_RendererColor");

    public static readonly int renderingLayerMaxInt = ShaderProperty.ToId("_RenderingLayerMaxInt");
    public static readonly int renderingLayerRcpMaxInt = ShaderProperty.ToId("_RenderingLayerRcpMaxInt");

    public static readonly int overlayUITexture = ShaderProperty.ToId("_OverlayUITexture");
}
