/*
 * Pins down the contracts of the collection helpers, the lazily created list and the attribute
 * stores. The helpers are tried on their edge cases: null against empty, duplicates, zero weights
 * and results that share an argument's array. The attribute tests build up from a store with a
 * parent to a session context, where request values hide session values. Each test makes its own
 * objects, and within a test the order of calls matters, as later assertions rely on earlier
 * writes.
 */
using zorv.utils;

namespace Framework.Tests.Core;

public class CollectionsTests
{
    [Fact]
    public void ContainersAreBuiltFromValues()
    {
        Assert.Equal([1, 2], Collections.ToList(1, 2));
        Assert.Equal([1], Collections.ToSet(1, 1));
        // Arguments alternate between key and value, so "a", "b" is one entry.
        Assert.Equal(["b"], Collections.ToMap("a", "b").Values);
        Assert.Empty(Collections.ToMap<int>(null));
        Assert.Equal([1, 2], Collections.ToArray(Collections.ToList(1, 2)));
        // The third value is a key with nothing to go with it.
        Assert.Equal("key value num not match", Assert.Throws<Exception>(() => Collections.ToMap(1, 2, 3)).Message);
        // A repeated key is an error; the later value does not replace the earlier.
        Assert.Throws<ArgumentException>(() => Collections.ToMap(1, 2, 1, 3));
    }

    [Fact]
    public void ContainersAreComparedByElement()
    {
        // An array of strings seen as an array of objects: making a Span<object> of it would throw
        // ArrayTypeMismatchException, so the comparison must cope with that as well as with null
        // elements.
        string[] texts = ["a", null!];
        object[] covariant = texts;
        Assert.True(Collections.Equals(covariant, new object[] { "a", null! }));
        Assert.True(Collections.Equals((int[]?)null, null));
        Assert.False(Collections.Equals(null, Array.Empty<int>()));
        Assert.False(Collections.Equals(Collections.ToList(1, 2), Collections.ToList(2, 1)));
        Assert.True(Collections.Equals(Collections.ToSet(1, 2), Collections.ToSet(2, 1)));
        // The counts match and one element is shared, so neither is enough for equality.
        Assert.False(Collections.Equals(Collections.ToSet(1, 2), Collections.ToSet(3, 1)));
        Assert.True(Collections.Equals(Collections.ToMap(1, 2, 3, 4), Collections.ToMap(3, 4, 1, 2)));
        Assert.False(Collections.Equals(Collections.ToMap(1, 2), Collections.ToMap(1, 3)));
    }

    [Fact]
    public void RandomDrawsKeepToTheElements()
    {
        var list = Enumerable.Range(0, 100).ToList();
        Collections.Shuffle(list);
        // Among 100! orders, the chance that a shuffle leaves the list as it was is negligible.
        Assert.NotEqual(Enumerable.Range(0, 100), list);
        Assert.Equal(Enumerable.Range(0, 100), list.Order());

        // The function gives each element its weight. With no weight at all nothing can be drawn,
        // and the result is null.
        Assert.Null(Collections.RandInPool(["a", "b"], _ => 0));
        Assert.Equal(["b", "c"], Enumerable.Range(0, 1000)
            .Select(_ => Collections.RandInPool(["a", "b", "c"], item => item == "a" ? 0 : 1)).Distinct().Order());
    }

    [Fact]
    public void ArraysMergeAndKeysAreRemoved()
    {
        int[] one = [1];
        Assert.Null(Objects.Merge<int>(null, null));
        // If one side is empty or null, the other array itself comes back, not a copy, so writing
        // to the result changes the argument.
        Assert.Same(one, Objects.Merge([], one));
        Assert.Same(one, Objects.Merge(one, null));
        Assert.Equal([1, 1], Objects.Merge(one, one));
        // Each key given takes away one occurrence: 1, 1, 2 without one 1 is 1, 2, and it takes
        // two to leave just 2.
        Assert.Equal([1, 2], Objects.RemoveAll(Collections.ToList(1, 1, 2), [1]));
        Assert.Equal([2], Objects.RemoveAll(Collections.ToList(1, 1, 2), [1, 1]));
        Assert.Equal([3], Objects.RemoveAll(Collections.ToMap(1, 2, 3, 4), [1, 7]).Keys);
        Assert.Equal(typeof(List<int>).GetInterfaces().ToHashSet(), Objects.GetInterfaces(typeof(List<int>)));
    }

    [Fact]
    public void ALazyListIsSharedFromItsFirstElementOn()
    {
        var list = default(LazyList<int>);
        Assert.Equal((0, -1, false, false), (list.Count, list.IndexOf(1), list.Contains(1), list.Remove(1)));
        // Reading and removing at a bad index throw different exceptions, and callers may depend
        // on which.
        Assert.Throws<IndexOutOfRangeException>(() => default(LazyList<int>)[0]);
        Assert.Throws<ArgumentOutOfRangeException>(() => default(LazyList<int>).RemoveAt(0));
        foreach (int _ in list)
        {
            Assert.Fail("empty");
        }

        // A copy made before the first Add has no storage to share and stays empty; one made
        // afterwards sees later changes. The shared list goes from 1 to 2, 1 and then to 2, 3,
        // which sums to 5.
        LazyList<int> before = list;
        list.Add(1);
        LazyList<int> after = list;
        list.Insert(0, 2);
        list[1] = 3;
        Assert.Equal((0, 2, 3), (before.Count, after.Count, after[1]));
        int sum = 0;
        foreach (int item in after)
        {
            sum += item;
        }

        Assert.Equal(5, sum);
    }

    [Fact]
    public void AttributesAreLookedUpInTheParentAndPutOnce()
    {
        var parent = new KVAttributes();
        var child = new KVAttributes(parent);
        parent.PutAttribute("k", "parent");
        Assert.Equal("parent", child.GetAttribute("k"));
        // Put refuses a key only if this store has it itself, so the parent's entry is no
        // obstacle. Set overwrites, and without a key it files the value under its type.
        child.PutAttribute("k", "child");
        Assert.Throws<ArgumentException>(() => child.PutAttribute("k", "again"));
        child.SetAttribute("k", "set");
        child.SetAttribute(5);
        Assert.Equal(("set", 5), (child.GetAttribute("k"), child.GetAttribute(typeof(int))));
        child.Clear();
        Assert.Equal("parent", child.GetAttribute("k"));
    }

    [Fact]
    public void ASessionKeysValuesByTheTypeTheyArePassedAs()
    {
        var context = new SessionContext();
        // The type argument is the key, so the value is not found under int. Passed as object
        // below, a value is filed under its runtime type instead.
        context.PutAttribute<IFormattable>(1);
        Assert.Equal((1, null), (context.GetAttribute<IFormattable>(), context.GetAttribute(typeof(int))));
        context.PutAttribute((object)2);
        Assert.Equal(2, context.GetAttribute<int>());
        // A missing value comes back as null, which cannot be unboxed to a long.
        Assert.Throws<NullReferenceException>(() => context.GetAttribute<long>());

        context.PutAttribute("k", "session");
        context.RequestAttributes.PutAttribute("k", "request");
        // The request's value wins, and the session's remains beneath it. Clear has to empty both,
        // or one would still show.
        Assert.Equal(("request", "session"), (context.GetAttribute("k"), context.SessionAttributes.GetAttribute("k")));
        context.Clear();
        Assert.Null(context.GetAttribute("k"));
    }
}
