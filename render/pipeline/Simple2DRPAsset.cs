using Engine;
using Engine.Graphics;
using Engine.Rendering;

namespace Render.Pipeline;

/// <summary>The pipeline's settings, packaged as "Simple2DRPAsset".</summary>
public sealed class Simple2DRPAsset : RenderPipelineAsset
{
    [Stored]
    public ShaderResources shaders = new();

    /// <summary>Joins small meshes on the processor.</summary>
    [Stored]
    public bool supportsDynamicBatching;

    [Stored]
    public bool supportsInstancing = true;

    [Stored]
    public bool supportsSRPBacher = true;

    /// <summary>A new one with the usual settings, and the shaders of the packaged one.</summary>
    public static Simple2DRPAsset Create()
    {
        ShaderResources? packaged = Resources.Load<Simple2DRPAsset>(nameof(Simple2DRPAsset))?.shaders;
        return new Simple2DRPAsset { shaders = { blitPS = packaged?.blitPS, fallbackErrorPS = packaged?.fallbackErrorPS } };
    }

    public override RenderPipeline CreatePipeline() => new Simple2DRP(this);

    /// <summary>The packaged asset names all its shaders, so there is nothing to fill in.</summary>
    public void ReloadAllNullProperties()
    {
    }

    [Storable]
    public sealed class ShaderResources
    {
        /// <summary>Copies a texture over a whole target.</summary>
        [Stored]
        public Shader? blitPS;

        /// <summary>Draws what has no shader that the pipeline knows.</summary>
        [Stored]
        public Shader? fallbackErrorPS;
    }
}
