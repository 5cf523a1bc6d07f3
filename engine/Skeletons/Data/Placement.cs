using System.Numerics;

namespace Engine.Skeletons;

/// <summary>Where a bone or a picture stands in a bone. The rotation is in degrees, counterclockwise.</summary>
public record struct Placement(Vector2 Position, float Rotation, Vector2 Scale)
{
    public readonly Matrix3x2 ToMatrix()
    {
        (float sin, float cos) = float.SinCosPi(Rotation / 180);
        return new Matrix3x2(cos * Scale.X, sin * Scale.X, -sin * Scale.Y, cos * Scale.Y, Position.X, Position.Y);
    }
}
