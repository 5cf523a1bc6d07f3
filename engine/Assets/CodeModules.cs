using System.Reflection;
using System.Runtime.Loader;

namespace Engine.Assets;

/// <summary>
/// Loads assemblies from bytes. All modules of a run share one load context, so they find each other by name. They share the
/// app's own assemblies with the app.
/// </summary>
public static class CodeModules
{
    private static AssemblyLoadContext? s_Context;

    /// <summary>Loads a module. The bytes must come from a trusted source, such as a signed catalog.</summary>
    /// <exception cref="BadImageFormatException">The bytes are no module.</exception>
    public static Assembly Load(byte[] code, byte[]? debugData)
    {
        s_Context ??= new AssemblyLoadContext("game");
        using var codeStream = new MemoryStream(code);
        using MemoryStream? debugStream = debugData == null ? null : new MemoryStream(debugData);
        return s_Context.LoadFromStream(codeStream, debugStream);
    }

    internal static void Reset() => s_Context = null;
}
