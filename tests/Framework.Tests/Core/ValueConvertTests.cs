using System.Collections;
using zorv.exception;
using zorv.utils;

namespace Framework.Tests.Core;

public class ValueConvertTests
{
    private readonly ValueConvertDefault convert = new();

    public enum Level
    {
        Value2 = 11,
        Value1 = 10,
    }

    public static TheoryData<Type, string, object> Values => new()
    {
        { typeof(double), "1.5", 1.5 },
        { typeof(float), "-1e3", -1000f },
        { typeof(bool), " TRUE ", true },
        { typeof(byte), "255", (byte)255 },
        { typeof(string), " a ", " a " },
        { typeof(Level), "Value1", Level.Value1 },
        { typeof(int[]), "12, 34,56", new[] { 12, 34, 56 } },
        { typeof(string[]), "", new[] { "" } },
        { typeof(List<int>), "", new List<int>() },
        { typeof(HashSet<string>), "a,b,a", new HashSet<string> { "a", "b" } },
        { typeof(HashSet<string>), "", new HashSet<string>() },
        { typeof(List<List<int>>), "1|2,3", new List<List<int>> { new() { 1, 2 }, new() { 3 } } },
        { typeof(Dictionary<string, int>), "a|1,b|2", new Dictionary<string, int> { ["a"] = 1, ["b"] = 2 } },
        { typeof(Dictionary<string, int>), "", new Dictionary<string, int>() },
        {
            typeof(Dictionary<Level, int[]>), "Value1|1/2/3,Value2|4",
            new Dictionary<Level, int[]> { [Level.Value1] = [1, 2, 3], [Level.Value2] = [4] }
        },
        { typeof(int[][][][][]), "1-2#3", new[] { new[] { new[] { new[] { new[] { 1, 2 }, [3] } } } } },
    };

    public static TheoryData<Type, string?, Type, string?> Faults => new()
    {
        { typeof(Level), "value1", typeof(Exception), $"unknwon enum {typeof(Level).FullName}.value1" },
        { typeof(Level), "10", typeof(Exception), $"unknwon enum {typeof(Level).FullName}.10" },
        { typeof(Level), null, typeof(Exception), $"unknwon enum {typeof(Level).FullName}." },
        { typeof(char), "a", typeof(Exception), "ToValue not support type [Char]" },
        { typeof(DateTime), "2024-01-01", typeof(Exception), "ToValue not support type [DateTime]" },
        { typeof(int?), "1", typeof(Exception), "ToValue not support type [Nullable`1]" },
        { typeof(int[][][][][][]), "1", typeof(Exception), "value split nested too deeply" },
        { typeof(List<List<List<List<Dictionary<int, int>>>>>), "1", typeof(Exception), "value split nested too deeply" },
        { typeof(Dictionary<string, int>), "a|1,b", typeof(ArgsException), "logic error" },
        { typeof(Dictionary<string, int>), "a|1,", typeof(ArgsException), "logic error" },
        { typeof(Dictionary<string, int>), "a|1|2", typeof(ArgsException), "logic error" },
        { typeof(Dictionary<string, int>), "|1", typeof(ArgsException), "logic error" },
        { typeof(Dictionary<string, int>), "a|1,a|2", typeof(ArgumentException), null },
        { typeof(List<int>), "1,,3", typeof(FormatException), null },
        { typeof(int[]), "", typeof(FormatException), null },
        { typeof(bool), "1", typeof(FormatException), null },
        { typeof(byte), "300", typeof(OverflowException), null },
        { typeof(uint), "-1", typeof(OverflowException), null },
        { typeof(int), null, typeof(InvalidCastException), null },
        { typeof(int[]), null, typeof(NullReferenceException), null },
    };

    [Theory]
    [MemberData(nameof(Values), DisableDiscoveryEnumeration = true)]
    public void TextsBecomeValuesInAnyCulture(Type type, string text, object expected)
    {
        using var culture = new LocalCulture("de-DE");
        object? value = convert.ToValue(type, text);
        Assert.IsType(type, value);
        Assert.Equal(expected, value);
    }

    [Theory]
    [MemberData(nameof(Faults), DisableDiscoveryEnumeration = true)]
    public void UnfitTextsAndTypesAreRefused(Type type, string? text, Type error, string? message)
    {
        using var culture = new LocalCulture("de-DE");
        Exception actual = Assert.Throws(error, () => convert.ToValue(type, text));
        if (message is not null)
        {
            Assert.Equal(message, actual.Message);
        }
    }

