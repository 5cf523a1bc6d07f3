/*
 * Choices a camera holds; a new one starts with the zero values, Game and Default.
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

public enum OpaqueSortMode
{
    Default,
    FrontToBack,
    NoDistanceSort,
}
