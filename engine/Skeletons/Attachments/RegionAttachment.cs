using System.Numerics;

namespace Engine.Skeletons;

/// <summary>A whole picture, stiff on its bone. Its vertices are the bottom left, top left, top right and bottom right corners.</summary>
public sealed class RegionAttachment(string name, Vector2[] corners) : TexturedAttachment(name, corners, [0, 1, 3, 1, 2, 3]);
