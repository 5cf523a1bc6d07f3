/*
 * Builds the settings with which passes ask for renderers to draw, and holds the helpers for
 * textures and for the last copy to a camera's target. The methods for drawing settings and
 * renderer lists read the camera, culling results and batching choice from RenderingData, so that
 * record must be filled before they are called. The two public CreateDrawingSettings overloads
 * meet in CreateDrawingSettingsOf, while the renderer list methods build on CreateRenderListDesk.
 * Only the error material and the table of supported formats are kept between calls.
 */
using System.Numerics;
using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>Helpers shared by the pipeline's passes and by custom ones.</summary>
public class RenderingUtils
{
    private const string ErrorShaderName = "shaders/FallbackError";

    /// <summary>
    /// Holds negative answers as well, so an unsupported format is also asked about only once. It
    /// is a plain dictionary without a lock, so calls mustn't overlap on several threads.
    /// </summary>
    private static readonly Dictionary<TextureFormat, bool> m_RenderTextureFormatSupport = [];

    /// <summary>
    /// An object is marked when its shader has a pass with one of these tags. "ForwardBase" is also
    /// among the tags that Simple2DRP draws normally, so such an object matches both.
    /// </summary>
    private static readonly List<ShaderTag> m_LegacyShaderPassNames =
    [
        new("Always"), new("ForwardBase"), new("PrepassBase"), new("Vertex"), new("VertexLMRGBM"), new("VertexLM"),
    ];

    /// <summary>
    /// Read it through errorMaterial, which replaces it when it is missing or no longer alive.
    /// </summary>
    private static Material? s_ErrorMaterial;

    private static Material? errorMaterial
    {
        get
        {
            // A failed load leaves the field null, so the next read tries again; a loaded material
            // is reused for as long as it lives.
            if (!s_ErrorMaterial.IsAlive())
            {
                try
                {
                    // A shader that isn't found gives null here without an exception, and a load
                    // that throws ends as null below, so callers have one case to check.
                    s_ErrorMaterial = Resources.Load<Shader>(ErrorShaderName) is { } shader ? new Material(shader) : null;
                }
                catch (Exception)
                {
                    // The error material only highlights objects with unsupported shaders; drawing can go on without it.
                    s_ErrorMaterial = null;
                }
            }

            return s_ErrorMaterial;
        }
    }

    /// <summary>Marks everything whose shader was made for another pipeline.</summary>
    internal static void RenderObjectsWithError(
        RenderContext context, ref CullingResults cullResults, Camera camera, FilteringSettings filterSettings, SortingCriteria sortFlags)
    {
        if (errorMaterial is not { } material)
        {
            return;
        }

        // The tags only select the objects. Each is then drawn with pass 0 of the error material
        // in place of its own, and without per-object data.
        var drawing = new DrawingSettings(m_LegacyShaderPassNames, new SortingSettings(camera, sortFlags))
        {
            PerObjectData = PerObjectData.None,
            OverrideMaterial = material,
            OverridePass = 0,
        };
        context.DrawRenderers(new RendererListSettings(cullResults, drawing, filterSettings));
    }

    /// <summary>
    /// Wraps the tag in a list of one, which can't be empty, and so goes past the check that the
    /// list overload makes.
    /// </summary>
    public static DrawingSettings CreateDrawingSettings(
        ShaderTag shaderTagId, ref RenderingData renderingData, SortingCriteria sortingCriteria) =>
        CreateDrawingSettingsOf([shaderTagId], ref renderingData, sortingCriteria);

    public static DrawingSettings CreateDrawingSettings(
        List<ShaderTag>? shaderTagIdList, ref RenderingData renderingData, SortingCriteria sortingCriteria)
    {
        if (shaderTagIdList is null or [])
        {
            EngineConsole.Warning("ShaderTagId list is invalid. DrawingSettings is created with default pipeline ShaderTagId");
            // This calls the overload for a single tag, which doesn't come back here, so the
            // fallback can't recurse.
            return CreateDrawingSettings(new ShaderTag("Simple2DPipeline"), ref renderingData, sortingCriteria);
        }

        return CreateDrawingSettingsOf(shaderTagIdList, ref renderingData, sortingCriteria);
    }

    /// <summary>
    /// Uses the plain description from CreateRenderListDesk, so the batching and instancing choices
    /// of CreateRenderListParams don't apply to this list.
    /// </summary>
    public static void CreateRenderList(
        RenderGraph renderGraph, ShaderTag[] shaderTagIds, RenderQueueRange renderQueueRange, SortingCriteria sortingCriteria,
        ref RenderingData renderingData, out RendererList rendererList) =>
        rendererList = renderGraph.CreateRendererList(
            CreateRenderListDesk(shaderTagIds, renderQueueRange, sortingCriteria, ref renderingData));

    public static RendererListSettings CreateRenderListDesk(
        ShaderTag[] shaderTagIds, RenderQueueRange renderQueueRange, SortingCriteria sortingCriteria, ref RenderingData renderingData)
    {
        // For an overlay this is the overlay itself and not its base camera, so distances are
        // measured from the camera being drawn.
        var sorting = new SortingSettings(renderingData.cameraData.camera, sortingCriteria);
        var drawing = new DrawingSettings(shaderTagIds, sorting) { PerObjectData = renderingData.perObjectData };
        return new RendererListSettings(renderingData.cullingResults, drawing, new FilteringSettings(renderQueueRange));
    }

