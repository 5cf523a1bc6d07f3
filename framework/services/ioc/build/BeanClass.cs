using System.Reflection;
using System.Runtime.CompilerServices;
using zorv.utils;

namespace zorv.ioc;

/// <summary>
/// What the marks on a class say. They are read once for each class, because a game builds a container for each battle.
/// </summary>
internal sealed class BeanClass
{
    private static readonly ConditionalWeakTable<Type, BeanClass> classes = [];

    private BeanClass(Type type)
    {
        Condition = type.GetCustomAttribute<ConditionAttribute>(inherit: false);
        Member[] members =
        [
            .. Scanner.GetAllFields(type).Select(field => new Member(field, field.FieldType, field.SetValue)),
            .. Scanner.GetAllProperties(type).Select(property => new Member(
                property,
                property.PropertyType,
                (ins, value) => property.SetValue(ins, value, BindingFlags.DoNotWrapExceptions, null, null, null))),
        ];
        Members = Array.FindAll(members, member => member.Autowired is not null || member.Value is not null);
        if (type.IsDefined(typeof(ConfigurationAttribute), inherit: true))
        {
            NewInstance = ConfigurationBeanProxy.MakeFactory(type);
            BeanMethods = BeanUtils.FindMethods(type, method => method.IsDefined(typeof(BeanAttribute), inherit: false));

            // What counts is the last override, which need not carry the mark itself.
            UnfitBeanMethod = BeanMethods.Find(method => !ConfigurationBeanProxy.IsBeanMethod(LastOverride(type, method)));
        }
        else
        {
            NewInstance = type.GetConstructor([]) is { } constructor
                ? ConstructorInvoker.Create(constructor).Invoke
                : () => throw new MissingMethodException(
                    $"bean class [{type.FullName}] has no public constructor without parameters");
        }

        IndexTypes = [.. Objects.GetInterfaces(type).Append(type).Append(typeof(object)).Distinct()];
    }

    public ConditionAttribute? Condition { get; }

    /// <summary>The marked fields, then the marked properties.</summary>
    public Member[] Members { get; }

    public Func<object?> NewInstance { get; }

    /// <summary>Of a configuration class, the methods that make beans.</summary>
    public List<MethodInfo> BeanMethods { get; } = [];

    /// <summary>The first of them that a proxy can't keep to one object.</summary>
    public MethodInfo? UnfitBeanMethod { get; }

    /// <summary>The types by which a bean of this class is found: its interfaces, itself and object, but no base class.</summary>
    public Type[] IndexTypes { get; }

    public static BeanClass Of(Type type) => classes.GetValue(type, key => new BeanClass(key));

    private static MethodInfo LastOverride(Type type, MethodInfo method) =>
        Scanner.GetAllMethods(type).First(other => BeanUtils.FirstDeclaration(other) == BeanUtils.FirstDeclaration(method));

    /// <summary>A field or property.</summary>
    public sealed class Member(MemberInfo member, Type type, Action<object, object?> setter)
    {
        public Type Type { get; } = type;

        public Action<object, object?> Setter { get; } = setter;

        public AutowiredAttribute? Autowired { get; } = member.GetCustomAttribute<AutowiredAttribute>(inherit: false);

        public ValueAttribute? Value { get; } = member.GetCustomAttribute<ValueAttribute>(inherit: false);
    }
}
