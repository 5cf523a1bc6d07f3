namespace zorv.validator;

public class ValidateException(List<string> errors)
    : Exception("param validate failed:" + string.Join(",", errors))
{
    public List<string> Errors { get; } = errors;
}
