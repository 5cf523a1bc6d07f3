namespace Tavu;

/// <summary>A failed call whose reply was asked for.</summary>
public class ServiceException(int code, string? error) : Exception($"{code}: {error}")
{
    public int Code { get; private set; } = code;

    public string? Error { get; protected set; } = error;
}
