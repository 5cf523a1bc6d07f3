namespace zorv.validator;

/// <summary>Runs all its validators, also after one has failed.</summary>
public class CompoundValidator : IValueValidator
{
    public List<IValueValidator> Validators { get; } = [];

    public bool Validate(object ins, List<string>? errors)
    {
        bool ok = true;
        foreach (IValueValidator validator in Validators)
        {
            ok &= validator.Validate(ins, errors);
        }

        return ok;
    }
}
