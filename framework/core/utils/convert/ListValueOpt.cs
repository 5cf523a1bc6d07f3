/*
 * Holds no list: each access casts the one passed in, and NewIns fills its list with defaults so
 * that Set can write at once.
 */
namespace zorv.utils;

public class ListValueOpt<T> : IListOpt
{
    public object NewIns(int size) => new List<T>(new T[size]);

    public int GetCount(object ins) => ((List<T>)ins).Count;

    public object? Get(object ins, int index) => ((List<T>)ins)[index];

    public void Set(object ins, int index, object? value) => ((List<T>)ins)[index] = (T)value!;
}
