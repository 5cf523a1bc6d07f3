namespace Engine.Ui;

public enum TextAlign : byte
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
}

internal static class TextAlignParts
{
    /// <summary>The part of the free room that goes to the left.</summary>
    public static float Across(this TextAlign align) => (int)align % 3 / 2f;

    /// <summary>The part of the free room that goes above.</summary>
    public static float Down(this TextAlign align) => (int)align / 3 / 2f;
}
