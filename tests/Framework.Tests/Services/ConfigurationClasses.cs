using zorv.ioc;

namespace Framework.Tests.Services;

// Configuration classes can't be nested in the tests that use them.

public class Product;

public interface IPart;

public class Part : IPart;

public class SparePart : IPart;

public class NeedsPart
{
    [Autowired]
    public IPart Part { get; private set; } = null!;
}

/// <summary>Makes a part when others already rely on the first being the only one.</summary>
[Configuration]
public class MakesSparePart
{
    [Bean]
    public virtual SparePart Make() => new();
}

[Configuration]
public class NotVirtual
{
    [Bean]
    public Product Make() => new();
}

[Configuration]
public class MakesItself
{
    [Bean]
    public virtual MakesItself Make() => this;
}

[Configuration]
public class MakesNothing
{
    [Bean]
    public virtual Product? Make() => null;
}
