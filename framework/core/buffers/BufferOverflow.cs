using System.Diagnostics.CodeAnalysis;

namespace zorv.utils;

internal static class BufferOverflow
{
    // Apart from the checks, so that these stay small enough to be inlined.
    [DoesNotReturn]
    public static void Throw() => throw new InvalidOperationException("buffer overflow");
}
