using zorv.utils;

namespace zorv.concurrent;

/// <summary>A queue of fixed size for any number of producers and consumers.</summary>
public class ArrayBlockingQueue<T> : IBlockingQueue<T>
{
    private const int SpinsBeforeWait = 140;

    // A ring with one slot more than it may hold, so that full and empty differ. The elements lie after readPos
    // and before writePos.
    private readonly T?[] data;
    private int readPos;
    private int writePos;
    private int waiting;

    public ArrayBlockingQueue(int sizeLimit)
    {
        Args.Verify(sizeLimit > 0, "param error");
        data = new T?[sizeLimit + 1];
        readPos = sizeLimit;
    }

    public int Count => (writePos - readPos - 1 + data.Length) % data.Length;

    public bool Push(T val, int waitms)
    {
        var seen = Volatile.Read(ref readPos);
        if (waitms > 0 && writePos == seen)
            SpinUntilMoved(ref readPos, seen);

        lock (this)
        {
            long? deadline = null;
            while (writePos == readPos)
            {
                if (!WaitForChange(ref deadline, waitms))
                    return false;
            }

            data[writePos] = val;
            writePos = Next(writePos);
            WakeWaiting();
            return true;
        }
    }

    public T? Pop(int waitms)
    {
        var seen = Volatile.Read(ref writePos);
        if (waitms > 0 && Next(readPos) == seen)
            SpinUntilMoved(ref writePos, seen);

        lock (this)
        {
            long? deadline = null;
            int next;
            while ((next = Next(readPos)) == writePos)
            {
                if (!WaitForChange(ref deadline, waitms))
                    return default;
            }

            var val = data[next];
            data[next] = default;
            readPos = next;
            WakeWaiting();
            return val;
        }
    }

    // The other side is often just about to go on: putting the thread to sleep would cost far more.
    private static void SpinUntilMoved(ref int pos, int seen)
    {
        var spinner = new SpinWait();
        while (Volatile.Read(ref pos) == seen && spinner.Count < SpinsBeforeWait)
            spinner.SpinOnce(sleep1Threshold: -1);
    }

    private int Next(int pos) => ++pos == data.Length ? 0 : pos;

    private bool WaitForChange(ref long? deadline, int waitms)
    {
        // Not the wall clock: setting it back would stall the wait.
        var now = Environment.TickCount64;
        deadline ??= now + waitms;
        if (deadline <= now)
            return false;

        waiting++;
        try
        {
            Monitor.Wait(this, (int)(deadline.Value - now));
        }
        finally
        {
            waiting--;
        }

        return true;
    }

    // All of them: a single one might be a producer when only a consumer can go on, and both would sleep.
    private void WakeWaiting()
    {
        if (waiting > 0)
            Monitor.PulseAll(this);
    }
}
