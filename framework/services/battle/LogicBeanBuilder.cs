using System.Reflection;
using zorv.config;
using zorv.framework;
using zorv.ioc;
using zorv.log;
using zorv.utils;

namespace battlelogic.clientframework;

/// <summary>Builds the bean containers of battle logic. Each has a <see cref="BeanInitializer"/> to start it.</summary>
public static class LogicBeanBuilder
{
    /// <summary>
    /// Namespace prefixes, separated by commas: component classes in them join the container. Blanks count, and an
    /// empty prefix matches every namespace.
    /// </summary>
    public static string CFG_SCAN_PKG_LOCAL = "battlelogic.system,battlelogic.controller";

    private static readonly FieldLogger log = FieldLogger.Guarded(nameof(LogicBeanBuilder));

    /// <summary>Builds a container of the given objects and the component classes of a module.</summary>
    public static BeanContainer BuildLogic(
        BeanContainer? parentContainer, Assembly asm, List<object> beans, IDictionary<string, string> properties)
    {
        BeanContainerBuilder builder = Start(parentContainer, beans, properties);
        foreach (Type type in Scanner.GetPackageTypes(asm, CFG_SCAN_PKG_LOCAL.Split(',')))
        {
            // An abstract component only hands its mark down.
            if (type.IsDefined(typeof(ComponentAttribute), inherit: true) && !type.IsAbstract)
            {
                log.Info().With("bean", type.FullName).Log("add bean");
                builder.RegisterBean(type);
            }
        }

        return builder.Build();
    }

    /// <summary>Builds a container of the given objects only.</summary>
    public static BeanContainer BuildLogicStateSync(List<object> beans) => Start(null, beans, new Dictionary<string, string>()).Build();

    private static BeanContainerBuilder Start(
        BeanContainer? parentContainer, List<object> beans, IDictionary<string, string> properties)
    {
        log.Info().Log("launch battle logic start");
        var builder = new BeanContainerBuilder(parentContainer, new Properties(properties));
        builder.RegisterBean<BeanInitializer>(FreeName(builder, nameof(BeanInitializer)));
        foreach (object bean in beans)
        {
            builder.RegisterBean(bean, null);
        }

        return builder;
    }

    // A parent made here has an initializer too, and names are unique across parents.
    private static string FreeName(BeanContainerBuilder builder, string name)
    {
        string free = name;
        for (int i = 2; builder.HasBean(free, AutowiredScope.ALL_CONTAINER); i++)
        {
            free = name + i;
        }

        return free;
    }
}
