/*
 * A mutable vector of three integers that compares by value through one typed Equals.
 */
namespace zorv.math;

public struct Vec3(int x, int y, int z) : IEquatable<Vec3>
{
    public int X { get; set; } = x;

    public int Y { get; set; } = y;

    public int Z { get; set; } = z;

    public static bool operator ==(Vec3 a, Vec3 b) => a.Equals(b);

    public static bool operator !=(Vec3 a, Vec3 b) => !a.Equals(b);

    public readonly bool Equals(Vec3 other) => X == other.X && Y == other.Y && Z == other.Z;

    public override readonly bool Equals(object? obj) => obj is Vec3 other && Equals(other);

    /// <summary>
    /// Equal vectors hash alike, and so do reorderings: (1, 2, 3) and (3, 2, 1) both give 0.
    /// </summary>
    public override readonly int GetHashCode() => X ^ Y ^ Z;
}
