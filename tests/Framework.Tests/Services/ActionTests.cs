using zorv.action;

namespace Framework.Tests.Services;

public class ActionTests
{
    /// <summary>The answer to a tick, and what was called in it.</summary>
    public static TheoryData<string, Func<Action, IAction>, (int Delta, int Left, int Calls, bool Finished)[]> Trees => new()
    {
        {
            "delay", _ => new DelayAction(100),
            [(0, 0, 0, false), (30, 0, 0, false), (-10, 0, 0, false), (100, 20, 0, true), (5, 5, 0, true)]
        },
        { "function after a delay", f => new DelayFuncAction(0, () => f()), [(0, 0, 0, false), (1, 0, 1, true), (9, 9, 0, true)] },
        { "no delay at all", _ => new RandomDelayAction(() => 0), [(7, 7, 0, true)] },
        { "function", f => new FuncAction(() => f()), [(50, 50, 1, true), (50, 50, 0, true)] },
        { "repeated delay", _ => new RepeatAction(3, new DelayAction(100)), [(250, 0, 0, false), (100, 50, 0, true)] },
        { "endless repeat", f => new RepeatAction(0, new FuncAction(() => f())), [(10, 10, 16, false), (10, 10, 16, false)] },
        { "periods", f => new RepeatFuncAction(100, 3, () => f()), [(250, 0, 2, false), (100, 50, 1, true)] },
        { "late periods", f => new RepeatFuncAction(100, 3, () => f()), [(1000, 700, 3, true)] },
        { "endless periods", f => new RepeatFuncAction(100, 0, () => f()), [(1000, 0, 10, false)] },
        {
            "sequence", f => Sequence(new DelayAction(100), new FuncAction(() => f()), new DelayAction(50)),
            [(120, 0, 1, false), (40, 10, 0, true)]
        },
        { "spawn", _ => new SpawnAction(new DelayAction(100), new DelayAction(30)), [(50, 0, 0, false), (60, 10, 0, true)] },
        { "empty spawn", _ => new SpawnAction(), [(5, 5, 0, true)] },
        {
            "more rounds than one tick runs, in a sequence",
            f => Sequence(new RepeatAction(20, new FuncAction(() => f())), new DelayAction(5)),
            [(10, 0, 16, false), (10, 5, 4, true)]
        },
        {
            "more rounds than one tick runs, in a repeat",
            f => new RepeatAction(2, new RepeatAction(20, new FuncAction(() => f()))),
            [(10, 0, 16, false), (10, 0, 20, false), (10, 10, 4, true)]
        },
        {
            "more rounds than one tick runs, in a spawn",
            f => new SpawnAction(new RepeatAction(20, new FuncAction(() => f()))),
            [(10, 0, 16, false), (10, 10, 4, true)]
        },
    };

    [Theory]
    [MemberData(nameof(Trees))]
    public void TicksFlowThroughATree(
        string name, Func<Action, IAction> make, (int Delta, int Left, int Calls, bool Finished)[] ticks)
    {
        int calls = 0;
        IAction action = make(() => calls++);

        // A reset action must behave like a new one.
        for (int run = 0; run < 2; run++, action.Reset())
        {
            foreach ((int Delta, int Left, int Calls, bool Finished) tick in ticks)
            {
                calls = 0;
                int left = action.Tick(tick.Delta);
                Assert.Equal((name, tick), (name, (tick.Delta, left, calls, action.IsFinished)));
            }
        }

        action.Cancel();
        calls = 0;
        Assert.Equal((true, 33, 0), (action.IsFinished, action.Tick(33), calls));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(8)]
    public void AFunctionThatCancelsItsActionIsNotCalledAgain(int maxRound)
    {
        int calls = 0;
        RepeatFuncAction action = null!;
        action = new RepeatFuncAction(100, maxRound, () =>
        {
            if (++calls == 3)
            {
                action.Cancel();
            }
        });
        Assert.Equal(450, action.Tick(750));
        Assert.Equal((3, true), (calls, action.IsFinished));
    }

    [Fact]
    public void ASpawnWaitsForWhatItsChildrenAdd()
    {
        var spawn = new SpawnAction();
        spawn.Actions.Add(new FuncAction(() => spawn.Actions.Add(new DelayAction(5))));
        Assert.Equal((0, false), (spawn.Tick(10), spawn.IsFinished));
        Assert.Equal((5, true), (spawn.Tick(10), spawn.IsFinished));

        SequenceAction earlier = Sequence();
        spawn = new SpawnAction(earlier, new FuncAction(() => earlier.Actions.Add(new DelayAction(5))));
        Assert.Equal((0, false), (spawn.Tick(10), spawn.IsFinished));
        Assert.Equal((5, true), (spawn.Tick(10), spawn.IsFinished));
    }

    [Fact]
    public void ATimerThatAddsItsSuccessorDoesNotHoldTheTick()
    {
        var spawn = new SpawnAction();
        int calls = 0;
        void AddTimer() => spawn.Actions.Add(new DelayFuncAction(10, () =>
        {
            Assert.InRange(++calls, 1, 2);
            AddTimer();
        }));

        AddTimer();
        Assert.Equal((0, 1), (spawn.Tick(16), calls));
        Assert.Equal((0, 2), (spawn.Tick(16), calls));
    }

    [Fact]
    public void AChildMayAddWhileItIsReset()
    {
        var spawn = new SpawnAction();
        var sequence = new SequenceAction();
        foreach ((IAction parent, List<IAction> children) in new (IAction, List<IAction>)[]
            { (spawn, spawn.Actions), (sequence, sequence.Actions) })
        {
            children.Add(new RandomDelayAction(() =>
            {
                children.Add(new DelayAction(1));
                return 1;
            }));
            parent.Reset();
            Assert.Equal(3, children.Count);
        }
    }

    [Fact]
    public void ACancelFromInsideATickHolds()
    {
        IAction root = null!;
        TickFuncAction Canceller() => new(_ =>
        {
            root.Cancel();
            return false;
        });
        SequenceAction sequence = Sequence(Canceller(), new DelayAction(100));
        foreach (IAction action in new IAction[] { new SpawnAction(new DelayAction(100), Canceller()), Canceller(), sequence })
        {
            root = action;
            root.Tick(10);
            Assert.True(root.IsFinished, root.DbgInfo());
        }

        sequence.Actions.Add(new DelayAction(4));
        Assert.Equal(6, sequence.Tick(10));
    }

    [Fact]
    public void DebugTextsShowTheWholeTree()
    {
        var wait = new DelayAction(100, "wait");
        wait.Tick(30);
        Assert.Equal("[name:wait finished:False curDelay:30 totalDelay:100]", wait.DbgInfo());
        Assert.Equal(
            "[name:SequenceAction finished:False curIdx:0 subact:[name: finished:False subact:[name:FuncAction finished:False]]"
            + " subact:[name:RepeatAction finished:False round:0/2 act:[name:RepeatFuncAction finished:False round:0/0 period:5]]]",
            Sequence(
                new SpawnAction(new FuncAction(() => { })),
                new RepeatAction(2, new RepeatFuncAction(5, 0, () => { }))).DbgInfo());
    }

    private static SequenceAction Sequence(params IAction[] actions)
    {
        var sequence = new SequenceAction();
        sequence.Actions.AddRange(actions);
        return sequence;
    }
}
