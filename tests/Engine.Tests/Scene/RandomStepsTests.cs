/*
 * Runs seeded random changes against a scene and checks, after every frame, that the hierarchy and
 * the components' callbacks still agree. For each seed the test makes a loop and a Chaos; Chaos
 * picks the changes, and each callback of a Life checks its own order and then asks Chaos for
 * another change, so changes nest inside the callbacks that they set off. A Life finds its Chaos
 * through a static property, which has to be set before the first object is made. Steps out of
 * order are gathered as text and asserted from the test body.
 */
using Engine.Ui;

namespace Engine.Tests.Scene;

/// <summary>Whatever steps do to the world, every component lives its life in order, and every object stays in its place.</summary>
public sealed class RandomStepsTests
{
    [Fact]
    public void NoMixtureOfChangesBreaksTheOrderOfLife()
    {
        for (int seed = 0; seed < 1000; seed++)
        {
            using var loop = new GameLoop();
            var chaos = new Chaos(seed);
            for (int frame = 0; frame < 10; frame++)
            {
                // One budget covers the change from outside and those that callbacks make during
                // it and during RunFrame.
                chaos.Budget = 40;
                chaos.Change(null);
                loop.RunFrame(0.1f);
                chaos.Check(loop.World);
            }

            // With no budget left, the callbacks that run while the loop closes change nothing, so
            // each created component must reach its destruction in this one pass.
            chaos.Budget = 0;
            loop.Dispose();
            Assert.All(chaos.Lives, l => Assert.True(l.IsOver, $"Seed {seed}: a component was left behind."));
        }
    }

    private sealed class Chaos
    {
        private readonly Random m_Random;
        /// <summary>
        /// Destroyed objects stay in the list, so later changes are also tried on them.
        /// </summary>
        private readonly List<SceneObject> m_Objects = [];
        private readonly int m_Seed;
        private int m_Depth;

        public Chaos(int seed)
        {
            m_Seed = seed;
            m_Random = new Random(seed);
            // Has to come before the objects below, because each Life reads the property as it is
            // constructed.
            Life.Chaos = this;
            for (int i = 0; i < 5; i++)
            {
                m_Objects.Add(new SceneObject($"{i}", typeof(Life)));
            }
        }

        public int Budget { get; set; }

        public List<Life> Lives { get; } = [];

        /// <summary>Steps out of order: a fault within a step would only be logged.</summary>
        public List<string> Faults { get; } = [];

        public void Change(Life? self)
        {
            // The budget falls on every call, even one that returns here: with 1 left, the first
            // call passes and leaves 0, the next one returns and leaves -1. The depth limit of 8
            // bounds recursion through callbacks. A call from a callback gives up half the time;
            // one from the test (null) doesn't roll for that.
            if (Budget-- <= 0 || m_Depth == 8 || (self != null && m_Random.Next(2) == 0))
            {
                return;
            }

            m_Depth++;
            // A third of the calls from callbacks aim at the very object whose step is running,
            // the hardest case for reentrancy.
            SceneObject obj = self != null && m_Random.Next(3) == 0 ? self.Owner : Any(m_Objects);
            SceneObject other = Any(m_Objects);
            try
            {
                Change(obj, other);
            }
            catch (Exception e) when (e is ObjectDisposedException or ArgumentException)
            {
                // Objects that are gone, and such as would hang below themselves.
            }

            m_Depth--;
        }

        public void Check(World world)
        {
            var seen = new HashSet<SceneObject>();
            foreach (SceneObject root in world.Roots)
            {
                Check(root, null, isActive: true, seen);
            }

            Check(Faults.Count == 0, $"out of order: {string.Join(", ", Faults)}");
            // Whatever is still alive must have been reached from the roots; seen.Add in the walk
            // also catches an object that hangs in two places.
            Check(m_Objects.TrueForAll(o => !o.IsAlive() || seen.Contains(o)), "an object was lost");
        }

        /// <summary>
        /// The seed in the message is enough to replay a failure, as it fixes the whole sequence of
        /// choices.
        /// </summary>
        public void Check(bool isRight, string fault) => Assert.True(isRight, $"Seed {m_Seed}: {fault}.");

