/*
 * Builds small .NET assemblies in memory with reflection emit and returns their bytes, so that a
 * test can have a game module without compiling one. One method gives an empty module or one with
 * a single main type, the other a fixed text lookup. Both follow the same order: define the type,
 * emit its bodies, finish it with CreateType, and only then save the assembly to a stream. No
 * state is kept between calls.
 */
using System.Reflection;
using System.Reflection.Emit;
using Engine;

namespace App.Tests.Launch;

/// <summary>Makes the files of tiny game modules.</summary>
internal static class TestModules
{
    /// <summary>An empty module, or with a main type whose <c>Startup</c> writes a line or raises a fault.</summary>
    public static byte[] Make(string name, string? mainType = null, string? startupLine = null)
    {
        var assembly = new PersistedAssemblyBuilder(new AssemblyName(name), typeof(object).Assembly);
        ModuleBuilder module = assembly.DefineDynamicModule(name);
        if (mainType != null)
        {
            TypeBuilder type = module.DefineType(mainType, TypeAttributes.Public);
            ConstructorBuilder constructor = type.DefineDefaultConstructor(MethodAttributes.Public);

            // The getter's body is just a constructor call, so each read of Instance gives a new
            // object, not a shared one.
            ILGenerator get =
                Method(type, "get_Instance", MethodAttributes.Static | MethodAttributes.SpecialName, type, out MethodBuilder getter);
            get.Emit(OpCodes.Newobj, constructor);
            get.Emit(OpCodes.Ret);
            // This link in the metadata is what makes Instance a property. Without it, reflection
            // would find only a method named get_Instance.
            type.DefineProperty("Instance", PropertyAttributes.None, type, null).SetGetMethod(getter);

            ILGenerator startup = Method(type, "Startup", MethodAttributes.HideBySig, typeof(void), out _);
            if (startupLine != null)
            {
                startup.Emit(OpCodes.Ldstr, startupLine);
                startup.Emit(OpCodes.Call, typeof(EngineConsole).GetMethod(nameof(EngineConsole.Info))!);
                startup.Emit(OpCodes.Ret);
            }
            else
            {
                // This emits the creation of the exception and the throw, so the body ends there
                // and needs no Ret.
                startup.ThrowException(typeof(NotImplementedException));
            }

            // The bodies must be complete before this call, and the type must be finished before
            // the assembly is saved.
            type.CreateType();
        }

        using var file = new MemoryStream();
        assembly.Save(file);
        return file.ToArray();
    }

    /// <summary>
    /// A module with the game's text lookup: a key's text is the key without its first character, and an empty key raises a
    /// fault.
    /// </summary>
    public static byte[] MakeTexts()
    {
        var assembly = new PersistedAssemblyBuilder(new AssemblyName("Texts"), typeof(object).Assembly);
        TypeBuilder type = assembly.DefineDynamicModule("Texts").DefineType("GameApp.UIUtil");
        ILGenerator lang = type.DefineMethod("Lang", MethodAttributes.Private | MethodAttributes.Static, typeof(string), [typeof(string)])
            .GetILGenerator();
        // Lang is static, so argument 0 is the key itself. The body is key.Substring(1): "#menu"
        // gives "menu", and "" raises ArgumentOutOfRangeException because 1 lies past its end.
        lang.Emit(OpCodes.Ldarg_0);
        lang.Emit(OpCodes.Ldc_I4_1);
        lang.Emit(OpCodes.Callvirt, typeof(string).GetMethod(nameof(string.Substring), [typeof(int)])!);
        lang.Emit(OpCodes.Ret);
        type.CreateType();
        using var file = new MemoryStream();
        assembly.Save(file);
        return file.ToArray();
    }

    private static ILGenerator Method(TypeBuilder type, string name, MethodAttributes kind, Type result, out MethodBuilder method)
    {
        method = type.DefineMethod(name, MethodAttributes.Public | kind, result, Type.EmptyTypes);
        return method.GetILGenerator();
    }
}
