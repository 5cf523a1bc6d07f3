namespace zorv.utils;

public interface IBlockingQueue<T>
{
    /// <summary>False when the queue stayed full for that long.</summary>
    bool Push(T val, int waitms);

    /// <summary>The oldest element, or the default value when the queue stayed empty for that long.</summary>
    T? Pop(int waitms);
}
