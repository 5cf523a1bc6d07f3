using System.Reflection;

namespace zorv.ioc;

/// <summary>Makes the definitions of bean classes, and of the beans that configuration classes make.</summary>
internal sealed class BeanDefinitionMaker(BeanContainerBuilder builder)
{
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
            var marks = BeanClass.Of(type);
            var bean = new BeanDefinition
            {
                type = type,
                name = type.Name,
                newins = marks.NewInstance,
                condition = ConditionAttribute.MakeCondition(marks.Condition),
            };
            foreach (BeanClass.Member member in marks.Members)
            {
                AddMember(bean, member);
            }

            if (marks.UnfitBeanMethod is { } unfit)
            {
                throw new Exception($"bean method must virtual object(void) [{type.FullName}.{unfit.Name}]");
            }

            foreach (MethodInfo method in marks.BeanMethods)
            {
                bean.configurationBeans.Add(MakeConfigurationBean(bean, method));
            }

            return bean;
        }
        finally
        {
            beanDefinitionLoopCheck.RemoveAt(beanDefinitionLoopCheck.Count - 1);
        }
    }

    private void AddMember(BeanDefinition bean, BeanClass.Member member)
    {
        if (member.Autowired is not null)
        {
            bean.autoWireMembers.Add(
                AutoWireDefition.MakeAutoWireDefition(member.Autowired, member.Type, member.Setter));
            bean.hasArrayMember |= member.Type.IsArray;
        }

        if (member.Value is not null)
        {
            bean.autoWireValues.Add(ValueDefintion.MakeValueDefintion(member.Value, member.Type, (ins, text) =>
            {
                if (text.Length > 0)
                {
                    member.Setter(ins, builder.ValueConvert.ToValue(member.Type, text));
                }
            }));
        }
    }

    private BeanDefinition MakeConfigurationBean(BeanDefinition configuration, MethodInfo method)
    {
        BeanDefinition bean = Make(method.ReturnType);
        bean.name = method.GetCustomAttribute<BeanAttribute>(inherit: false)!.Name ?? method.Name;
        bean.newins = () => method.Invoke(configuration.ins, BindingFlags.DoNotWrapExceptions, null, null, null);

        // The method's condition alone decides, whatever the class of the bean says.
        bean.condition = ConditionAttribute.MakeCondition(
            method.GetCustomAttribute<ConditionAttribute>(inherit: false));
        return bean;
    }
}
