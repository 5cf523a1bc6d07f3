using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.Loader;

namespace Framework.Tests.Core;

/// <summary>Modules made for a test.</summary>
internal static class DynamicModule
{
    public static ModuleBuilder Define(string name) =>
        AssemblyBuilder.DefineDynamicAssembly(new AssemblyName(name), AssemblyBuilderAccess.Run).DefineDynamicModule(name);

    /// <summary>Loads a module in which one type's base class belongs to a module that is not there. It has a nested class.</summary>
    public static Assembly LoadWithMissingDependency(string broken, params string[] sound)
    {
        var missing = new PersistedAssemblyBuilder(new AssemblyName("missing"), typeof(object).Assembly);
        TypeBuilder missingBase = missing.DefineDynamicModule("missing").DefineType("Missing", TypeAttributes.Public);
        missingBase.CreateType();

        var builder = new PersistedAssemblyBuilder(new AssemblyName("incomplete"), typeof(object).Assembly);
        ModuleBuilder module = builder.DefineDynamicModule("incomplete");
        TypeBuilder outer = module.DefineType(broken, TypeAttributes.Public, missingBase);
        TypeBuilder nested = outer.DefineNestedType("Nested", TypeAttributes.NestedPublic);
        outer.CreateType();
        nested.CreateType();
        foreach (string name in sound)
        {
            module.DefineType(name, TypeAttributes.Public).CreateType();
        }

        var image = new MemoryStream();
        builder.Save(image);
        image.Position = 0;
        return new AssemblyLoadContext("incomplete", isCollectible: true).LoadFromStream(image);
    }
}
