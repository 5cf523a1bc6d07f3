/*
 * Chooses how a camera orders opaque draws; left unset, it is Default, zero.
 */
namespace Engine.Rendering;

public enum OpaqueSortMode
{
    Default,
    FrontToBack,
    NoDistanceSort,
}
