namespace zorv.codec;

/// <summary>A message that checks itself.</summary>
public interface IValidator
{
    bool Validate();
}
