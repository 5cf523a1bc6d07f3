using System.Reflection;
using System.Reflection.Emit;
using zorv.utils;

namespace Framework.Tests.Core;

public class ValidatorTests
{
    [Fact]
    public void MarksOfTheProtocolModuleAreCheckedInheritedOnesIncluded()
    {
        Assert.Empty(Validator.Validate(new object()));
        Assert.Equal("Type 'gameprotocol.IValidationAttribute, gameprotocol' could not be found.",
            Assert.Throws<Exception>(() => Validator.Validate("text")).Message);

        // The interface comes from a module that the framework only finds by name once it is loaded.
        var module = DynamicModule.Define("gameprotocol");
        var markInterface = DefineMarkInterface(module);
        var required = DefineMark(module, "Required", typeof(RequiredRule), markInterface);
        var shortText = DefineMark(module, "Short", typeof(ShortRule), markInterface);
        var model = DefineModel(module, "Model", typeof(ModelBase), required, shortText);
        var derived = DefineModel(module, "Derived", model);

        foreach (var type in new[] { model, derived })
        {
            var obj = (ModelBase)Activator.CreateInstance(type)!;
            obj.Stored = "fine";
            Assert.Empty(Validator.Validate(obj));
            obj.Stored = "much too long";
            Assert.Equal(["Property 'Text': too long"], Validator.Validate(obj));
            obj.Stored = null;
            Assert.Equal(["Property 'Text': missing", "Property 'Text': too long"], Validator.Validate(obj).Order());
        }
    }

    private static Type DefineMarkInterface(ModuleBuilder module)
    {
        const MethodAttributes slot = MethodAttributes.Public | MethodAttributes.Abstract | MethodAttributes.Virtual
            | MethodAttributes.HideBySig | MethodAttributes.NewSlot;
        var type = module.DefineType(
            "gameprotocol.IValidationAttribute", TypeAttributes.Public | TypeAttributes.Interface | TypeAttributes.Abstract);
        type.DefineMethod("IsValid", slot, typeof(bool), [typeof(object)]);
        type.DefineProperty("ErrorMessage", PropertyAttributes.None, typeof(string), null)
            .SetGetMethod(type.DefineMethod("get_ErrorMessage", slot | MethodAttributes.SpecialName, typeof(string), []));
        return type.CreateType();
    }

    private static Type DefineMark(ModuleBuilder module, string name, Type rule, Type markInterface)
    {
        var type = module.DefineType(name, TypeAttributes.Public, rule, [markInterface]);
        type.DefineDefaultConstructor(MethodAttributes.Public);
        return type.CreateType();
    }

    private static Type DefineModel(ModuleBuilder module, string name, Type baseType, params Type[] marks)
    {
        var type = module.DefineType(name, TypeAttributes.Public, baseType);
        var getter = type.DefineMethod(
            "get_Text",
            MethodAttributes.Public | MethodAttributes.Virtual | MethodAttributes.HideBySig | MethodAttributes.SpecialName,
            typeof(string),
            []);
        var code = getter.GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ldfld, typeof(ModelBase).GetField("Stored")!);
        code.Emit(OpCodes.Ret);
        var property = type.DefineProperty("Text", PropertyAttributes.None, typeof(string), null);
        property.SetGetMethod(getter);
        foreach (var mark in marks)
            property.SetCustomAttribute(new CustomAttributeBuilder(mark.GetConstructor([])!, []));
        return type.CreateType();
    }

    public abstract class ModelBase
    {
        public string? Stored;

        public abstract string? Text { get; }
    }

    [AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
    public class RequiredRule : Attribute
    {
        public virtual string ErrorMessage => "missing";

        public virtual bool IsValid(object? value) => value is not null;
    }

    [AttributeUsage(AttributeTargets.Property, AllowMultiple = true)]
    public class ShortRule : Attribute
    {
        public virtual string ErrorMessage => "too long";

        public virtual bool IsValid(object? value) => value is string { Length: < 10 };
    }
}
