/*
 * Checks the change tracking of the dirty map and vector: which changes they report, that a
 * refused change leaves no trace, and when two of them count as equal. The tests make changes,
 * read them back through ForeachDirty and start afresh with ClearDirty. The last test ties this
 * together by replaying random changes of nested containers into a copy, round after round, and
 * comparing the two.
 */
using zorv.dirtycontainer;
using zorv.exception;

namespace Framework.Tests.Services;

public class DirtyContainerTests
{
    [Fact]
    public void MapRecordsReadAsTheChangesThatWereMade()
    {
        var map = new DirtyContainerMap<string, string>();
        map.Set("new", "1");
        Assert.Equal([("new", "1")], Changes(map));
        map.ClearDirty();

        // Replacing a value that existed at the last ClearDirty is reported as a removal and then
        // the new value, while a new key gives its value alone. Removing a key that was never
        // there is reported too.
        map.Set("new", "2");
        map.Set("other", "3");
        map.Remove("never");
        Assert.Equal([("new", null), ("new", "2"), ("other", "3"), ("never", null)], Changes(map));

        // Setting null removes the key.
        map["new"] = null;
        Assert.False(map.Keys.Contains("new"));
        Assert.Equal(("new", null), Changes(map)[0]);
        map.Clear();
        map.ClearDirty();
        Assert.Empty(Changes(map));

        // An int can't be null, so the removal shows as 0 and each key gives two entries. Size is
        // 1 because removing 8 adds nothing.
        var numbers = new DirtyContainerMap<int, int>();
        numbers.Set(7, 0);
        numbers.Remove(8);
        Assert.Equal(1, numbers.Size());
        Assert.Equal([(7, 0), (7, 0), (8, 0), (8, 0)], Changes(numbers));
    }

    [Fact]
    public void ARefusedChangeLeavesTheMapAsItWas()
    {
        // Held belongs to another map from here on, and a node can have only one owner at a time.
        var held = new DirtyContainerMap<int, string>();
        var owner = new DirtyContainerMap<string, DirtyContainerMap<int, string>>();
        owner.Set("held", held);
        var map = new DirtyContainerMap<string, DirtyContainerMap<int, string>>
        {
            SizeLimit = 1,
            KeyValidater = key => key != "bad",
            ValueValidater = value => value.Size() == 0,
        };
        var first = new DirtyContainerMap<int, string>();
        map.Set("a", first);
        map.ClearDirty();

        var full = new DirtyContainerMap<int, string>();
        full.Set(1, "x");
        Refused("container map size limit", () => map.Set("b", new()));
        Refused("dirty container map key null", () => map.Set(null!, null));
        Refused("container vector key validate failed", () => map.Remove("bad"));
        Refused("container vector value validate failed", () => map.Set("a", full));
        Refused("container element already attached", () => map.Set("a", held));
        // Checked after all five refusals: the old node is still attached and its key isn't even
        // marked as changed.
        Assert.Equal((1, true, false), (map.Size(), first.IsAttached(), map.IsDirty("a")));

        // Allowed although the map is full, since null adds no entry. The validator would fail on
        // null, so it must not be asked about it. Replacing "a" keeps the size at 1 and releases
        // the old node.
        map.Set("b", null);
        map.Set("a", new());
        Assert.False(first.IsAttached());
    }

    [Fact]
    public void VectorReusesFreeSlotsAndDropsOnlyThoseAtTheEnd()
    {
        var vector = new DirtyContainerVector<string>();
        // Setting slot 2 of an empty vector leaves 0 and 1 free. Once 0 is filled, Add takes the
        // free slot 1, and only then appends at 3.
        vector.Set(2, "z");
        vector.Set(0, "x");
        Assert.Equal([(0, "x"), (2, "z")], Changes(vector));
        Assert.Equal(1, vector.Add("y"));
        Assert.Equal(3, vector.Add("w"));
        vector.Set(1, null);
        Assert.Equal(1, vector.Add("v"));
        Assert.Equal(4, vector.Add("u"));

        vector.Set(1, null);
        vector.Set(3, null);
        vector.Set(4, null);
        vector.ClearDirty();
        // Of five slots, 1, 3 and 4 are empty. The two at the end are dropped, but slot 1 stays
        // because slot 2 behind it is still in use.
        Assert.Equal(3, vector.Size());

        vector.Clear();
        // Clear reports each slot as removed, the empty one included. The size is 0 after
        // ClearDirty.
        Assert.Equal([(0, null), (1, null), (2, null)], Changes(vector));
        vector.ClearDirty();
        Assert.Equal(0, vector.Size());
        Assert.Equal(0, vector.Add("t"));
    }

