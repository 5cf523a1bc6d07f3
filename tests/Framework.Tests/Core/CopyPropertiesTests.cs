/*
 * Checks which members Utils.CopyProperties carries from one object to another, both for whole
 * objects and for a single named property. The private classes at the end are built to match,
 * differ or clash in name, type and kind, and the tests read the target to see what arrived.
 */
using zorv.utils;

namespace Framework.Tests.Core;

public class CopyPropertiesTests
{
    [Fact]
    public void MembersOfOneNameAndTypeAreCopied()
    {
        var target = new Target { Other = 1, Wider = 1 };
        Utils.CopyProperties(new Source(), target);
        // Crossed goes from a field to a property. Other has no source, and Wider stays 1 because
        // an int is not converted to a long.
        Assert.Equal(("p", "f", 3, 1, 1), (target.Property, target.Field, target.Crossed, target.Other, target.Wider));

        // An object of the same class, with its constant and its indexer.
        var copy = new Source { Property = null! };
        // Neither a constant nor an indexer can be copied like a plain value, so both must be
        // passed over without an exception.
        Utils.CopyProperties(new Source(), copy);
        Assert.Equal("p", copy.Property);
    }

    [Fact]
    public void AMemberThatHidesAnotherIsTheOneToCopy()
    {
        var target = new Target();
        // The source has two fields called Field: "f" in the base class and "own" in the derived
        // one.
        Utils.CopyProperties(new Hiding { Field = "own" }, target);
        Assert.Equal("own", target.Field);
    }

    [Fact]
    public void ASinglePropertyCanBeCopied()
    {
        var target = new Target();
        // Only the first call copies. A field, a property of another type and the indexer, whose
        // name is Item, are ignored without an error.
        Utils.CopyProperties(new Source(), target, "Property");
        Utils.CopyProperties(new Source(), target, "Field");
        Utils.CopyProperties(new Source(), target, "Wider");
        Utils.CopyProperties(new Source(), target, "Item");
        Assert.Equal(("p", null, 0), (target.Property, target.Field, target.Wider));
        Assert.StartsWith("Source and destination cannot be null",
            Assert.Throws<ArgumentNullException>(() => Utils.CopyProperties(null!, target, "Property")).Message);
    }

    private class Source
    {
        public const int Constant = 1;

        public string Field = "f";
        public int Crossed = 3;

        public string Property { get; set; } = "p";

        public int Wider { get; set; } = 5;

        public int this[int index]
        {
            get => index;
            set { }
        }
    }

    private class Hiding : Source
    {
        public new string Field = "";
    }

    private class Target
    {
        public string? Field;
        public int Other;

        public string? Property { get; set; }

        public int Crossed { get; set; }

        public long Wider { get; set; }

        public int this[int index]
        {
            get => index;
            set { }
        }
    }
}
