using System.Numerics;
using Engine.Graphics;

namespace Baker;

/// <summary>The skeleton at one moment. Hidden pieces are posed too: the shader moves towards them from frames that show them.</summary>
/// <param name="Bones">From each bone's space to the skeleton's.</param>
/// <param name="Positions">One for each vertex.</param>
/// <param name="Uvs">One for each vertex.</param>
/// <param name="Colors">One for each piece, premultiplied; zero hides it.</param>
internal sealed record Frame(Matrix3x2[] Bones, Vector2[] Positions, Vector2[] Uvs, Color32[] Colors);
