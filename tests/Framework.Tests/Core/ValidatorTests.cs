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
        ModuleBuilder module = DynamicModule.Define("gameprotocol");
        Type markInterface = DefineMarkInterface(module);
        Type required = DefineMark(module, "Required", typeof(RequiredRule), markInterface);
        Type shortText = DefineMark(module, "Short", typeof(ShortRule), markInterface);
        Type model = DefineModel(module, "Model", typeof(ModelBase), required, shortText);
        Type derived = DefineModel(module, "Derived", model);

        foreach (Type type in new[] { model, derived })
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
        TypeBuilder type = module.DefineType(
            "gameprotocol.IValidationAttribute", TypeAttributes.Public | TypeAttributes.Interface | TypeAttributes.Abstract);
        type.DefineMethod("IsValid", slot, typeof(bool), [typeof(object)]);
        type.DefineProperty("ErrorMessage", PropertyAttributes.None, typeof(string), null)
            .SetGetMethod(type.DefineMethod("get_ErrorMessage", slot | MethodAttributes.SpecialName, typeof(string), []));
        return type.CreateType();
    }

    private static Type DefineMark(ModuleBuilder module, string name, Type rule, Type markInterface)
    {
        TypeBuilder type = module.DefineType(name, TypeAttributes.Public, rule, [markInterface]);
        type.DefineDefaultConstructor(MethodAttributes.Public);
        return type.CreateType();
    }

    private static Type DefineModel(ModuleBuilder module, string name, Type baseType, params Type[] marks)
    {
        TypeBuilder type = module.DefineType(name, TypeAttributes.Public, baseType);
        MethodBuilder getter = type.DefineMethod(
            "get_Text",
            MethodAttributes.Public | MethodAttributes.Virtual | MethodAttributes.HideBySig | MethodAttributes.SpecialName,
            typeof(string),
            []);
        ILGenerator code = getter.GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ldfld, typeof(ModelBase).GetField("Stored")!);
        code.Emit(OpCodes.Ret);
        PropertyBuilder property = type.DefineProperty("Text", PropertyAttributes.None, typeof(string), null);
        property.SetGetMethod(getter);
        foreach (Type mark in marks)
        {
            property.SetCustomAttribute(new CustomAttributeBuilder(mark.GetConstructor([])!, []));
        }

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
