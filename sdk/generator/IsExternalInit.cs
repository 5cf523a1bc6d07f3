namespace System.Runtime.CompilerServices;

// Records need it, and the framework that compilers load generators for lacks it.
internal static class IsExternalInit;
