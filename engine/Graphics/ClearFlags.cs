/*
 * Gives each buffer its own bit, so that flags combine: All is 1 + 2 + 4.
 */
namespace Engine.Graphics;

[Flags]
public enum ClearFlags
{
    None = 0,
    Color = 1,
    Depth = 2,
    Stencil = 4,
    All = 7,
}
