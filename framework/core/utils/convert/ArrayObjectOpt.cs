/*
 * Gives untyped access by index to one array, which is empty until NewIns or SetIns replaces it.
 * SetIns keeps the caller's array, so later writes show there.
 */
using zorv.exception;

namespace zorv.utils;

public class ArrayObjectOpt<T> : IListValue
{
    private T[] arrayIns = [];

    public int Count => arrayIns.Length;

    public object? this[int index]
    {
        get => arrayIns[index];
        set => arrayIns[index] = (T)value!;
    }

    public object NewIns(int size) => arrayIns = new T[size];

    public void SetIns(object ins) => arrayIns = ins as T[] ?? throw new NerithException(
        $"array ins set failed, type mismatch {ins.GetType().FullName}<->{typeof(T[]).FullName}");
}
