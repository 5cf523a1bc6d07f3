namespace Engine.Skeletons;

/// <summary>How a value gets from one key to the next.</summary>
internal enum KeyCurve
{
    Linear,

    /// <summary>Starts and ends slowly, as a pendulum does.</summary>
    Smooth,

    /// <summary>Stays until the next key.</summary>
    Step,
}

/// <summary>One or more values at rising times.</summary>
internal sealed class Keys<T>(float[] times, T[] values, KeyCurve curve)
{
    // A frame's time has rounding errors, and may fall just short of the key that it should hit.
    private const float Tolerance = 0.00001f;

    /// <summary>The value of the last key that has come.</summary>
    public T Held(float time, T beforeFirst) => IndexAt(time) is >= 0 and var index ? values[index] : beforeFirst;

    /// <summary>The first and the last value hold before and after the keys.</summary>
    public T Mixed(float time, Func<T, T, float, T> mix)
    {
        int index = IndexAt(time);
        if (index < 0 || index == times.Length - 1 || curve == KeyCurve.Step)
        {
            return values[Math.Max(index, 0)];
        }

        float share = Math.Max(0, time - times[index]) / (times[index + 1] - times[index]);
        return mix(values[index], values[index + 1], curve == KeyCurve.Smooth ? (1 - float.CosPi(share)) / 2 : share);
    }

    private int IndexAt(float time)
    {
        int index = times.AsSpan().BinarySearch(time + Tolerance);
        return index >= 0 ? index : ~index - 1;
    }
}
