using System.Reflection;
using zorv.utils;

namespace zorv.ioc;

/// <summary>Reads the marks of bean classes.</summary>
internal sealed class BeanDefinitionMaker(BeanContainerBuilder builder)
{
    private const BindingFlags CreateFlags =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.DoNotWrapExceptions;

    // The classes whose definitions are being made, outermost first.
    private readonly List<Type> beanDefinitionLoopCheck = [];

    public BeanDefinition Make(Type type)
    {
        if (beanDefinitionLoopCheck.Contains(type))
        {
            string chain = string.Join("->", beanDefinitionLoopCheck.Select(outer => outer.FullName));
            throw new Exception($"bean definition create loop {chain} --> {type.Name}");
        }

        beanDefinitionLoopCheck.Add(type);
        try
        {
            var bean = new BeanDefinition
            {
                type = type,
                name = type.Name,
                newins = () => Activator.CreateInstance(type, CreateFlags, null, null, null),
                condition = MakeCondition(type),
            };
            foreach (FieldInfo field in Scanner.GetAllFields(type))
            {
                AddMember(bean, field, field.FieldType, field.SetValue);
            }

            foreach (PropertyInfo property in Scanner.GetAllProperties(type))
            {
                AddMember(bean, property, property.PropertyType, (ins, value) =>
                    property.SetValue(ins, value, BindingFlags.DoNotWrapExceptions, null, null, null));
            }

            if (type.IsDefined(typeof(ConfigurationAttribute), inherit: true))
            {
                bean.newins = ConfigurationBeanProxy.MakeFactory(type);
                bean.configurationBeans.AddRange(
                    BeanUtils.FindMethods(type, method => method.IsDefined(typeof(BeanAttribute), inherit: false))
                        .Select(method => MakeConfigurationBean(bean, method)));
            }

            return bean;
        }
        finally
        {
            beanDefinitionLoopCheck.RemoveAt(beanDefinitionLoopCheck.Count - 1);
        }
    }

    private static ICondition? MakeCondition(MemberInfo member) =>
        ConditionAttribute.MakeCondition(member.GetCustomAttribute<ConditionAttribute>(inherit: false));

    private void AddMember(BeanDefinition bean, MemberInfo member, Type type, Action<object, object?> setter)
    {
        if (member.GetCustomAttribute<AutowiredAttribute>(inherit: false) is { } autowired)
        {
            bean.autoWireMembers.Add(AutoWireDefition.MakeAutoWireDefition(autowired, type, setter));
            bean.hasArrayMember |= type.IsArray;
        }

        if (member.GetCustomAttribute<ValueAttribute>(inherit: false) is { } value)
        {
            bean.autoWireValues.Add(ValueDefintion.MakeValueDefintion(value, type, (ins, text) =>
            {
                if (text.Length > 0)
                {
                    setter(ins, builder.ValueConvert.ToValue(type, text));
                }
            }));
        }
    }

    private BeanDefinition MakeConfigurationBean(BeanDefinition configuration, MethodInfo method)
    {
        if (!ConfigurationBeanProxy.IsBeanMethod(method))
        {
            throw new Exception($"bean method must virtual object(void) [{configuration.type.FullName}.{method.Name}]");
        }

        BeanDefinition bean = Make(method.ReturnType);
        bean.name = method.GetCustomAttribute<BeanAttribute>(inherit: false)!.Name ?? method.Name;
        bean.newins = () => method.Invoke(configuration.ins, BindingFlags.DoNotWrapExceptions, null, null, null);

        // The method's condition alone decides, whatever the class of the bean says.
        bean.condition = MakeCondition(method);
        return bean;
    }
}