    [Fact]
    public void RegisteredConvertersAndSeparatorsServeEveryLevel()
    {
        using var culture = new LocalCulture("de-DE");
        convert.SetValueConvert(typeof(int), new Negative());
        convert.SetValueConvert(typeof(Level), new Negative());
        convert.SetValueConvert(typeof(DateTime), new DateTimeValueConvert());
        convert.SplitChars = ",;";
        Assert.Equal([-1, -2], (List<int>)convert.ToValue(typeof(List<int>), "1,2")!);
        Assert.Equal(-10, convert.ToValue(typeof(Level), "10"));
        Assert.Equal(new DateTime(2024, 3, 7), convert.ToValue(typeof(DateTime), "03/07/2024"));
        Assert.Equal("b", ((IDictionary)convert.ToValue(typeof(Dictionary<string, string>), "a;b")!)["a"]);
        Assert.Throws<Exception>(() => convert.ToValue(typeof(Dictionary<string, List<int>>), "a;1"));
        Assert.Throws<ArgumentException>(() => convert.SetValueConvert(typeof(int), new Negative()));
        Assert.Throws<NotImplementedException>(() => new DateTimeValueConvert().SetValueConvert(typeof(int), convert));
    }

    [Fact]
    public void AnEnumerationSTableIsMadeOnceInDeclarationOrder()
    {
        EnumParse table = EnumUtils.GetEnumParser(typeof(Level));
        Assert.Same(table, EnumUtils.GetEnumParser(typeof(Level)));
        Assert.Equal(["Value2", "Value1"], table.Names);
        Assert.Equal([11, 10], table.Numbers);
        Assert.Equal([Level.Value2, Level.Value1, null, null],
            [table.GetEnum("Value2"), table.GetEnum(10), table.GetEnum(12), table.GetEnum("x")]);
        Assert.Throws<InvalidCastException>(() => EnumUtils.GetEnumParser(typeof(System.Diagnostics.Tracing.EventKeywords)));
    }

    [Fact]
    public void AdaptersWorkOnContainersOfAnyElementType()
    {
        foreach (Type type in new[] { typeof(int[]), typeof(List<int>) })
        {
            IListValue bound = ListValueMaker.Make(type)!;
            bound.NewIns(3);
            bound[2] = 5;
            Assert.Equal((3, 5), (bound.Count, bound[2]));
            bound.SetIns(convert.ToValue(type, "7,8")!);
            Assert.Equal((2, 8), (bound.Count, bound[1]));
            Assert.Contains(" ins set failed, type mismatch System.String<->",
                Assert.Throws<NerithException>(() => bound.SetIns("")).Message);
            Assert.Throws<InvalidCastException>(() => bound[0] = "x");

            IListOpt free = ListOptMaker.Make(type)!;
            object ins = free.NewIns(2);
            free.Set(ins, 1, 9);
            Assert.Equal((2, 9), (free.GetCount(ins), free.Get(ins, 1)));
            Assert.Throws<InvalidCastException>(() => free.GetCount("x"));
        }

        ISetValue set = SetValueMaker.Make(typeof(HashSet<int>))!;
        set.NewIns();
        set.Add(1);
        set.Add(1);
        Assert.Equal(1, set.Count);
        Assert.Throws<NerithException>(() => set.SetIns(new List<int>()));
        Assert.Null(ListValueMaker.Make(typeof(HashSet<int>)));
        Assert.Null(SetValueMaker.Make(typeof(List<int>)));
        Assert.Throws<InvalidOperationException>(() => ListOptMaker.Make(typeof(string)));
    }

    [Fact]
    public void AnObjectIsFilledFromTexts()
    {
        var bean = new Bean();
        new BeanProtSet().SetBeanProt(
            new Dictionary<string, string> { ["intv"] = "123", ["strv"] = "str", ["Enumv"] = "Value1", ["hidden"] = "4" },
            "", bean, false);
        Assert.Equal((123, "str", Level.Value1, 4, 0), (bean.intv, bean.strv, bean.Enumv, bean.GetHidden(), bean.Level));

        var texts = new Dictionary<string, string> { ["cfg.intv"] = "5", ["cfg.level"] = "6", ["cfg.Strv"] = "x" };
        new BeanProtSet().SetBeanProt(texts, "cfg", bean, true);
        Assert.Equal((5, 6, "str"), (bean.intv, bean.Level, bean.strv));
        new BeanProtSet((_, text) => text + "!").SetBeanProt(new Dictionary<string, string> { ["strv"] = "a" }, null, bean, false);
        Assert.Equal("a!", bean.strv);
    }

    private sealed class Negative : IValueConvert
    {
        public object ToValue(Type t, string? str) => -int.Parse(str!);

        public void SetValueConvert(Type t, IValueConvert convert) => throw new NotSupportedException();
    }

    private class BeanBase
    {
        private int hidden = 0;

        public int GetHidden() => hidden;
    }

    private class Bean : BeanBase
    {
        public int intv;
        public string? strv;

        public int Level;

        public Level Enumv { get; private set; }

        public void SetLevel(int level) => Level = level;
    }
}
