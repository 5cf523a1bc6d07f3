namespace zorv.validator;

/// <summary>For types without rules.</summary>
public class PassValidator : IValueValidator
{
    public bool Validate(object ins, List<string>? errors) => true;
}
