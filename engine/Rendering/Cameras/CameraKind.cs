/*
 * Tags a camera with its kind; one left unset is Game, the zero value.
 */
namespace Engine.Rendering;

public enum CameraKind
{
    Game,
    SceneView,
    Preview,
    VR,
    Reflection,
}
