namespace zorv.validator;

/// <summary>An object that checks itself.</summary>
public interface IValidator
{
    bool Validate(List<string>? errors);
}
