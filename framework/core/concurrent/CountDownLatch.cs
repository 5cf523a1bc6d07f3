namespace zorv.concurrent;

/// <summary>Holds threads back until it has been counted down to 0.</summary>
public class CountDownLatch(int counter)
{
    private readonly object lockObj = new();
    private int counter = counter;

    public void CountDown()
    {
        lock (lockObj)
        {
            if (--counter == 0)
            {
                Monitor.PulseAll(lockObj);
            }
        }
    }

    public void Await(int waitMs)
    {
        lock (lockObj)
        {
            // The last count may have come while a wait that timed out was getting the lock back.
            while (counter > 0)
            {
                if (!Monitor.Wait(lockObj, waitMs) && counter > 0)
                {
                    throw new Exception("count down latch wait time out");
                }
            }
        }
    }
}
