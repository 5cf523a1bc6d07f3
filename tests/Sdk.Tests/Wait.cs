namespace Sdk.Tests;

internal static class Wait
{
    /// <summary>Waits for the condition, taking the step before each look; fails the test if it never holds.</summary>
    public static void Until(Func<bool> condition, Action? step = null) =>
        Assert.True(SpinWait.SpinUntil(
            () =>
            {
                step?.Invoke();
                return condition();
            },
            TimeSpan.FromSeconds(20)));
}
