using Engine.Rendering;

namespace Render.Pipeline;

public static class CameraExtensions
{
    /// <summary>None when the camera isn't one of the pipeline's.</summary>
    public static Simple2DCameraAdditionalData? GetSimple2DCameraAdditionalData(this Camera camera) =>
        camera.GetComponent<Simple2DCameraAdditionalData>();
}
