using nerithbase.zorv.utils;
using zorv.dirtycontainer;
using zorv.utils;
using zorv.validator;

namespace Framework.Tests;

/// <summary>What the game's modules, which are compiled elsewhere, rely on.</summary>
public class ModuleContractTests
{
    [Fact]
    public void ARuleMayWordItsOwnMessage()
    {
        var errors = new List<string>();
        Validation.MakeValidator(typeof(Ruled)).Validate(new Ruled(), errors);
        Assert.Equal(["never"], errors);
    }

    [Fact]
    public void ANodeSeesItsMarksAndItsParent()
    {
        var parent = new DirtyContainerVector<Node>();
        var node = new Node();
        node.Init(parent, 3);
        node.SetDirty(1);
        node.SetDirty(66);
        Assert.Equal((parent, 3, 2UL, 4UL), node.State);
    }

    [Theory]
    [InlineData(typeof(UrlParser), 5)]
    [InlineData(typeof(HttpPathParser), 2)]
    [InlineData(typeof(NumUtil), 1)]
    public void StaticFieldsCanBeLoadedAtRunTime(Type type, int count) =>
        Assert.Equal(count, type.GetFields().Count(field => field.IsStatic && !field.IsLiteral));

    private sealed class NeverAttribute : MemberValidateAttribute
    {
        public override string Message { get; set; } = "never";

        public override bool IsValueTypeMatch(Type tp) => true;

        public override bool Validate(object? value) => false;
    }

    private sealed class Ruled
    {
        [Never]
        public int Number { get; set; }
    }

    private sealed class Node : DirtyContainerVector<int>
    {
        public (object?, object?, ulong, ulong) State => (parent, idxInParent, status_0, status[0]);
    }
}
