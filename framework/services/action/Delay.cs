/*
 * Moves a countdown forward for the delay actions, which hold its state themselves and lend it by
 * reference, and formats their debug text.
 */
using zorv.utils;

namespace zorv.action;

/// <summary>What the delaying actions have in common.</summary>
internal static class Delay
{
    /// <returns>The milliseconds left over.</returns>
    public static int Advance(ref int curDelayMs, int totalDelayMs, int deltaMs)
    {
        Args.Verify(curDelayMs <= totalDelayMs);
        if (curDelayMs == totalDelayMs)
        {
            return deltaMs;
        }

        // With 30 of 50 ms passed, a tick of 45 uses 20 and gives 25 back, so curDelayMs stops
        // exactly at the total.
        int used = Math.Min(totalDelayMs - curDelayMs, deltaMs);
        curDelayMs += used;
        return deltaMs - used;
    }

    public static string DbgInfo(IAction action, int curDelayMs, int totalDelayMs) =>
        $"[name:{action.Name} finished:{action.IsFinished} curDelay:{curDelayMs} totalDelay:{totalDelayMs}]";
}
