/*
 * Stands in for a record when its level is disabled, so that call chains need no null check. It
 * has no state, so FieldLogger hands out one shared instance. Callers still compute the arguments
 * they pass.
 */
namespace zorv.log;

/// <summary>The record of a disabled level: takes everything, writes nothing.</summary>
public class LogStubDummy : ILogStub
{
    public ILogStub With(string? key, long value) => this;

    public ILogStub With(string? key, double value) => this;

    public ILogStub With(string? key, bool value) => this;

    public ILogStub With(string? key, string? value) => this;

    public ILogStub With(string? key, ISerialize2Json? value) => this;

    public ILogStub With(string? key, object? value) => this;

    public ILogStub With(Exception? exception) => this;

    public void Log(string? desc)
    {
    }
}
