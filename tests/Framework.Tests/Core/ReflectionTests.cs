/*
 * Checks the scanning of types and members and the calling of methods through prepared delegates.
 * The nested classes Base and Derived are the material for both: their fields, their order and
 * their visibility are part of the expected results, so a new member can break a test. Assemblies
 * built at run time supply what source code cannot easily give, such as long inheritance chains
 * and missing dependencies.
 */
using System.Reflection;
using System.Reflection.Emit;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class ReflectionTests
{
    [Fact]
    public void MembersAreListedFromTheClassToItsBases()
    {
        // Base also has the static field shared, which is left out. Both fields called shadow are
        // listed, as hiding does not merge them.
        Assert.Equal(["own", "shadow", "hidden", "shadow"], Scanner.GetAllFields<Derived>().Select(field => field.Name));
        // An overridden method appears once for each class that declares it.
        Assert.Equal([typeof(Derived), typeof(Base)],
            Scanner.GetAllMethods<Derived>().Where(method => method.Name == "Call").Select(method => method.DeclaringType!));
        Assert.Equal(["Property"], Scanner.GetAllProperties(typeof(Derived)).Select(property => property.Name));
        // The members of object are not listed, even when object is the type asked for.
        Assert.Empty(Scanner.GetAllMethods<object>());
        Assert.Same(Scanner.GetAllMethods(null), Scanner.GetAllMethods(null));
        Assert.Single(Scanner.GetAllMethods<IDisposable>());
    }

    [Fact]
    public void ThirtyTwoLevelsAreScannedAndNoMore()
    {
        ModuleBuilder module = DynamicModule.Define("chain");
        Type type = typeof(object);
        for (int level = 1; level <= 33; level++)
        {
            // Each class derives from the one before, so C32 has 32 levels below object and is
            // still accepted. After the loop the type is C33, one level too many.
            type = module.DefineType("C" + level, TypeAttributes.Public, type).CreateType();
            if (level == 32)
            {
                Assert.Empty(Scanner.GetAllFields(type));
            }
        }

        Assert.Equal("too many perent level", Assert.Throws<Exception>(() => Scanner.GetAllFields(type)).Message);
    }

    [Fact]
    public void TypesAreFoundByTheBeginningOfTheirNamespace()
    {
        ModuleBuilder module = DynamicModule.Define("packages");
        foreach (string name in new[] { "game.ui.A", "game.ui.views.B", "game.uikit.C", "Game.ui.D", "E" })
        {
            module.DefineType(name).CreateType();
        }

        // The match is a plain, case-sensitive prefix: game.uikit counts as game.ui, but Game.ui
        // does not. E has no namespace and is left out in the second search too.
        Assert.Equal(["A", "B", "C"], Scanner.GetPackageTypes(module.Assembly, "game.ui").Select(type => type.Name));
        Assert.Equal(["A", "B", "C", "D"], Scanner.GetPackageTypes(module.Assembly, ["x", ""]).Select(type => type.Name));
        Assert.Empty(Scanner.GetPackageTypes(module.Assembly, []));
        // The cast selects the overload that takes several prefixes.
        Assert.Equal("param error",
            Assert.Throws<ArgsException>(() => Scanner.GetPackageTypes(module.Assembly, (string[])null!)).Message);
    }

    [Fact]
    public void ATypeWithAMissingDependencyDoesNotHideTheOthers()
    {
        Assembly module = DynamicModule.LoadWithMissingDependency("game.Broken", "game.First", "game.Last");
        Assert.Throws<ReflectionTypeLoadException>(module.GetTypes);
        // GetTypes throws for this assembly, yet the scanner still returns the types that load.
        // The names are sorted so that the test does not depend on their order.
        Assert.Equal(["First", "Last"], Scanner.GetPackageTypes(module, "game").Select(type => type.Name).Order());
        Assert.Empty(Scanner.GetPackageTypes(module, "other"));
    }

    [Fact]
    public void APreparedMethodBehavesAsTheMethod()
    {
        var target = new Derived();
        // The method is looked up on Base but runs on a Derived, so the override must answer.
        Assert.Equal("derived 3", Caller(target, "Call").Call(3));
        Assert.Equal("derived 3", Caller(target, "Call").Call(3, "ignored"));
        Assert.Equal("derived 3", Caller(target, "Call").CallDirect(3));
        Assert.Null(Caller(target, "Nothing").Call());
        Assert.Equal(7, new MethodCaller(Method("Add")).Call(3, 4));
        Assert.Equal(3, new FastMethodInfo(Method("Add")).Invoke(null, 1, 2));

        // Passing the array itself lets the test see that a ref parameter is not written back:
        // Raise returns 2, but the element stays 1.
        object?[] args = [1];
        Assert.Equal(2, Caller(target, "Raise").Call(args));
        Assert.Equal(1, args[0]);
    }

    [Fact]
    public void FaultsOfACallReachTheCallerAsTheyAre()
    {
        var target = new Derived();
        // Call lets the method's own exception through, while CallDirect wraps it as reflection
        // does.
        Assert.Throws<IOException>(() => Caller(target, "Fail").Call());
        Assert.Throws<TargetInvocationException>(() => Caller(target, "Fail").CallDirect());
        Assert.Throws<TargetParameterCountException>(() => Caller(target, "Fail").CallDirect(1));
        // Call does not check arguments beforehand: a missing one fails as an array access, a
        // wrong type or target as a cast.
        Assert.Throws<IndexOutOfRangeException>(() => Caller(target, "Call").Call());
        Assert.Throws<InvalidCastException>(() => Caller(target, "Call").Call("x"));
        Assert.Throws<NullReferenceException>(() => Caller(null, "Call").Call(1));
        Assert.Throws<InvalidCastException>(() => Caller("x", "Call").Call(1));
    }

    private static MethodCaller Caller(object? target, string name) => new(target, Method(name));

    /// <summary>
    /// Finds public methods only; a misspelt name gives null despite the exclamation mark.
    /// </summary>
    private static MethodInfo Method(string name) => typeof(Base).GetMethod(name)!;

    private class Base
    {
        protected static int shared = 0;
        private readonly int hidden = 0;
        protected int shadow = 0;

        public static int Add(int a, int b) => a + b;

        public virtual object Call(int value) => "base " + value + hidden;

        public void Nothing()
        {
        }

        public void Fail() => throw new IOException();

        public int Raise(ref int value) => ++value;
    }

    private class Derived : Base
    {
        private readonly int own = 0;
        protected new int shadow = 0;

        private int Property => own;

        public override object Call(int value) => "derived " + (value + Property);
    }
}