    [Fact]
    public void ARefusedChangeLeavesTheVectorAsItWas()
    {
        var held = new DirtyContainerMap<int, string>();
        new DirtyContainerMap<int, DirtyContainerMap<int, string>>().Set(1, held);
        var vector = new DirtyContainerVector<DirtyContainerMap<int, string>> { SizeLimit = 2 };
        var first = new DirtyContainerMap<int, string>();
        vector.Set(0, first);
        vector.ClearDirty();

        Refused("container element already attached", () => vector.Set(0, held));
        Refused("container element already attached", () => vector.Add(held));
        // A limit of 2 allows the indexes 0 and 1, and a negative index is refused with the same
        // message.
        Refused("container vector size limit", () => vector.Set(2, new()));
        Refused("container vector size limit", () => vector.Set(-1, new()));
        Assert.Equal((1, true, false), (vector.Size(), first.IsAttached(), vector.IsDirty(0)));
        Assert.Equal(1, vector.Add(new()));

        // Its own node may be stored again, and counts as replaced.
        vector.Set(0, first);
        Assert.True(first.IsAttached());
        // The range leaves out the change of slot 1, which the Add above has made.
        Assert.Equal([(0, null), (0, first)], Changes(vector)[..2]);
    }

    [Fact]
    public void EqualityTellsEveryDifference()
    {
        DirtyContainerMap<int, int> a = new(), b = new();
        // Both maps have one entry with the value 0, so only the keys tell them apart. A
        // difference is thrown as an ArgsException, not returned as false.
        a.Set(1, 0);
        b.Set(2, 0);
        Assert.Throws<ArgsException>(() => a.Equals(b));
        b.Remove(2);
        b.Set(1, 0);
        Assert.True(a.Equals(b));
        Assert.Throws<ArgsException>(() => a.Equals(new DirtyContainerMap<int, long>()));

        DirtyContainerVector<string> v = new(), w = new();
        v.Set(0, "x");
        w.Set(0, "x");
        // An empty slot at the end doesn't count as a difference.
        w.Set(1, null);
        Assert.True(v.Equals(w));
        w.Set(1, "y");
        Assert.Throws<ArgsException>(() => v.Equals(w));
    }

    [Fact]
    public void ChangesReplayedIntoACopyMakeItEqual()
    {
        // The seed fixes the whole sequence of changes, so a failing run can be repeated.
        for (int seed = 0; seed < 200; seed++)
        {
            var random = new Random(seed);
            var source = new DirtyContainerMap<string, object>();
            var copy = new DirtyContainerMap<string, object>();
            for (int round = 0; round < 15; round++)
            {
                for (int i = random.Next(12); i > 0; i--)
                {
                    Change(source, random, depth: 0);
                }

                Replay(source, copy);
                // Both sides are cleared, as replaying marks the copy as changed too. The next
                // round then carries only its own changes.
                source.ClearDirty();
                copy.ClearDirty();
                Assert.True(source.Equals(copy), $"seed {seed}");
                Assert.Empty(Changes(source));
            }
        }
    }

