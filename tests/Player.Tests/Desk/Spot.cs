namespace Player.Tests;

/// <summary>A colour at a place of the window, from its upper left corner; with <c>!</c>, any other colour there.</summary>
internal readonly record struct Spot(int X, int Y, string Color, bool IsThere = true)
{
    public static Spot operator !(Spot spot) => spot with { IsThere = !spot.IsThere };
}
