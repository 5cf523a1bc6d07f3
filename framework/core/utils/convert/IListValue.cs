namespace zorv.utils;

/// <summary>One array or list whose element type is known only at run time.</summary>
public interface IListValue
{
    int Count { get; }

    object? this[int index] { get; set; }

    /// <summary>Makes an instance of default elements and works on it from now on.</summary>
    object NewIns(int size);

    void SetIns(object ins);
}