    private static void Change(object node, Random random, int depth)
    {
        // Now and then whole subtrees change, mostly something deep inside.
        object[] children = node is DirtyContainerMap<string, object> m
            ? [.. m.Values.OfType<IDirtyContainerMark>()]
            : [.. Elements((DirtyContainerVector<object>)node).OfType<IDirtyContainerMark>()];
        // Two times out of three the change goes to a child, if there is one.
        if (children.Length > 0 && random.Next(3) > 0)
        {
            Change(children[random.Next(children.Length)], random, depth + 1);
            return;
        }

        if (random.Next(25) == 0)
        {
            ((dynamic)node).Clear();
            return;
        }

        // Up to depth 2 the cases 3 and 4 add a new container; from depth 3 on only 0 to 2 can
        // come up, so nesting ends there.
        object? value = random.Next(depth < 3 ? 5 : 3) switch
        {
            0 => null,
            3 => Filled(new DirtyContainerMap<string, object>(), random, depth),
            4 => Filled(new DirtyContainerVector<object>(), random, depth),
            _ => random.Next(100).ToString(),
        };
        // Six keys, and mostly the slots 0 to 4, make replacing and removing frequent. One Set in
        // ten goes as far as slot 149 and leaves gaps behind.
        if (node is DirtyContainerMap<string, object> map)
        {
            map.Set("k" + random.Next(6), value);
        }
        else if (random.Next(3) == 0)
        {
            ((DirtyContainerVector<object>)node).Add(value);
        }
        else
        {
            ((DirtyContainerVector<object>)node).Set(random.Next(10) == 0 ? random.Next(150) : random.Next(5), value);
        }
    }

    /// <summary>
    /// Changes the node before it has an owner, so its contents must be reported once it is stored.
    /// </summary>
    private static object Filled(object node, Random random, int depth)
    {
        for (int i = random.Next(3); i > 0; i--)
        {
            Change(node, random, depth + 1);
        }

        return node;
    }

    /// <summary>
    /// Both arguments must be the same kind of container, which Apply checks before it plays into
    /// an existing node.
    /// </summary>
    private static void Replay(object source, object copy)
    {
        if (source is DirtyContainerMap<string, object> map)
        {
            var target = (DirtyContainerMap<string, object>)copy;
            map.ForeachDirty((key, value) => Apply(value, target.Get(key), received => target.Set(key, received)));
        }
        else
        {
            var target = (DirtyContainerVector<object>)copy;
            ((DirtyContainerVector<object>)source).ForeachDirty(
                (key, value) => Apply(value, target.Get(key), received => target.Set(key, received)));
        }
    }

    /// <summary>What a receiver does: stores plain values, and plays a node's changes into the node it has there.</summary>
    private static void Apply(object? value, object? present, Action<object?> store)
    {
        // Null comes this way too and removes the old element. A replaced node is reported as null
        // first, so its successor finds nothing present and gets a new node instead of being mixed
        // into the old one.
        if (value is not IDirtyContainerMark)
        {
            store(value);
        }
        else if (present?.GetType() == value.GetType())
        {
            Replay(value, present);
        }
        else
        {
            // Filled before it is stored, and made anew because the source's node already has an
            // owner.
            object node = Activator.CreateInstance(value.GetType())!;
            Replay(value, node);
            store(node);
        }
    }

    private static List<object?> Elements(DirtyContainerVector<object> vector)
    {
        var elements = new List<object?>();
        foreach (object? element in vector)
        {
            elements.Add(element);
        }

        return elements;
    }

    /// <summary>
    /// A list keeps the order and the repeated keys, which a dictionary would lose.
    /// </summary>
    private static List<(K, T?)> Changes<K, T>(DirtyContainerMap<K, T> map)
        where K : notnull
    {
        var changes = new List<(K, T?)>();
        map.ForeachDirty((key, value) => changes.Add((key, value)));
        return changes;
    }

    private static List<(int, T?)> Changes<T>(DirtyContainerVector<T> vector)
    {
        var changes = new List<(int, T?)>();
        vector.ForeachDirty((key, value) => changes.Add((key, value)));
        return changes;
    }

    private static void Refused(string message, Action change) =>
        Assert.Equal(message, Assert.ThrowsAny<Exception>(change).Message);
}
