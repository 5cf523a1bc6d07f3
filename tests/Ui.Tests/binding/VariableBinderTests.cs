using System.Numerics;
using CustomUi;
using Engine;
using Engine.Graphics;
using VariableBinding;

namespace Ui.Tests.binding;

public sealed class VariableBinderTests : IDisposable
{
    private const string Scene = """
        { "objects": [ { "name": "page", "components": [
            { "type": "CustomText" }, { "type": "VariableBinder", "m_Variables": { "variables": [
            { "name": "page", "variableType": "SceneObject", "objectValue": "." },
            { "name": "label", "variableType": "Component", "objectValue": ".:CustomText" },
            { "name": "icon", "objectValue": { "type": "Sprite", "resource": "shapes/circle" } },
            { "name": "flag", "variableType": "Boolean", "dataValue": "AQ==" },
            { "name": "count", "variableType": "Integer", "dataValue": "AQAAAA==" },
            { "name": "count", "variableType": "Integer", "dataValue": "/////w==" },
            { "name": "speed", "variableType": "Float", "dataValue": "AACAPw==" },
            { "name": "title", "variableType": "String", "dataValue": "YWJj" },
            { "name": "tint", "variableType": "Color" },
            { "name": "two", "variableType": "Vector2", "dataValue": "AACAPwAAAEA=" },
            { "name": "three", "variableType": "Vector3", "dataValue": "AACAPwAAAEAAAEBA" },
            { "name": "four", "variableType": "Vector4", "dataValue": "AACAPwAAAEAAAEBAAACAQA==" } ] } } ] } ] }
        """;

    private readonly GameLoop loop = new();
    private readonly ConsoleLog log = new();
    private readonly SceneObject page;

    public VariableBinderTests() => page = SceneFile.Parse(Scene, "page").Build(loop.World)[0];

    public void Dispose()
    {
        log.Dispose();
        loop.Dispose();
    }

    [Fact]
    public void GettersGiveTheValueOrZeroAndTellOnlyOfAMissingName()
    {
        Assert.Equal(
            [
                page, page.GetComponent<CustomText>(), Resources.Load<Sprite>("shapes/circle"), true, 1, 1f, "abc",
                Color.White, new Vector2(1, 2), new Vector3(1, 2, 3), new Vector4(1, 2, 3, 4),
            ],
            ReadAll(page));
        Assert.Throws<InvalidCastException>(() => page.GetComponentFromBinder<CustomText>("page"));
        Assert.Throws<MethodAccessException>(() => page.GetIntFromBinder("speed"));

        object?[] zeros = [null, null, null, false, 0, 0f, null, new Color(0, 0, 0, 0), Vector2.Zero, Vector3.Zero, Vector4.Zero];
        Assert.Equal(zeros, ReadAll(new SceneObject("no binder")));
        Assert.Empty(log.Take());

        Assert.Equal(zeros, ReadAll(new SceneObject("no variables", typeof(VariableBinder))));
        string[] errors = log.Take();
        Assert.Equal((zeros.Length, "Error: 获取绑定变量失败，name=page"), (errors.Length, errors[0]));
    }

    [Fact]
    public void BindsMarkedFieldsButNoPrivateOneFromAnAbstractBaseOn()
    {
        VariableBinder binder = page.GetVariableBinder()!;
        for (int round = 0; round < 3; round++)
        {
            var view = new View();
            binder.BindDataTo(view);
            Assert.Equal([null, 1f, null, true, 1, page, page.GetComponent<CustomText>(), "kept", Vector2.Zero], view.Values);
            if (round == 1)
            {
                VariableBinder.ClearFieldInfoCache();
            }
        }

        Assert.Empty(log.Take());
        Assert.Null(Assert.Throws<ArgumentNullException>(() => binder.BindDataTo(null!)).ParamName);
        Assert.Throws<ArgumentException>(() => binder.BindDataTo(new Misfit()));
    }

    private static object?[] ReadAll(SceneObject obj) =>
    [
        obj.GetSceneObjectFromBinder("page"), obj.GetComponentFromBinder<CustomText>("label"), obj.GetObjectFromBinder<Sprite>("icon"),
        obj.GetBoolFromBinder("flag"), obj.GetIntFromBinder("count"), obj.GetFloatFromBinder("speed"), obj.GetStringFromBinder("title"),
        obj.GetColorFromBinder("tint"), obj.GetVector2FromBinder("two"), obj.GetVector3FromBinder("three"),
        obj.GetVector4FromBinder("four"),
    ];

    private class BeyondTheAbstract : IBindableClass
    {
        [BindableField]
        private Sprite? icon;

        public virtual object?[] Values => [icon];
    }

    private abstract class Abstract : BeyondTheAbstract
    {
        [BindableField]
        protected float speed;

        [BindableField]
        private string? title;

        public override object?[] Values => [.. base.Values, speed, title];
    }

    private class Concrete : Abstract
    {
        [BindableField]
        private bool flag;

        public override object?[] Values => [.. base.Values, flag];
    }

    private sealed class View : Concrete
    {
        [BindableField]
        public int count;

        [BindableField]
        private SceneObject? page;

        [BindableField]
        private CustomText? label;

        [BindableField]
        private string unknown = "kept";

        private Vector2 two;

        public override object?[] Values => [.. base.Values, count, page, label, unknown, two];
    }

    private sealed class Misfit : IBindableClass
    {
        [BindableField]
        public int title;
    }
}
