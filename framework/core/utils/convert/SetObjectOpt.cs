/*
 * Gives untyped adding to one hash set held between calls. NewIns switches to a fresh set and
 * leaves the former one as it was; adding a duplicate changes nothing.
 */
using zorv.exception;

namespace zorv.utils;

public class SetObjectOpt<T> : ISetValue
{
    private HashSet<T> setIns = [];

    public int Count => setIns.Count;

    public object NewIns() => setIns = [];

    public void SetIns(object ins) => setIns = ins as HashSet<T> ?? throw new NerithException(
        $"set ins set failed, type mismatch {ins.GetType().FullName}<->{typeof(HashSet<T>).FullName}");

    public void Add(object? ele) => setIns.Add((T)ele!);
}
