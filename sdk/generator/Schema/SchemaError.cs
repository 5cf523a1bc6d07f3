namespace Tavu.Generator.Schema;

/// <param name="Line">Counted from 1; 0 when the error has no line.</param>
internal sealed record SchemaError(string Path, int Line, int Column, string Message);
