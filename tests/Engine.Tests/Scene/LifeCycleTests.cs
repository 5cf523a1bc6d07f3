/*
 * Checks when components get their steps: create, enable, start, frame, late, disable and destroy.
 * Recorder components write each step with their label to a static list, and Expect compares what
 * has gathered since the last call. A test therefore alternates between one action on the scene
 * and one Expect. Small components add an execution order, a required companion or exceptions.
 */
namespace Engine.Tests.Scene;

public sealed class LifeCycleTests : IDisposable
{
    /// <summary>
    /// Root and Child refer to each other, so references can only be resolved once both exist.
    /// m_Outside leads out of Root, which matters for cloning.
    /// </summary>
    private const string SceneText = """
        {
          "objects": [
            {
              "name": "Root",
              "components": [{ "type": "Recorder", "m_Label": "root", "m_Friend": "Root/Child:Recorder", "m_Outside": "#Other" }],
              "children": [
                { "name": "Child", "components": [{ "type": "Recorder", "m_Label": "child", "m_Friend": "#Root:Recorder" }] },
                { "name": "Hidden", "active": false, "components": [{ "type": "Recorder", "m_Label": "hidden" }] }
              ]
            },
            { "name": "Other" }
          ]
        }
        """;

    private readonly GameLoop m_Loop = new();

    /// <summary>
    /// The recorded steps are static and would otherwise carry over from the test before.
    /// </summary>
    public LifeCycleTests() => Recorder.Reset();

    public void Dispose() => m_Loop.Dispose();

    [Fact]
    public void StepsRunInOrderOverLoadCloneHideAndDestruction()
    {
        // All creates come before the first enable. Hidden is inactive and gets neither.
        SceneFile.Parse(SceneText, "test").Build(m_Loop.World);
        Expect("root create, child create, root enable, child enable");

        m_Loop.RunFrame(0.1f);
        Expect("root start, child start, root frame, child frame, root late, child late");

        SceneObject root = m_Loop.World.Find("Root")!;
        // Only now is Hidden created, as a component's create waits for its first activation.
        root.Transform.Find("Hidden")!.Owner.SetActive(true);
        Expect("hidden create, hidden enable");

        root.SetActive(false);
        Expect("root disable, child disable, hidden disable");
        m_Loop.RunFrame(0.1f);
        Expect("");

        // The copy of an inactive object is inactive too, so it sees no step until SetActive
        // below.
        SceneObject copy = root.Clone();
        copy.GetComponent<Recorder>()!.Label = "copy";
        // Destroy only marks the object: it is still created, enabled and run for one whole frame,
        // and goes after the late steps.
        copy.Transform.Find("Hidden")!.Owner.Destroy();
        copy.SetActive(true);
        Expect("copy create, child create, hidden create, copy enable, child enable, hidden enable");
        Recorder recorder = copy.GetComponent<Recorder>()!;
        // A reference within the cloned tree leads to the copy's own child, one that leads outside
        // stays with the same object.
        Assert.Same(copy.Transform.Find("Child")!.Owner, recorder.Friend!.Owner);
        Assert.Same(m_Loop.World.Find("Other"), recorder.Outside);

        // Fetched before the frame, because it can't be found afterwards.
        SceneObject hidden = copy.Transform.Find("Hidden")!.Owner;
        m_Loop.RunFrame(0.1f);
        Expect("copy start, child start, hidden start, copy frame, child frame, hidden frame, "
            + "copy late, child late, hidden late, hidden disable, hidden destroy");
        Assert.False(hidden.IsAlive());

        // The whole tree is disabled before any of it is destroyed, parents first.
        copy.DestroyNow();
        Expect("copy disable, child disable, copy destroy, child destroy");

        // Root has been inactive since above, so there is no disable. Hidden was created once and
        // so gets its destroy.
        root.DestroyNow();
        Expect("root destroy, child destroy, hidden destroy");
    }

    [Fact]
    public void AComponentThatWasNeverActiveSeesNoStep()
    {
        SceneFile.Parse(SceneText, "test").Build(m_Loop.World);
        // Drops the steps of Root and Child, so that only Hidden's could remain.
        Recorder.Steps.Clear();
        m_Loop.World.Find("Root")!.Transform.Find("Hidden")!.Owner.DestroyNow();
        Expect("");
    }

    [Fact]
    public void FrameStepsFollowTheExecutionOrderWheneverTheyJoin()
    {
        // Added in the wrong order on purpose. The Recorder has no label here, so its steps start
        // with a space.
        var obj = new SceneObject("A", typeof(Last), typeof(Recorder), typeof(First));
        m_Loop.RunFrame(0.1f);
        Expect(" create,  enable,  start, first,  frame, last,  late");
        obj.SetActive(false);
        obj.SetActive(true);
        // Joins after the others, yet its step must run before the Recorder's. Start isn't
        // repeated for components that were only re-enabled.
        new SceneObject("B", typeof(First));
        m_Loop.RunFrame(0.1f);
        Expect(" disable,  enable, first, first,  frame, last,  late");
    }

    [Fact]
    public void CompanionsComeAlongOnceAndFirst()
    {
        // The first Follower brings a Recorder with it, the listed Recorder is a second one, and
        // the last Follower finds one there and adds none.
        var obj = new SceneObject("A", typeof(Follower), typeof(Recorder), typeof(Follower));
        Assert.Equal(
            [typeof(Transform), typeof(Recorder), typeof(Follower), typeof(Recorder), typeof(Follower)],
            obj.Components.Select(c => c.GetType()));
        // Cloning copies the companions as they are and must not add them again.
        Assert.Equal(obj.Components.Select(c => c.GetType()), obj.Clone().Components.Select(c => c.GetType()));
        Assert.Throws<ArgumentException>(() => obj.AddComponent(typeof(Component)));
    }

    [Fact]
    public void AFaultyStepStopsNeitherTheFrameNorTheOthers()
    {
        var faults = new List<ConsoleMessage>();
        EngineConsole.Written += faults.Add;
        // Its create throws and its frame step is still called, which makes the two exceptions
        // expected below.
        new SceneObject("Bad", typeof(Faulty));
        new SceneObject("Good", typeof(Recorder));
        m_Loop.RunFrame(0.1f);
        EngineConsole.Written -= faults.Add;

        Assert.Contains("frame", string.Join(",", Recorder.Steps));
        Assert.Equal([ConsoleLevel.Exception, ConsoleLevel.Exception], faults.Select(f => f.Level));
    }

    /// <summary>
    /// Take also empties the list, otherwise each call would see the earlier steps again.
    /// </summary>
    private static void Expect(string steps)
    {
        Assert.Equal(steps, Recorder.Take());
    }

    [ExecutionOrder(-5)]
    private sealed class First : Component
    {
        protected override void OnFrame() => Recorder.Steps.Add("first");
    }

    [ExecutionOrder(10000)]
    private sealed class Last : Component
    {
        protected override void OnFrame() => Recorder.Steps.Add("last");
    }

    [Requires(typeof(Recorder))]
    private sealed class Follower : Component;

    private sealed class Faulty : Component
    {
        protected override void OnCreate() => throw new InvalidOperationException("create");

        protected override void OnFrame() => throw new InvalidOperationException("frame");
    }
}
