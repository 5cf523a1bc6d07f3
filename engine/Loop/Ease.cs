namespace Engine;

/// <summary>A tween's easing curve.</summary>
public enum Ease : byte
{
    Linear,
    OutCubic,

    /// <summary>Goes a little too far and comes back.</summary>
    OutBack,
}

internal static class EaseCurves
{
    private const float Overshoot = 1.70158f;

    public static float At(this Ease ease, float t)
    {
        float left = t - 1;
        return ease switch
        {
            Ease.OutCubic => (left * left * left) + 1,
            Ease.OutBack => (left * left * (((Overshoot + 1) * left) + Overshoot)) + 1,
            _ => t,
        };
    }
}