        private void Change(SceneObject obj, SceneObject other)
        {
            switch (m_Random.Next(13))
            {
                case 0:
                    m_Objects.Add(new SceneObject("new", typeof(Life)));
                    break;
                case 1:
                    obj.AddComponent(m_Random.Next(2) == 0 ? typeof(Life) : typeof(UiLife));
                    break;
                case 2 or 3:
                    obj.SetActive(false);
                    break;
                case 4 or 5:
                    obj.SetActive(true);
                    break;
                case 6:
                    obj.Destroy();
                    break;
                case 7:
                    obj.DestroyNow();
                    break;
                case 8:
                    obj.Transform.SetParent(other.Transform);
                    break;
                case 9:
                    obj.Transform.SetParent(null);
                    break;
                // When the guard fails, no other case matches and nothing happens. It looks at the
                // direct children of the object to be copied, not at those of the new parent.
                case 10 when obj.Transform.Children.Count < 4:
                    m_Objects.Add(obj.Clone(other.Transform));
                    break;
                case 11:
                    obj.Transform.SiblingIndex = m_Random.Next(3);
                    break;
                case 12:
                    Life life = Any(Lives);
                    life.Enabled = !life.Enabled;
                    if (m_Random.Next(3) == 0)
                    {
                        life.Destroy();
                    }

                    break;
            }
        }

        /// <summary>
        /// Walks down the tree with isActive telling whether all ancestors are active. Below an
        /// object that is switched off, a child with ActiveSelf true is still expected to be
        /// inactive in the hierarchy, and its components off.
        /// </summary>
        private void Check(SceneObject obj, Transform? parent, bool isActive, HashSet<SceneObject> seen)
        {
            isActive &= obj.ActiveSelf;
            Check(
                seen.Add(obj) && obj.IsAlive() && obj.Transform.Parent == parent && obj.ActiveInHierarchy == isActive,
                $"{obj} stands wrong");
            foreach (Life life in obj.GetComponents<Life>())
            {
                Check(life.IsAlive() && life.IsOn == (isActive && life.Enabled), $"a component of {obj} is on or off against its switches");
            }

            foreach (Transform child in obj.Transform.Children)
            {
                Check(child.Owner, obj.Transform, isActive, seen);
            }
        }

        private T Any<T>(List<T> list) => list[m_Random.Next(list.Count)];
    }

    private class Life : Component
    {
        /// <summary>
        /// Taken once at construction, so a component keeps reporting to its own Chaos after the
        /// next seed has replaced the static one. Initializers run before the constructor body,
        /// which already uses it.
        /// </summary>
        private readonly Chaos m_Chaos = Chaos;
        private bool m_IsCreated;
        private bool m_IsStarted;
        private bool m_IsDestroyed;

        public Life() => m_Chaos.Lives.Add(this);

        public static Chaos Chaos { get; set; } = null!;

        public bool IsOn { get; private set; }

        /// <summary>
        /// A component that was never created owes no destruction, so it counts as over too.
        /// </summary>
        public bool IsOver => !m_IsCreated || m_IsDestroyed;

        protected override void OnCreate() => Step(!m_IsCreated, "create", () => m_IsCreated = true);

        protected override void OnEnable() =>
            Step(m_IsCreated && !IsOn && !m_IsDestroyed && IsActiveAndEnabled, "enable", () => IsOn = true);

        protected override void OnStart() => Step(IsOn && !m_IsStarted, "start", () => m_IsStarted = true);

        protected override void OnFrame() => Step(IsOn && m_IsStarted && IsActiveAndEnabled, "frame", () => { });

        protected override void OnLateFrame() => Step(IsOn && m_IsStarted && IsActiveAndEnabled, "late frame", () => { });

        protected override void OnDisable() => Step(IsOn && !m_IsDestroyed, "disable", () => IsOn = false);

        protected override void OnDestroy() => Step(m_IsCreated && !IsOn && !m_IsDestroyed, "destruction", () => m_IsDestroyed = true);

        /// <summary>
        /// The state is updated before the nested change, so that a callback set off by that change
        /// sees this step as done: a component destroyed from within its enable step gets its
        /// disable step with IsOn already true.
        /// </summary>
        private void Step(bool isInOrder, string name, Action follow)
        {
            if (!isInOrder)
            {
                m_Chaos.Faults.Add(name);
            }

            follow();
            m_Chaos.Change(this);
        }
    }

    [Requires(typeof(UiTransform))]
    private sealed class UiLife : Life;
}
