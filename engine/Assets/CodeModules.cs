using System.Reflection;
using System.Runtime.Loader;

namespace Engine.Assets;

/// <summary>
/// Code that comes as data. All modules of a run share one load context: that is how they find each other by name. The
/// app's own assemblies are the same for them as for the app.
/// </summary>
public static class CodeModules
{
    private static AssemblyLoadContext? s_Context;

    /// <summary>Loads a module; its bytes must come from where nobody else can change them, as a checked catalog.</summary>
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
