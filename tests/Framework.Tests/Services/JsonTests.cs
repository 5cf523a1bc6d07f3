/*
 * Checks the text that JsonSerializer produces and how StringBuilderPool reuses its buffers. The
 * serializer looks up a converter by type in a JsonContext; map and list converters write just the
 * children that were added to them, each read through a member getter.
 */
using System.Text;
using zorv.exception;
using zorv.simplejson;

namespace Framework.Tests.Services;

public class JsonTests
{
    [Fact]
    public void ValuesAreWrittenPlainlyAndMembersAsTheCallerSays()
    {
        var context = new JsonContext();
        var json = new JsonSerializer(context);
        Assert.Equal("-42", json.Serialize(-42));
        Assert.Equal("True", json.Serialize(true));
        Assert.Equal("1.5", json.Serialize(1.5));
        Assert.Equal("Friday", json.Serialize(DayOfWeek.Friday));
        Assert.Equal("say \"hi\"\n", json.Serialize("say \"hi\"\n"));
        // No serializer is set for this tuple type yet; once one is, the same value gives "{}".
        Assert.Throws<NerithException>(() => json.Serialize((1, 2)));

        var map = new JsonMapSerializer();
        var list = new JsonListSerializer();
        context.SetSerializer(typeof((int, int)), map);
        context.SetSerializer(typeof((int, int, int)), list);
        Assert.Equal("{}", json.Serialize((1, 2)));
        Assert.Equal("[]", json.Serialize((1, 2, 3)));
        map.ChildSerializers.Add(new("a", new(new Member(pair => (((int, int))pair!).Item1), new ToStringSerializer())));
        map.ChildSerializers.Add(new("b", new(new Member(pair => (((int, int))pair!).Item2), new ToStringSerializer())));
        // This getter ignores the triple and supplies its own pair, which the map then writes, so
        // the output nests.
        list.ChildSerializers.Add(new(new Member(_ => (1, 2)), map));
        list.ChildSerializers.Add(new(new Member(_ => 'x'), context.GetSerializer(typeof(char))));
        Assert.Equal("[{a:1,b:2},x]", json.Serialize((1, 2, 3)));
    }

    [Fact]
    public void APoolKeepsAFewBuffersThatAreNotTooLarge()
    {
        var pool = new StringBuilderPool(2, 1000);
        // The pool has room for two: "c" comes when it is full, and the last exceeds the capacity
        // limit of 1000. The kept ones come back emptied, the latest first.
        StringBuilder[] buffers = [new("a"), new("b"), new("c"), new(1001)];
        Array.ForEach(buffers, pool.Free);
        Assert.Same(buffers[1], pool.Malloc());
        Assert.Same(buffers[0], pool.Malloc());
        Assert.Equal("", buffers[0].ToString());
        Assert.DoesNotContain(pool.Malloc(), buffers);
    }

    private sealed class Member(Func<object?, object?> get) : IMemberGetter
    {
        public object? GetMember(object? obj) => get(obj);
    }
}
