/*
 * Gives a container sample beans to find, make, condition and start, with a journal that records
 * which steps ran. BattleConfig makes arena and replay, the controllers add a line per step to the
 * injected list, and ReplayController depends on a bean called lastReplay.
 */
using zorv.framework;
using zorv.ioc;

namespace battlelogic.controller;

public interface IReferee;

public record Arena(int Size);

public record Replay(Arena Arena);

public class Tutorial;

[Configuration]
public class BattleConfig
{
    [Autowired]
    private readonly List<string> journal = null!;

    /// <summary>
    /// Without a battle.size setting the size is 3; "arena of 1" in the journal would mean that no
    /// value was injected.
    /// </summary>
    [Value("${battle.size:3}")]
    private readonly int size = 1;

    // Nobody referees; the beans below must be made all the same.
    [Autowired(Required = false)]
    public IReferee? Referee { get; private set; }

    [Bean]
    public virtual Arena MakeArena() => new(size);

    [Bean("lastReplay")]
    [Condition(OnValue = "battle.replay")]
    public virtual Replay MakeReplay() => new(MakeArena());

    /// <summary>
    /// Throws when made, so a container that overlooks the condition is found out at once.
    /// </summary>
    [Bean]
    [Condition(OnValue = "battle.tutorial")]
    public virtual Tutorial MakeTutorial() => throw new NotSupportedException();

    // Virtual, so that a proxy overrides it.
    [BeanInit(BeanInitAttribute.ORDER_SYSTEM)]
    public virtual void Announce() => journal.Add($"arena of {MakeArena().Size}");
}

/// <summary>Only hands its marks down.</summary>
[Component]
public abstract class Controller : IInitializer, IStartable
{
    [Autowired]
    protected List<string> Journal { get; private set; } = null!;

    public void Init() => Note("Init");

    public void Uninit() => Note("Uninit");

    public void Start() => Note("Start");

    public void Stop()
    {
        Note("Stop");
        throw new Exception("a failing stop, which must not keep the others from theirs");
    }

    [BeanInit(500)]
    [BeanUninit(500)]
    public virtual void Reset() => throw new NotSupportedException();

    /// <summary>
    /// Takes the name of the runtime type, so a MoveController writes "MoveController.Init" though
    /// Init stands in the base class.
    /// </summary>
    protected void Note(string step) => Journal.Add($"{GetType().Name}.{step}");
}

public class MoveController : Controller
{
    public override void Reset() => Note("Reset");
}

/// <summary>Waits for a bean that a configuration class makes late.</summary>
[Component]
[Condition(OnName = "lastReplay")]
public class ReplayController
{
    [Autowired(Name = "lastReplay")]
    public object Replay { get; private set; } = null!;

    [Autowired]
    public Arena Arena { get; private set; } = null!;
}
