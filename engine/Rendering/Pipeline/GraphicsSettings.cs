namespace Engine.Rendering;

public enum ColorSpace
{
    /// <summary>Colours are stored, mixed and shown as they are written.</summary>
    Gamma,
    Linear,
}

/// <summary>What holds for all drawing: the project's choices, and what a pipeline sets for it.</summary>
public static class GraphicsSettings
{
    /// <summary>Whose pipeline draws the cameras; none draws nothing.</summary>
    public static RenderPipelineAsset? PipelineAsset { get; set; }

    /// <summary>Always gamma: textures, shaders and the UI's painter all take colours as they are written.</summary>
    public static ColorSpace ActiveColorSpace => ColorSpace.Gamma;

    public static bool LightsUseLinearIntensity { get; set; }

    public static bool LightsUseColorTemperature { get; set; }

    public static uint DefaultRenderingLayerMask { get; set; } = 1;

    public static bool UsesPipelineBatcher { get; set; }

    public static int MsaaSamples { get; set; }

    /// <summary>Whether cameras draw the screen's UI, so that captures show it. Where none does, the window paints it.</summary>
    public static bool PipelineDrawsOverlayUi { get; set; }

    /// <summary>An editor's way to look at a scene.</summary>
    public static bool DrawsWireframe { get; set; }
}