    public static RendererListSettings CreateRenderListParams(
        ShaderTag[] shaderTagIds, RenderQueueRange renderQueueRange, SortingCriteria sortingCriteria, ref RenderingData renderingData)
    {
        RendererListSettings settings = CreateRenderListDesk(shaderTagIds, renderQueueRange, sortingCriteria, ref renderingData);
        // Replaces the drawing settings as a whole with a changed copy. Instancing is on for every
        // camera here, whereas CreateDrawingSettingsOf turns it off for preview cameras.
        settings.Drawing = settings.Drawing with { UsesDynamicBatching = renderingData.supportsDynamicBatching, UsesInstancing = true };
        return settings;
    }

    /// <summary>Asks the device once for each format.</summary>
    public static bool SupportsRenderTextureFormat(TextureFormat format)
    {
        if (!m_RenderTextureFormatSupport.TryGetValue(format, out bool isSupported))
        {
            isSupported = GraphicsFacts.SupportsRenderTexture(format);
            m_RenderTextureFormatSupport.Add(format, isSupported);
        }

        return isSupported;
    }

    /// <summary>Asks the graph anew every time: a handle is valid for one recording, and the graph itself keeps the textures.</summary>
    public static TextureHandle ReAllocateIfNeeded(
        RenderGraph graph, ref RenderTextureDescriptor descriptor,
        FilterMode filterMode = FilterMode.Point, WrapMode wrapMode = WrapMode.Repeat,
        bool isShadowMap = false, int anisoLevel = 1, float mipMapBias = 0, string name = "")
    {
        // The descriptor decides about shadow maps, and the graph's textures have no mip maps to be biased.
        _ = isShadowMap;
        _ = mipMapBias;
        // The descriptor is only read, although it comes by reference. The bias handed on is 0,
        // whatever the caller gave.
        return graph.CreateTexture(CreateTextureDesc(descriptor, TextureSizeMode.Explicit, anisoLevel, 0, filterMode, wrapMode, name));
    }

    /// <summary>
    /// The values set here are applied after the constructor has taken over the descriptor, so they
    /// win. The default wrap mode is Clamp, but ReAllocateIfNeeded passes its own, which is Repeat
    /// by default.
    /// </summary>
    internal static GraphTextureDescription CreateTextureDesc(
        RenderTextureDescriptor desc, TextureSizeMode textureSizeMode = TextureSizeMode.Explicit, int anisoLevel = 1, float mipMapBias = 0,
        FilterMode filterMode = FilterMode.Point, WrapMode wrapMode = WrapMode.Clamp, string name = "") => new(desc)
        {
            SizeMode = textureSizeMode,
            AnisoLevel = anisoLevel,
            MipMapBias = mipMapBias,
            FilterMode = filterMode,
            WrapMode = wrapMode,
            Name = name,
        };

    internal static void FinalBlit(
        CommandBuffer cmd, ref CameraData cameraData, RenderTexture? source, RenderTexture? destination,
        LoadAction loadAction, StoreAction storeAction, Material material, int passIndex, Blitter blitter)
    {
        // The picture is flipped only if all three hold: it isn't the scene view, it goes to no
        // target texture, and the device puts a texture's origin at the top. A camera with a
        // target texture is never flipped.
        bool isUpsideDown = !cameraData.isSceneViewCamera && cameraData.targetTexture == null && GraphicsFacts.TextureOriginIsTop;
        // The first two numbers scale the coordinates and the last two shift them. With (1, -1, 0,
        // 1) a v of 0 becomes 1 and 0.25 becomes 0.75, which turns the picture over; (1, 1, 0, 0)
        // changes nothing.
        Vector4 scaleBias = isUpsideDown ? new Vector4(1, -1, 0, 1) : new Vector4(1, 1, 0, 0);
        cmd.SetTarget(destination, load: loadAction, store: storeAction);
        if (!cameraData.isSceneViewCamera)
        {
            // Keeps the copy inside the camera's own rectangle, so it leaves the rest of a shared
            // target alone. The scene view keeps the viewport that SetTarget left.
            cmd.SetViewport(cameraData.pixelRect);
        }

        if (GraphicsSettings.DrawsWireframe && cameraData.isSceneViewCamera)
        {
            // Takes the destination off as the bound target before the copy writes to it. This
            // path is a plain copy: the material, the pass and the scale and bias aren't used.
            cmd.SetTarget(null, load: loadAction, store: storeAction);
            cmd.CopyTexture(source, destination);
            return;
        }

        blitter.Blit(cmd, source, scaleBias, material, passIndex);
    }

    /// <summary>
    /// The common end of both CreateDrawingSettings overloads. It expects at least one tag, which
    /// they ensure.
    /// </summary>
    private static DrawingSettings CreateDrawingSettingsOf(
        IReadOnlyList<ShaderTag> tags, ref RenderingData renderingData, SortingCriteria sortingCriteria) =>
        new(tags, new SortingSettings(renderingData.cameraData.camera, sortingCriteria))
        {
            PerObjectData = renderingData.perObjectData,
            UsesDynamicBatching = renderingData.supportsDynamicBatching,
            UsesInstancing = !renderingData.cameraData.isPreviewCamera,
        };
}
