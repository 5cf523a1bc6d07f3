namespace zorv.validator;

/// <summary>Checks objects of one type.</summary>
public interface IValueValidator
{
    /// <summary>Adds a message for each failed rule.</summary>
    /// <returns>Whether everything passed.</returns>
    bool Validate(object ins, List<string>? errors);
}
