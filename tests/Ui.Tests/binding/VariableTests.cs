/*
 * Pins the Base64 form in which variables are stored and the rules for reading it back, then the
 * behaviour of Variable and VariableArray on top. DataConverter has one method per type, so Decode
 * and the first test pick it by reflection from the type of the expected value. Make creates a
 * Variable of a given kind through the nested Typed class.
 */
using System.Numerics;
using Engine;
using VariableBinding;

namespace Ui.Tests.binding;

public sealed class VariableTests
{
    /// <summary>
    /// The form does not say which type it holds: the Vector4 and the Rect have the same text, so
    /// the reader has to know the type.
    /// </summary>
    public static TheoryData<string, object> StoredValues => new()
    {
        { "AQ==", true },
        { "AA==", false },
        { "AQAAAA==", 1 },
        { "/////w==", -1 },
        { "AACAPw==", 1f },
        { "YWJj", "abc" },
        { "AACAPwAAgD8AAIA/AACAPw==", Color.White },
        { "AACAPwAAAEA=", new Vector2(1, 2) },
        { "AACAPwAAAEAAAEBA", new Vector3(1, 2, 3) },
        { "AACAPwAAAEAAAEBAAACAQA==", new Vector4(1, 2, 3, 4) },
        { "AACAPwAAAEAAAEBAAACAQA==", new Rect(1, 2, 3, 4) },
    };

    [Theory]
    [MemberData(nameof(StoredValues))]
    public void ValuesHaveTheirStoredForm(string stored, object value)
    {
        // Looks up the GetString overload for the value's runtime type, since here it is known
        // only as object.
        Assert.Equal(stored, typeof(DataConverter).GetMethod("GetString", [value.GetType()])!.Invoke(null, [value]));
        Assert.Equal(value, Decode(value.GetType(), stored));
    }

    /// <summary>
    /// Null, empty and malformed text give the type's default without throwing; for a colour that
    /// is white, and for a string the empty one.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("no-Base64")]
    [InlineData("AQ=")]
    public void WhatCannotBeReadGivesTheWholeDefault(string? stored)
    {
        object[] defaults = [false, 0, 0f, "", Color.White, Vector2.Zero, Vector3.Zero, Vector4.Zero, default(Rect)];
        Assert.All(defaults, value => Assert.Equal(value, Decode(value.GetType(), stored)));
    }

    [Fact]
    public void DataOfAnotherKindIsReadAsFarAsItReaches()
    {
        // Two floats are too few for a colour, so all of it becomes the default, not just the
        // missing part. The other way round, a vector takes the first two components of white, 1
        // and 1, and ignores the rest.
        string vector = DataConverter.GetString(new Vector2(0.25f, 0.5f));
        Assert.Equal(Color.White, DataConverter.ToColor(vector));
        Assert.Equal(new Vector2(1, 1), DataConverter.ToVector2(DataConverter.GetString(Color.White)));
        // One byte is too short for an int and gives 0, whereas a bool needs only the first byte
        // of the int 2, which is not zero.
        Assert.Equal(0, DataConverter.ToInt32(DataConverter.GetString(true)));
        Assert.True(DataConverter.ToBoolean(DataConverter.GetString(2)));
        Assert.Equal("\uFFFDa", DataConverter.ToString("/2E="));
    }

    [Fact]
    public void AVariableTakesOnlyItsKind()
    {
        using var loop = new GameLoop();
        var obj = new SceneObject("thing");
        Variable[] all = [.. Enum.GetValues<VariableType>().Select(Make)];
        // One value for each kind, in the numeric order of the enum; a new kind needs an entry at
        // its place here.
        object?[] values = [obj, obj, obj.Transform, true, 7, 0.5f, null, Color.Black, Vector2.One, Vector3.One, Vector4.One];
        for (int i = 0; i < all.Length; i++)
        {
            all[i].SetValue(values[i]);
            // A string set to null reads back as empty.
            Assert.Equal(values[i] ?? "", all[i].GetValue());
        }

        Assert.Equal((typeof(SceneObject), typeof(Transform)), (all[0].ValueType, all[2].ValueType));
        Assert.Throws<InvalidCastException>(() => all[1].SetValue(obj.Transform));
        Assert.Throws<InvalidCastException>(() => all[4].SetValue(1f));
        Assert.Throws<NullReferenceException>(() => all[5].SetValue(null));
        // The refused assignments above have left the earlier values in place.
        Assert.Equal((obj, 7, 0.5f), (all[1].GetObject<SceneObject>(), all[4].GetInt(), all[5].GetFloat()));
        Assert.Throws<InvalidCastException>(() => all[1].GetObject<Component>());
        Assert.Equal(
            "变量值类型不匹配, kVarType=Integer, this.variableType=Float",
            Assert.Throws<MethodAccessException>(() => all[5].GetInt()).Message);
        Assert.Throws<NotSupportedException>(() => Make((VariableType)11).GetValue());

        // Once the object is destroyed, ValueType falls back to the general type of the kind, yet
        // GetObject still returns the same reference.
        obj.DestroyNow();
        Assert.Equal((typeof(EngineObject), typeof(Component)), (all[0].ValueType, all[2].ValueType));
        Assert.Same(obj, all[0].GetObject<SceneObject>());
    }

    [Fact]
    public void TheFirstOfANameCountsAndAnAbsentListIsEmpty()
    {
        VariableArray array = new List<Variable> { new() { Name = "a" }, new() { Name = "b" }, new() { Name = "a" } };
        Assert.Same(array[0], array.Get("a"));
        // Names are compared with regard to case.
        Assert.Null(array.Get("A"));
        Assert.Empty(new VariableArray().Variables);
        Assert.False(new VariableArray().TryGet("a", out _));
    }

    /// <summary>
    /// Finds the reader by the type's runtime name, so an int goes to ToInt32 and a bool to
    /// ToBoolean; a type without such a method fails the test with an exception.
    /// </summary>
    private static object? Decode(Type type, string? stored)
    {
        string name = type == typeof(float) ? "ToSingle" : "To" + type.Name;
        return typeof(DataConverter).GetMethod(name, [typeof(string)])!.Invoke(null, [stored]);
    }

    private static Variable Make(VariableType kind) => new Typed(kind);

    /// <summary>
    /// Sets the inherited kind from a constructor, including numbers that the enum does not define,
    /// such as the 11 above.
    /// </summary>
    private sealed class Typed : Variable
    {
        public Typed(VariableType kind) => variableType = kind;
    }
}
