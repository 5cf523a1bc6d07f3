namespace zorv.utils;

/// <summary>Turns a text into a value of a type known only at run time.</summary>
public interface IValueConvert
{
    object? ToValue(Type t, string? str);

    void SetValueConvert(Type t, IValueConvert convert);
}
