/*
 * Holds no array: the caller passes it to each access, where it is cast to T[].
 */
namespace zorv.utils;

public class ArrayValueOpt<T> : IListOpt
{
    public object NewIns(int size) => new T[size];

    public int GetCount(object ins) => ((T[])ins).Length;

    public object? Get(object ins, int index) => ((T[])ins)[index];

    public void Set(object ins, int index, object? value) => ((T[])ins)[index] = (T)value!;
}
