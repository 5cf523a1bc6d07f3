/*
 * Builds small assemblies at run time for tests that need modules with particular types or with
 * broken references. The two loaders define a helper assembly called "missing", refer to it from a
 * second one, and then save and load only the second. The runtime therefore fails to resolve the
 * reference when it needs the type.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.Loader;

namespace Framework.Tests.Core;

/// <summary>Modules made for a test.</summary>
internal static class DynamicModule
{
    /// <summary>
    /// Run access keeps the assembly in memory: its types can be used at once but not saved.
    /// </summary>
    public static ModuleBuilder Define(string name) =>
        AssemblyBuilder.DefineDynamicAssembly(new AssemblyName(name), AssemblyBuilderAccess.Run).DefineDynamicModule(name);

    /// <summary>Loads a module in which one type's base class belongs to a module that is not there. It has a nested class.</summary>
    public static Assembly LoadWithMissingDependency(string broken, params string[] sound)
    {
        // Only a persisted builder can be written to a stream. This one never is; it exists so
        // that the other assembly can refer to its type.
        var missing = new PersistedAssemblyBuilder(new AssemblyName("missing"), typeof(object).Assembly);
        TypeBuilder missingBase = missing.DefineDynamicModule("missing").DefineType("Missing", TypeAttributes.Public);
        missingBase.CreateType();

        var builder = new PersistedAssemblyBuilder(new AssemblyName("incomplete"), typeof(object).Assembly);
        ModuleBuilder module = builder.DefineDynamicModule("incomplete");
        TypeBuilder outer = module.DefineType(broken, TypeAttributes.Public, missingBase);
        TypeBuilder nested = outer.DefineNestedType("Nested", TypeAttributes.NestedPublic);
        // The enclosing type has to be created before the nested one.
        outer.CreateType();
        nested.CreateType();
        foreach (string name in sound)
        {
            // These types have no tie to the missing assembly, so they can still load when the
            // broken one cannot.
            module.DefineType(name, TypeAttributes.Public).CreateType();
        }

        return Load(builder);
    }

    /// <summary>Loads a module whose only class has an attribute from a module that is not there.</summary>
    public static Assembly LoadWithMissingAttribute(string marked)
    {
        var missing = new PersistedAssemblyBuilder(new AssemblyName("missing"), typeof(object).Assembly);
        TypeBuilder attribute = missing.DefineDynamicModule("missing").DefineType("Mark", TypeAttributes.Public, typeof(Attribute));
        // The attribute's constructor is needed as a token for the marking below, though the
        // assembly that holds it is never loaded.
        ConstructorBuilder constructor = attribute.DefineDefaultConstructor(MethodAttributes.Public);
        attribute.CreateType();

        var builder = new PersistedAssemblyBuilder(new AssemblyName("marked"), typeof(object).Assembly);
        TypeBuilder type = builder.DefineDynamicModule("marked").DefineType(marked, TypeAttributes.Public);
        type.SetCustomAttribute(constructor, [1, 0, 0, 0]);
        type.CreateType();
        return Load(builder);
    }

    private static Assembly Load(PersistedAssemblyBuilder builder)
    {
        var image = new MemoryStream();
        builder.Save(image);
        // Saving leaves the position at the end, where the loader would find nothing to read.
        image.Position = 0;
        // A context of its own lets assemblies of the same name be loaded by several tests without
        // a clash, and being collectible it can be unloaded.
        return new AssemblyLoadContext("incomplete", isCollectible: true).LoadFromStream(image);
    }
}
