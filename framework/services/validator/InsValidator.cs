namespace zorv.validator;

/// <summary>Asks the object itself.</summary>
public class InsValidator : IValueValidator
{
    public bool Validate(object ins, List<string>? errors) => ((IValidator)ins).Validate(errors);
}
