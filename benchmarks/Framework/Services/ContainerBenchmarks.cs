/*
 * Emits two chains of 200 classes at setup, one for each container, in which each class but the
 * first needs the one before it. Each benchmark then registers a chain, builds the container and
 * looks up every class. The chains differ in how the dependency comes in: by a marked field for
 * BeanContainer, by a constructor parameter for ServiceProvider.
 */
using System.Reflection;
using System.Reflection.Emit;
using BenchmarkDotNet.Attributes;
using Microsoft.Extensions.DependencyInjection;
using zorv.config;
using zorv.ioc;

namespace Benchmarks.Framework.Services;

/// <summary>Makes 200 beans, each with the one before it, and looks each of them up.</summary>
[MemoryDiagnoser]
public class ContainerBenchmarks
{
    private const int Beans = 200;

    private Type[] beans = null!;
    private Type[] services = null!;

    [GlobalSetup]
    public void Setup()
    {
        ModuleBuilder module = AssemblyBuilder
            .DefineDynamicAssembly(new AssemblyName("beans"), AssemblyBuilderAccess.Run).DefineDynamicModule("beans");
        beans = MakeChain(module, "Bean", DefineMember);
        services = MakeChain(module, "Service", DefineConstructor);
    }

    /// <summary>
    /// Singletons are made on first lookup. As the lookups follow the chain, each makes one object
    /// and finds the one before it ready; disposing the provider is measured as well.
    /// </summary>
    [Benchmark(Baseline = true)]
    public object? ServiceProvider()
    {
        var collection = new ServiceCollection();
        foreach (Type type in services)
        {
            collection.AddSingleton(type);
        }

        using ServiceProvider provider = collection.BuildServiceProvider();
        object? last = null;
        foreach (Type type in services)
        {
            last = provider.GetService(type);
        }

        return last;
    }

    [Benchmark]
    public object? BeanContainer()
    {
        var builder = new BeanContainerBuilder(null, new Properties(new Dictionary<string, string>()));
        foreach (Type type in beans)
        {
            builder.RegisterBean(type);
        }

        BeanContainer container = builder.Build();
        object? last = null;
        foreach (Type type in beans)
        {
            last = container.GetBean(type);
        }

        return last;
    }

    /// <summary>
    /// The names carry the index, as in Bean0 and Bean1, because a module refuses two types of one
    /// name.
    /// </summary>
    private static Type[] MakeChain(ModuleBuilder module, string name, Action<TypeBuilder, Type> define)
    {
        var chain = new Type[Beans];
        for (int i = 0; i < chain.Length; i++)
        {
            TypeBuilder type = module.DefineType(name + i, TypeAttributes.Public);
            if (i > 0)
            {
                define(type, chain[i - 1]);
            }

            // The finished type is stored, as the next class uses it as the type of its field.
            chain[i] = type.CreateType();
        }

        return chain;
    }

    /// <summary>
    /// For Bean1 this is the field [Autowired] private Bean0 previous; CreateType adds the default
    /// constructor.
    /// </summary>
    private static void DefineMember(TypeBuilder type, Type dependency)
    {
        ConstructorInfo mark = typeof(AutowiredAttribute).GetConstructor([])!;
        type.DefineField("previous", dependency, FieldAttributes.Private)
            .SetCustomAttribute(new CustomAttributeBuilder(mark, []));
    }

    /// <summary>
    /// For Service1 this is the constructor Service1(Service0 previous) { this.previous = previous;
    /// }, with the call of the base constructor that C# would add.
    /// </summary>
    private static void DefineConstructor(TypeBuilder type, Type dependency)
    {
        FieldBuilder field = type.DefineField("previous", dependency, FieldAttributes.Private);
        ILGenerator code = type
            .DefineConstructor(MethodAttributes.Public, CallingConventions.Standard, [dependency]).GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Call, typeof(object).GetConstructor([])!);
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ldarg_1);
        code.Emit(OpCodes.Stfld, field);
        code.Emit(OpCodes.Ret);
    }
}
