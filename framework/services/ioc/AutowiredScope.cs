namespace zorv.ioc;

/// <summary>Where a bean or a property is looked for.</summary>
public enum AutowiredScope
{
    /// <summary>In the container being built, then in its parents.</summary>
    ALL_CONTAINER = 0,

    THIS_CONTAINER = 1,
}
