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

    // Only its timestamps are read: setting the wall clock back would stall a wait.
    internal TimeProvider Clock { get; init; } = TimeProvider.System;

    public bool Push(T val, int waitms)
    {
        int seen = Volatile.Read(ref readPos);
        long? start = waitms > 0 && writePos == seen ? SpinUntilMoved(ref readPos, seen, waitms) : null;

        lock (this)
        {
            while (writePos == readPos)
            {
                if (!WaitForChange(ref start, waitms))
                {
                    return false;
                }
            }

            data[writePos] = val;
            writePos = Next(writePos);
            WakeWaiting();
            return true;
        }
    }

    public T? Pop(int waitms)
    {
        int seen = Volatile.Read(ref writePos);
        long? start = waitms > 0 && Next(readPos) == seen ? SpinUntilMoved(ref writePos, seen, waitms) : null;

        lock (this)
        {
            int next;
            while ((next = Next(readPos)) == writePos)
            {
                if (!WaitForChange(ref start, waitms))
                {
                    return default;
                }
            }

            T? val = data[next];
            data[next] = default;
            readPos = next;
            WakeWaiting();
            return val;
        }
    }

    /// <summary>The other side is often just about to go on: putting the thread to sleep would cost far more.</summary>
    /// <returns>When the wait began. On a busy machine spinning alone can use it up.</returns>
    private long SpinUntilMoved(ref int pos, int seen, int waitms)
    {
        long start = Clock.GetTimestamp();
        var spinner = new SpinWait();
        while (Volatile.Read(ref pos) == seen && spinner.Count < SpinsBeforeWait && TimeLeft(start, waitms) > 0)
        {
            spinner.SpinOnce(sleep1Threshold: -1);
        }

        return start;
    }

    private int Next(int pos) => ++pos == data.Length ? 0 : pos;

    private int TimeLeft(long start, int waitms) => (int)Math.Ceiling(waitms - Clock.GetElapsedTime(start).TotalMilliseconds);

    private bool WaitForChange(ref long? start, int waitms)
    {
        int left = waitms > 0 ? TimeLeft(start ??= Clock.GetTimestamp(), waitms) : 0;
        if (left <= 0)
        {
            return false;
        }

        waiting++;
        try
        {
            Monitor.Wait(this, left);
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
        {
            Monitor.PulseAll(this);
        }
    }
}
