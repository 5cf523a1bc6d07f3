/*
 * Holds a pair of single-precision components with vector arithmetic that keeps fractions, unlike
 * Vec2. Operators return new values, while Offset and Normalize change the instance, so calling
 * them on a copy leaves the source as it was.
 */
using zorv.utils;

namespace zorv.math;

/// <summary>A place on a plane.</summary>
public struct Vec2f(float x, float y) : IEquatable<Vec2f>
{
    /// <summary>
    /// Integers beyond 16777216 may be rounded, as a float holds 24 significant bits.
    /// </summary>
    public Vec2f(Vec2 pos)
        : this(pos.X, pos.Y)
    {
    }

    public float X { get; set; } = x;

    public float Y { get; set; } = y;

    /// <summary>
    /// An exact test without tolerance: a component of 0.0001 already makes the vector not empty.
    /// </summary>
    public readonly bool IsEmpty => X == 0 && Y == 0;

    public readonly float Length2 => X * X + Y * Y;

    public readonly float Length => MathF.Sqrt(Length2);

    public static Vec2f operator +(Vec2f a, Vec2f b) => new(a.X + b.X, a.Y + b.Y);

    public static Vec2f operator -(Vec2f a, Vec2f b) => new(a.X - b.X, a.Y - b.Y);

    public static Vec2f operator *(Vec2f a, float f) => new(a.X * f, a.Y * f);

    public static Vec2f operator *(float f, Vec2f a) => a * f;

    public static Vec2f operator /(Vec2f a, float f) => new(a.X / f, a.Y / f);

    public static bool operator ==(Vec2f a, Vec2f b) => a.Equals(b);

    public static bool operator !=(Vec2f a, Vec2f b) => !a.Equals(b);

    /// <summary>
    /// The factor isn't clamped: from 0 to 10, a factor of 1.5 gives 15.
    /// </summary>
    public static Vec2f Lerp(Vec2f from, Vec2f to, float l) => from + (to - from) * l;

    public void Offset(float dx, float dy)
    {
        X += dx;
        Y += dy;
    }

    public void Offset(Vec2f p) => Offset(p.X, p.Y);

    /// <summary>Gives the vector the length 1; the zero vector is refused.</summary>
    public void Normalize()
    {
        // Dividing zero by a zero length would give components that are not numbers, without an
        // exception.
        Args.Verify(!IsEmpty);
        // Length is computed before the assignment, so both components are divided by the old
        // length: (3,4) has length 5 and becomes about (0.6,0.8).
        this /= Length;
    }

    /// <summary>Compares as numbers do: a component that is not a number makes a vector differ from itself.</summary>
    public readonly bool Equals(Vec2f other) => X == other.X && Y == other.Y;

    public override readonly bool Equals(object? obj) => obj is Vec2f other && Equals(other);

    public override readonly int GetHashCode() => X.GetHashCode() ^ Y.GetHashCode();
}
