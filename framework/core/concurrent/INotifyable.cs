namespace zorv.utils;

/// <summary>Something that a producer completes with a result or with an error text.</summary>
public interface INotifyable
{
    void NotifyResult(object? result);

    void NotifyException(string exception);
}
