namespace zorv.utils;

/// <summary>Works on any array or list of one element type, known only at run time.</summary>
public interface IListOpt
{
    /// <summary>Makes an instance of default elements.</summary>
    object NewIns(int size);

    int GetCount(object ins);

    object? Get(object ins, int index);

    void Set(object ins, int index, object? value);
}
