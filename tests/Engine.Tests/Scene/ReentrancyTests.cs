/*
 * Pins down the exact order of callbacks when a callback itself makes, hides, moves or destroys
 * objects. A test usually builds labelled Recorders with Make, plants an action in Recorder.Acts
 * under a text such as "a frame", drives the loop or the objects, and compares the text from
 * Recorder.Take. The constructor clears the static state of Recorder, since xUnit makes a new
 * instance for each test but statics outlive it.
 */
namespace Engine.Tests.Scene;

/// <summary>Steps that change the world while it changes.</summary>
public sealed class ReentrancyTests : IDisposable
{
    private readonly GameLoop m_Loop = new();

    public ReentrancyTests() => Recorder.Reset();

    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void WhatIsMadeWithinAFrameStartsBeforeItsFirstLateStep()
    {
        Make("a");
        // By the frame step the starts of this frame are over, so b waits for the next frame and
        // has no late step before its start.
        Recorder.Acts["a frame"] = () => Make("b");
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a create, a enable, a start, a frame, b create, b enable, a late", Recorder.Take());
        m_Loop.RunFrame(0.1f);
        Assert.Equal("b start, a frame, b frame, a late, b late", Recorder.Take());
    }

    [Fact]
    public void WhatIsMadeWhileOthersStartStartsInTheSameFrame()
    {
        Make("a");
        Recorder.Acts["a start"] = () => Make("b");
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a create, a enable, a start, b create, b enable, b start, a frame, b frame, a late, b late", Recorder.Take());
    }

    [Fact]
    public void AComponentThatGoesBeforeItStartsStartsOnceWhenItIsBack()
    {
        Recorder a = Make("a");
        // Off and on again before the first frame must not lead to two starts.
        a.Enabled = false;
        a.Enabled = true;
        Recorder b = Make("b");
        // a starts first, so b is switched off while its own start is still due: it gets a disable
        // step without a start, and the start follows once it is back.
        Recorder.Acts["a start"] = () => b.Enabled = false;
        Recorder.Take();
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a start, b disable, a frame, a late", Recorder.Take());
        b.Enabled = true;
        m_Loop.RunFrame(0.1f);
        Assert.Equal("b enable, b start, a frame, b frame, a late, b late", Recorder.Take());
    }

    [Fact]
    public void AComponentThatSwitchesItselfOffAndOnWhileItIsCreatedIsEnabledOnceAndAfter()
    {
        var obj = new SceneObject("a");
        obj.SetActive(false);
        Recorder a = obj.AddComponent<Recorder>();
        a.Label = "a";
        Recorder.Acts["a create"] = () =>
        {
            a.Enabled = false;
            a.Enabled = true;
            // A marker at the end of the action: the enable step has to come after it, not from
            // the switching inside the create step.
            Recorder.Steps.Add("created");
        };
        obj.SetActive(true);
        Assert.Equal("a create, created, a enable", Recorder.Take());
    }

    [Fact]
    public void AnObjectShownAgainWhileItIsHiddenRunsWhole()
    {
        Recorder a = Make("a");
        Make("b", a);
        Recorder.Take();
        // a is shown again before the hiding gets to b, so b has neither a disable nor an enable
        // step. a has left and come back, and therefore runs after b from here on.
        Recorder.Acts["a disable"] = () => a.Owner.SetActive(true);
        a.Owner.SetActive(false);
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a disable, a enable, b start, a start, b frame, a frame, b late, a late", Recorder.Take());
    }

    [Theory]
    [InlineData("a disable")]
    [InlineData("a destroy")]
    [InlineData("b destroy")]
    public void WhatJoinsAnObjectWhileItIsDestroyedGoesWithItAndWhatLeavesItStays(string step)
    {
        Recorder a = Make("a");
        Make("b", a);
        Recorder rescued = Make("rescued", a);
        SceneObject? late = null;
        Recorder? added = null;
        // Runs in the middle of the destruction, at the step that the theory names. It takes one
        // child out, adds a new child and a component if the owner still lives, and asks for the
        // same destruction again, which must not repeat it.
        Recorder.Acts[step] = () =>
        {
            rescued.Transform.SetParent(null);
            if (a.Owner.IsAlive())
            {
                late = new SceneObject("late");
                late.Transform.SetParent(a.Transform);
                added = a.Owner.AddComponent<Recorder>();
            }

            a.Owner.DestroyNow();
        };
        a.Owner.DestroyNow();

        Assert.False(late.IsAlive());
        Assert.False(added.IsAlive());
        Assert.True(rescued.IsAlive());
        Assert.True(rescued.IsActiveAndEnabled);
        Assert.Equal([rescued.Owner], m_Loop.World.Roots);
    }

