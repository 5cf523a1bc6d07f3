/*
 * Holds an integer pair with value equality and vector arithmetic. Sums stay in integers, while
 * scaling, and Lerp through it, converts back to int. Operators return new values; Offset and the
 * setters change the instance, so on a copy they leave the source as it was.
 */
using System.Globalization;

namespace zorv.math;

/// <summary>A place on a grid. Scaling goes through single precision and drops the fraction.</summary>
public struct Vec2(int x, int y) : IEquatable<Vec2>
{
    public int X { get; set; } = x;

    public int Y { get; set; } = y;

    public readonly bool IsEmpty => X == 0 && Y == 0;

    /// <summary>
    /// Fits an int for components of up to 32767 either way; 32768 on both axes gives 2147483648,
    /// one too many.
    /// </summary>
    public readonly int Length2 => X * X + Y * Y;

    public readonly int Length => (int)Math.Sqrt(Length2);

    public static Vec2 operator +(Vec2 a, Vec2 b) => new(a.X + b.X, a.Y + b.Y);

    public static Vec2 operator -(Vec2 a, Vec2 b) => new(a.X - b.X, a.Y - b.Y);

    /// <summary>
    /// The cast cuts toward zero: (3,-3) times 0.5 is (1,-1).
    /// </summary>
    public static Vec2 operator *(Vec2 a, float f) => new((int)(a.X * f), (int)(a.Y * f));

    public static Vec2 operator *(float f, Vec2 a) => a * f;

    public static Vec2 operator /(Vec2 a, float f) => new((int)(a.X / f), (int)(a.Y / f));

    public static bool operator ==(Vec2 a, Vec2 b) => a.Equals(b);

    public static bool operator !=(Vec2 a, Vec2 b) => !a.Equals(b);

    public static Vec2 Add(Vec2 a, Vec2 b) => a + b;

    public static Vec2 Subtract(Vec2 a, Vec2 b) => a - b;

    /// <summary>
    /// Only the scaled difference is cut: halfway from 10 to 5, -2.5 becomes -2 and the result is
    /// 8.
    /// </summary>
    public static Vec2 Lerp(Vec2 from, Vec2 to, float l) => from + (to - from) * l;

    public void Offset(int dx, int dy)
    {
        X += dx;
        Y += dy;
    }

    public void Offset(Vec2 p) => Offset(p.X, p.Y);

    public readonly bool Equals(Vec2 other) => X == other.X && Y == other.Y;

    public override readonly bool Equals(object? obj) => obj is Vec2 other && Equals(other);

    public override readonly int GetHashCode() => X ^ Y;

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"[{X},{Y}]");
}
