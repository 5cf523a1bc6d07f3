/*
 * Builds a page with a VariableBinder from scene text and reads its variables in two ways: one by
 * one through the getters on the scene object, and all at once through BindDataTo, which fills the
 * marked fields of a view. Each test gets a page, game loop and console log of its own. ReadAll
 * calls every getter in a fixed order that the expected lists follow. The nested classes form a
 * chain of inheritance, and each Values adds its own fields after those of its base, so one list
 * shows what was bound at each level.
 */
using System.Numerics;
using CustomUi;
using Engine;
using Engine.Graphics;
using VariableBinding;

namespace Ui.Tests.binding;

public sealed class VariableBinderTests : IDisposable
{
    /// <summary>
    /// Some entries are there for their edge cases: count occurs twice and the first one counts,
    /// tint has no data and reads as white, and m_Icon names no variable type. The path "." is the
    /// page itself, and ".:CustomText" a component on it.
    /// </summary>
    private const string Scene = """
        { "objects": [ { "name": "page", "components": [
            { "type": "CustomText" }, { "type": "VariableBinder", "m_Variables": { "variables": [
            { "name": "m_Page", "variableType": "SceneObject", "objectValue": "." },
            { "name": "m_Label", "variableType": "Component", "objectValue": ".:CustomText" },
            { "name": "m_Icon", "objectValue": { "type": "Sprite", "resource": "shapes/circle" } },
            { "name": "m_Flag", "variableType": "Boolean", "dataValue": "AQ==" },
            { "name": "count", "variableType": "Integer", "dataValue": "AQAAAA==" },
            { "name": "count", "variableType": "Integer", "dataValue": "/////w==" },
            { "name": "speed", "variableType": "Float", "dataValue": "AACAPw==" },
            { "name": "m_Title", "variableType": "String", "dataValue": "YWJj" },
            { "name": "tint", "variableType": "Color" },
            { "name": "m_Two", "variableType": "Vector2", "dataValue": "AACAPwAAAEA=" },
            { "name": "three", "variableType": "Vector3", "dataValue": "AACAPwAAAEAAAEBA" },
            { "name": "four", "variableType": "Vector4", "dataValue": "AACAPwAAAEAAAEBAAACAQA==" } ] } } ] } ] }
        """;

    private readonly GameLoop m_Loop = new();
    private readonly ConsoleLog m_Log = new();
    private readonly SceneObject m_Page;

    public VariableBinderTests() => m_Page = SceneFile.Parse(Scene, "page").Build(m_Loop.World)[0];

    /// <summary>
    /// Stops listening before the loop is torn down, so nothing written during the teardown is
    /// noted.
    /// </summary>
    public void Dispose()
    {
        m_Log.Dispose();
        m_Loop.Dispose();
    }

    [Fact]
    public void GettersGiveTheValueOrZeroAndTellOnlyOfAMissingName()
    {
        Assert.Equal(
            [
                m_Page, m_Page.GetComponent<CustomText>(), Resources.Load<Sprite>("shapes/circle"), true, 1, 1f, "abc",
                Color.White, new Vector2(1, 2), new Vector3(1, 2, 3), new Vector4(1, 2, 3, 4),
            ],
            ReadAll(m_Page));
        // A variable that exists but has another type throws; zero values are for variables that
        // cannot be found.
        Assert.Throws<InvalidCastException>(() => m_Page.GetComponentFromBinder<CustomText>("m_Page"));
        Assert.Throws<MethodAccessException>(() => m_Page.GetIntFromBinder("speed"));

        // The missing colour is fully transparent, unlike the white of a colour variable without
        // data, and the missing string is null.
        object?[] zeros = [null, null, null, false, 0, 0f, null, new Color(0, 0, 0, 0), Vector2.Zero, Vector3.Zero, Vector4.Zero];
        // Without a binder the getters give zeros silently. With a binder that lacks the name, as
        // further down, each of the eleven calls also logs an error.
        Assert.Equal(zeros, ReadAll(new SceneObject("no binder")));
        Assert.Empty(m_Log.Take());

        Assert.Equal(zeros, ReadAll(new SceneObject("no variables", typeof(VariableBinder))));
        string[] errors = m_Log.Take();
        Assert.Equal((zeros.Length, "Error: 获取绑定变量失败，name=m_Page"), (errors.Length, errors[0]));
    }

