namespace zorv.utils;

/// <summary>Turns elapsed milliseconds into fixed steps, at most one per call.</summary>
public class TickTimer
{
    private readonly long stepMs;
    private readonly long loopCount;
    private long accTimeMs;
    private long accCount;

    /// <param name="stepMs">The length of a step.</param>
    /// <param name="loopCount">How many steps there are; 0 for no end.</param>
    public TickTimer(long stepMs, long loopCount)
    {
        Args.Verify(loopCount >= 0 && stepMs > 0);
        this.stepMs = stepMs;
        this.loopCount = loopCount;
    }

    public bool IsFinished => loopCount >= 1 && accCount >= loopCount;

    /// <summary>Adds time and returns whether a step is due.</summary>
    public bool Tick(long deltaMs)
    {
        if (IsFinished)
        {
            return false;
        }

        accTimeMs += deltaMs;
        if (accCount >= accTimeMs / stepMs)
        {
            return false;
        }

        accCount++;
        return true;
    }
}