    [Fact]
    public void ObjectsMayGoWhileTheyAreActivated()
    {
        var top = new SceneObject("top");
        top.SetActive(false);
        Recorder a = Make("a", top.Transform);
        Recorder b = Make("b", top.Transform);
        Recorder c = Make("c", top.Transform);
        // Runs before b and c have had any step. b is destroyed without ever being created, so it
        // logs nothing, and c is created only when it is switched on at the end.
        Recorder.Acts["a create"] = () =>
        {
            b.Owner.DestroyNow();
            c.Owner.SetActive(false);
        };
        Recorder.Acts["a enable"] = a.Owner.DestroyNow;
        top.SetActive(true);
        Assert.Equal("a create, a enable, a disable, a destroy", Recorder.Take());
        c.Owner.SetActive(true);
        Assert.Equal("c create, c enable", Recorder.Take());
    }

    [Fact]
    public void AnObjectQueuedForDestructionTwiceOrMovedSinceGoesOnce()
    {
        Recorder a = Make("a");
        Recorder b = Make("b");
        // Destroy only queues: the log shows b going through the whole frame first. Three
        // requests, one for the component and two for its object, and a move to another parent
        // still give one destroy step.
        b.Destroy();
        b.Owner.Destroy();
        b.Owner.Destroy();
        b.Transform.SetParent(a.Transform);
        Recorder.Take();
        // Queued while the queue is being worked off, and a still goes in the same frame.
        Recorder.Acts["b destroy"] = a.Owner.Destroy;
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a start, b start, a frame, b frame, a late, b late, b disable, b destroy, a disable, a destroy", Recorder.Take());
        Assert.Empty(m_Loop.World.Roots);
    }

    [Fact]
    public void AComponentCanNotComeBackWhileItIsDestroyed()
    {
        Recorder a = Make("a");
        Routine? last = null;
        // Tries to revive the component from its last steps. The routine waits for a condition
        // that is never true, so IsDone can only come from its being stopped.
        void Restart()
        {
            a.Enabled = false;
            a.Enabled = true;
            last = a.StartRoutine(stop => m_Loop.Until(() => false, stop));
        }

        Recorder.Acts["a disable"] = Restart;
        Recorder.Acts["a destroy"] = Restart;
        a.Destroy();
        m_Loop.RunFrame(0.1f);
        Assert.True(last!.IsDone);
        m_Loop.RunFrame(0.1f);
        Assert.Equal("a create, a enable, a start, a frame, a late, a disable, a destroy", Recorder.Take());
    }

    [Fact]
    public void WhatIsFoundMayBeDestroyedOnTheWay()
    {
        Recorder top = Make("top");
        Make("a", top);
        Make("b", top);
        // The world changes while the results are being walked, which must neither throw nor skip
        // b.
        foreach (Recorder found in m_Loop.World.FindAll<Recorder>().Where(r => r != top))
        {
            found.Owner.DestroyNow();
        }

        // Each turn adds another Recorder to the object being walked; the loop has to end all the
        // same.
        foreach (Recorder found in top.Owner.GetComponents<Recorder>())
        {
            found.Owner.AddComponent<Recorder>();
        }

        Assert.Empty(top.Transform.Children);
    }

    [Fact]
    public void SingletonsThatCallEachOtherBackToLifeDoNotKeepTheLoopFromClosing()
    {
        // Every destruction makes a successor, so a loop that closed only once its world was empty
        // would never finish.
        new SceneObject("phoenix", typeof(Phoenix));
        m_Loop.Dispose();
        Assert.Throws<InvalidOperationException>(() => GameLoop.Main);
    }

    /// <summary>
    /// The object stays inactive until its label and parent are set, because the create step comes
    /// with activation and is logged under the label. Below an inactive parent the steps wait until
    /// that parent is activated.
    /// </summary>
    private static Recorder Make(string label, Component? parent = null)
    {
        var obj = new SceneObject(label);
        obj.SetActive(false);
        Recorder recorder = obj.AddComponent<Recorder>();
        recorder.Label = label;
        obj.Transform.SetParent(parent?.Transform);
        obj.SetActive(true);
        return recorder;
    }

    private sealed class Phoenix : Component
    {
        protected override void OnDestroy() => new SceneObject("phoenix", typeof(Phoenix));
    }
}
