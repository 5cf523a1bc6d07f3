namespace Tavu.Generator.Schema;

/// <summary>Lines count from 1; an error without a line has 0.</summary>
internal sealed record SchemaError(string Path, int Line, int Column, string Message);
