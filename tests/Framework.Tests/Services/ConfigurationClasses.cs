/*
 * Supplies the container tests with beans and configuration classes, each shaped for one rule: a
 * well-formed factory method, a malformed one, or an optional member that another configuration
 * may fill. The tests register them by type and check the resulting beans or the error message.
 */
using battlelogic.clientframework;
using zorv.framework;
using zorv.ioc;
using zorv.scheduler;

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
    /// <summary>
    /// Refused because it is not virtual.
    /// </summary>
    [Bean]
    public Product Make() => new();
}

[Configuration]
public class MakesItself
{
    /// <summary>
    /// The bean would be its own factory, which the build reports as a creation loop.
    /// </summary>
    [Bean]
    public virtual MakesItself Make() => this;
}

[Configuration]
public class MakesNothing
{
    [Bean]
    public virtual Product? Make() => null;
}

[Configuration]
public class InternalMethod
{
    /// <summary>
    /// Virtual but not public, and refused with the same message as a method that isn't virtual.
    /// </summary>
    [Bean]
    internal virtual Product Make() => new();
}

[Configuration]
public class MakesProduct
{
    [Bean]
    public virtual Product Make() => new();
}

public class SealsMethod : MakesProduct
{
    /// <summary>
    /// Sealing the override is refused too, although the base method is well formed.
    /// </summary>
    public sealed override Product Make() => new();
}

public class FineProduct : Product;

public class NarrowsMarked : MakesProduct
{
    [Bean]
    public override FineProduct Make() => new();
}

public class NarrowsUnmarked : MakesProduct
{
    /// <summary>
    /// Carries no mark of its own, so the container has to go by the one on the base method.
    /// </summary>
    public override FineProduct Make() => new();
}

public class WantsProduct
{
    [Autowired(Required = false)]
    public Product? Product { get; private set; }
}

[Configuration]
public class WantsPartForProduct
{
    [Autowired(Required = false)]
    public IPart? Part { get; private set; }

    [Bean]
    public virtual Product MakeProduct() => new();
}

[Configuration]
public class WantsInVainForPart
{
    /// <summary>
    /// No bean in the tests offers this, so the configuration has to give up waiting before its
    /// part can be made.
    /// </summary>
    [Autowired(Required = false)]
    public IDisposable? None { get; private set; }

    [Bean]
    public virtual Part MakePart() => new();
}

/// <summary>
/// Makes the part that WantsPartForProduct waits for, while waiting for the product that one makes.
/// </summary>
[Configuration]
public class WantsProductForPart : WantsProduct
{
    [Bean]
    public virtual Part MakePart() => new();
}

[Configuration]
public class BadProcessorConfiguration
{
    /// <summary>
    /// Lacks the array parameter through which a processor receives its beans.
    /// </summary>
    [BeanPostProcess]
    public void Process()
    {
    }
}

[Configuration]
public class LivelyConfiguration
{
    [BeanInit]
    public virtual void Init()
    {
    }

    /// <summary>
    /// The signature is refused only when a BeanSchedulerDriver is registered as well; without one
    /// the class builds.
    /// </summary>
    [BeanScheduler]
    public virtual Task Tick() => Task.CompletedTask;

    [ServerMsg]
    public virtual void Handle()
    {
    }
}
