namespace zorv.utils;

/// <summary>One hash set whose element type is known only at run time.</summary>
public interface ISetValue
{
    int Count { get; }

    /// <summary>Makes an empty instance and works on it from now on.</summary>
    object NewIns();

    void SetIns(object ins);

    void Add(object? ele);
}
