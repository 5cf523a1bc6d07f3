namespace Theme;

/// <summary>The product's text sizes, in units of a canvas whose reference size is 540 by 960. Scene files hold the same numbers.</summary>
public static class TypeScale
{
    public const float Caption = 14;
    public const float Body = 17;
    public const float Label = 20;
    public const float Title = 26;
    public const float Display = 36;
}
