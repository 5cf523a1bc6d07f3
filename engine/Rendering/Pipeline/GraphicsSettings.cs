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

    /// <summary>No effect: there are no lights.</summary>
    public static bool LightsUseLinearIntensity { get; set; }

    /// <summary>No effect: there are no lights.</summary>
    public static bool LightsUseColorTemperature { get; set; }

    /// <summary>No effect: a new renderer is always on the first rendering layer.</summary>
    public static uint DefaultRenderingLayerMask { get; set; } = 1;

    /// <summary>No effect: draws are joined by instancing alone.</summary>
    public static bool UsesPipelineBatcher { get; set; }

    /// <summary>No effect: a pixel has one sample.</summary>
    public static int MsaaSamples { get; set; }

    /// <summary>Whether cameras draw the screen's UI, so that captures show it. Where none does, the window paints it.</summary>
    public static bool PipelineDrawsOverlayUi { get; set; }

    /// <summary>An editor's way to look at a scene. The device draws no wireframes.</summary>
    public static bool DrawsWireframe { get; set; }
}
