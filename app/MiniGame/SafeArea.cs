namespace MinigameApiAdapter;

/// <summary>The part of the screen that nothing covers, as mini-games count it: from the upper left.</summary>
[Serializable]
public struct SafeArea
{
    public float left;
    public float right;
    public float top;
    public float bottom;
    public float width;
    public float height;

    public override readonly bool Equals(object? obj) => obj is SafeArea other &&
        left == other.left && right == other.right && top == other.top && bottom == other.bottom
            && width == other.width && height == other.height;

    public override readonly int GetHashCode() => HashCode.Combine(left, right, top, bottom, width, height);
}
