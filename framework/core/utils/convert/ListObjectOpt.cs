/*
 * Gives untyped access by index to one list held between calls. SetIns keeps the caller's list; a
 * wrong type throws and leaves the former one in place.
 */
using zorv.exception;

namespace zorv.utils;

public class ListObjectOpt<T> : IListValue
{
    private List<T> listIns = [];

    public int Count => listIns.Count;

    public object? this[int index]
    {
        get => listIns[index];
        set => listIns[index] = (T)value!;
    }

    /// <summary>
    /// Copying an array makes Count equal size; a capacity alone would leave no index to write.
    /// </summary>
    public object NewIns(int size) => listIns = new List<T>(new T[size]);

    public void SetIns(object ins) => listIns = ins as List<T> ?? throw new NerithException(
        $"list ins set failed, type mismatch {ins.GetType().FullName}<->{typeof(List<T>).FullName}");
}
