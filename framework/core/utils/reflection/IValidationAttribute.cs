namespace zorv.utils;

/// <summary>The shape of the validation marks that the game's protocol module brings along.</summary>
public interface IValidationAttribute
{
    string ErrorMessage { get; set; }

    bool IsValid(object? value);
}