    [Fact]
    public void BindsMarkedFieldsButNoPrivateOneFromAnAbstractBaseOn()
    {
        VariableBinder binder = m_Page.GetVariableBinder()!;
        // The first round starts the cache of field information, the second uses it, and the third
        // works after it was cleared; the result must be the same each time.
        for (int round = 0; round < 3; round++)
        {
            var view = new View();
            binder.BindDataTo(view);
            // From the base down: the private m_Icon and m_Title stay null, while the protected
            // speed and the private m_Flag of a concrete base are bound. A marked field without a
            // variable keeps its value and logs nothing, and the unmarked m_Two stays zero.
            Assert.Equal([null, 1f, null, true, 1, m_Page, m_Page.GetComponent<CustomText>(), "kept", Vector2.Zero], view.Values);
            if (round == 1)
            {
                VariableBinder.ClearFieldInfoCache();
            }
        }

        Assert.Empty(m_Log.Take());
        Assert.Null(Assert.Throws<ArgumentNullException>(() => binder.BindDataTo(null!)).ParamName);
        // The scene's speed is a Float, which does not go into an int field.
        Assert.Throws<ArgumentException>(() => binder.BindDataTo(new Misfit()));
    }

    /// <summary>
    /// m_Page has to stay first, since the test of missing names expects it in the first error.
    /// </summary>
    private static object?[] ReadAll(SceneObject obj) =>
    [
        obj.GetSceneObjectFromBinder("m_Page"), obj.GetComponentFromBinder<CustomText>("m_Label"),
        obj.GetObjectFromBinder<Sprite>("m_Icon"), obj.GetBoolFromBinder("m_Flag"), obj.GetIntFromBinder("count"),
        obj.GetFloatFromBinder("speed"), obj.GetStringFromBinder("m_Title"), obj.GetColorFromBinder("tint"),
        obj.GetVector2FromBinder("m_Two"), obj.GetVector3FromBinder("three"), obj.GetVector4FromBinder("four"),
    ];

    /// <summary>
    /// Sits above the abstract class, so its private field is left alone although the scene has an
    /// m_Icon.
    /// </summary>
    private class BeyondTheAbstract : IBindableClass
    {
        [BindableField]
        private Sprite? m_Icon;

        public virtual object?[] Values => [m_Icon];
    }

    private abstract class Abstract : BeyondTheAbstract
    {
        /// <summary>
        /// Protected, so it is bound even though its class is abstract; the private field next to
        /// it is not.
        /// </summary>
        [BindableField]
        protected float speed;

        [BindableField]
        private string? m_Title;

        public override object?[] Values => [.. base.Values, speed, m_Title];
    }

    /// <summary>
    /// Derives from the abstract class and is itself concrete, which is enough for its private
    /// field to be bound when the object is a View.
    /// </summary>
    private class Concrete : Abstract
    {
        [BindableField]
        private bool m_Flag;

        public override object?[] Values => [.. base.Values, m_Flag];
    }

    private sealed class View : Concrete
    {
        [BindableField]
        public int count;

        [BindableField]
        private SceneObject? m_Page;

        [BindableField]
        private CustomText? m_Label;

        [BindableField]
        private string m_Unknown = "kept";

        /// <summary>
        /// The scene has a variable of this name, but without the attribute the field is not
        /// touched.
        /// </summary>
        private Vector2 m_Two;

        public override object?[] Values => [.. base.Values, count, m_Page, m_Label, m_Unknown, m_Two];
    }

    private sealed class Misfit : IBindableClass
    {
        [BindableField]
        public int speed;
    }
}
