namespace Render.Pipeline;

public enum CameraRenderType
{
    /// <summary>Draws on its own, and may carry a stack of overlay cameras.</summary>
    Base = 0,

    /// <summary>Draws over the picture of the base camera whose stack holds it.</summary>
    Overlay = 1,
}
