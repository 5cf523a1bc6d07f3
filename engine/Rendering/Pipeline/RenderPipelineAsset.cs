namespace Engine.Rendering;

/// <summary>The settings of a pipeline, which also make it.</summary>
public abstract class RenderPipelineAsset : ConfigurationAsset
{
    public abstract RenderPipeline CreatePipeline();
}
