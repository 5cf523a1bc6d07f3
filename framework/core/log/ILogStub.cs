namespace zorv.log;

/// <summary>An open record: fields are added in a chain, <see cref="Log"/> closes it.</summary>
public interface ILogStub
{
    ILogStub With(string? key, long value);

    ILogStub With(string? key, double value);

    ILogStub With(string? key, bool value);

    ILogStub With(string? key, string? value);

    ILogStub With(string? key, ISerialize2Json? value);

    ILogStub With(string? key, object? value);

    ILogStub With(Exception? exception);

    void Log(string? desc);
}
