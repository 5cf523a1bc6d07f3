/*
 * Builds bean containers from types, ready instances and a module loaded from bytes, and checks
 * how beans are wired, started, merged and refused. Most tests go through the Build helpers, which
 * register types first and instances after them, then build over empty properties. Start-up is a
 * separate step: it happens only when a test calls Init on the BeanInitializer bean. Failures are
 * compared by their whole message, so a changed wording breaks these tests.
 */
using System.Reflection;
using System.Runtime.Loader;
using battlelogic.clientframework;
using nerithbase.zorv.scheduler;
using zorv.config;
using zorv.framework;
using zorv.ioc;
using zorv.scheduler;

namespace Framework.Tests.Services;

public class ContainerTests
{
    [Fact]
    public void AModuleFromBytesIsWiredOverItsParentAndLivesInOrder()
    {
        using Stream bytes = GetType().Assembly.GetManifestResourceStream("BattleModule.dll")!;
        // The types of this module are unknown when the tests are compiled, which is why its beans
        // are fetched by name and read through dynamic.
        Assembly module = new AssemblyLoadContext("battle", isCollectible: true).LoadFromStream(bytes);
        var journal = new List<string>();
        BeanContainer parent = LogicBeanBuilder.BuildLogicStateSync([journal]);
        var properties = new Properties(new Dictionary<string, string> { ["battle.size"] = "7", ["battle.replay"] = "" });
        BeanContainer container = LogicBeanBuilder.BuildLogic(parent, module, [], properties.Cfgs);

        dynamic replays = container.GetBean("ReplayController")!;
        Assert.Same(container.GetBean("lastReplay"), replays.Replay);
        Assert.Same(container.GetBean("MakeArena"), replays.Arena);
        Assert.Same(replays.Arena, replays.Replay.Arena);
        Assert.False(container.HasBean("MakeTutorial"));
        Assert.False(container.HasBean("Controller"));
        // A lookup by type doesn't reach into the parent, so the journal is found only after the
        // chain has been merged into one container.
        Assert.Null(container.GetBean<List<string>>());
        Assert.Same(journal, BeanContainer.MergeBeanContainer(container)!.GetBean<List<string>>());

        // The journal is shared with the module through the parent, so its lines prove the order:
        // Reset, Init and Start on the way up, then Stop, Uninit and Reset again on the way down.
        BeanInitializer life = container.GetBean<BeanInitializer>()!;
        life.Init();
        life.Uninit();
        Assert.Equal(
            [
                "arena of 7", "MoveController.Reset", "MoveController.Init", "MoveController.Start",
                "MoveController.Stop", "MoveController.Uninit", "MoveController.Reset",
            ],
            journal);
    }

    [Fact]
    public void AFailingStartUpStepEndsTheStartUp()
    {
        var journal = new List<string>();
        // Late would add its own line in Start, so a journal with only "failing" shows that
        // nothing ran after the failed step.
        BeanContainer container = Build([typeof(BeanInitializer)], new FailingStart(journal), new Late(journal));
        // Assert.Throws wants exactly this type, so the exception must come out as it was thrown,
        // without a reflection wrapper around it.
        Assert.Equal(
            "a failing start-up", Assert.Throws<Exception>(container.GetBean<BeanInitializer>()!.Init).Message);
        Assert.Equal(["failing"], journal);
        Assert.Equal(
            [$"Error ins={typeof(FailingStart).FullName} @desc=run init failed a failing start-up"],
            LogRecorder.Find("a failing start-up"));
    }

    [Fact]
    public void AProcessorSeesOnlyBeansWithItsMarkOrABaseClassThatHasIt()
    {
        // Late has no mark and must be left out, and so must the processor itself. DerivedBean
        // counts through its base class.
        var processor = new ComponentProcessor();
        var marked = new MarkedBean();
        var derived = new DerivedBean();
        Build([], processor, marked, new Late([]), derived);
        Assert.Equal([marked, derived], processor.Seen);
    }

    [Fact]
    public void MembersAreFilledByTypeNameAndArray()
    {
        var first = new Arrays();
        var second = new Arrays();
        var builder = new BeanContainerBuilder(null, new Properties(new Dictionary<string, string>()));
        builder.RegisterBean(first, "first");
        builder.RegisterBean(second, "second");
        builder.RegisterBean<Named>();
        BeanContainer container = builder.Build();

        // The three beans are first, second and the Named one. An array member takes every match,
        // including the bean that holds it, so first.All contains first.
        object[] all = container.GetBeans(typeof(object));
        Assert.Equal(3, all.Length);
        Assert.Equal(all, first.All);
        Assert.Equal(all, second.All);
        Assert.Empty(first.None);
        Assert.Same(second, container.GetBean<Named>("Named")!.Second);
        // Both Arrays beans are an IThing, so asking for a single one is an error, while GetBeans
        // returns them in the order of their registration.
        Assert.Equal("duplicate bean type IThing", Assert.Throws<Exception>(() => container.GetBean<IThing>()).Message);
        Assert.Equal([first, second], container.GetBeans<IThing>());

        // Beans are not found by a base class.
        Assert.False(container.HasBean(typeof(ArraysBase)));
        // Named isn't an IThing itself, so its processor gets just the two others.
        Assert.Equal([first, second], container.GetBean<Named>()!.Processed);
    }

    /// <summary>
    /// Both classes override Make with the narrower result FineProduct, one repeating the mark and
    /// one not. Either way there must be one bean under the name Make, of the narrower type.
    /// </summary>
    [Theory]
    [InlineData(typeof(NarrowsMarked))]
    [InlineData(typeof(NarrowsUnmarked))]
    public void AnOverrideThatNarrowsItsResultStillMakesOneBean(Type type)
    {
        BeanContainer container = Build([type]);
        object product = Assert.IsType<FineProduct>(container.GetBean("Make"));
        // Calling the factory method on the configuration bean must hand out the container's
        // product and not a new one, both through the base class and through the method that the
        // class itself declares.
        Assert.Same(product, ((MakesProduct)container.GetBean(type)!).Make());
        Assert.Same(product, type.GetMethod("Make", BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.Instance)!
            .Invoke(container.GetBean(type), null));
    }

    [Fact]
    public void OptionalMembersWaitForConfigurationsThatLackOneThemselves()
    {
        // A chain of waiting: WantsProduct needs the product of the second, which first waits for
        // the part of the third, which waits for a disposable that nobody has. Only when the third
        // does without can the other two be filled, in whichever order they are registered.
        Type[] types = [typeof(WantsProduct), typeof(WantsPartForProduct), typeof(WantsInVainForPart)];
        foreach (BeanContainer container in new[] { Build(types), Build([.. Enumerable.Reverse(types)]) })
        {
            Assert.NotNull(container.GetBean<WantsProduct>()!.Product);
            Assert.NotNull(container.GetBean<WantsPartForProduct>()!.Part);
        }

        // Two that wait for each other do without, and hold nobody up.
        BeanContainer circle = Build([typeof(WantsProduct), typeof(WantsPartForProduct), typeof(WantsProductForPart)]);
        // WantsProduct isn't part of the circle and must still get its product once the circle has
        // been broken.
        Assert.NotNull(circle.GetBean<WantsProduct>()!.Product);
    }

    [Fact]
    public void TheLogNamesAConfigurationByItsOwnClass()
    {
        // The space after the class name in the search text keeps a longer name that merely starts
        // the same from matching. Without a BeanSchedulerDriver the malformed Tick doesn't stop
        // this build.
        Build([typeof(BeanInitializer), typeof(LivelyConfiguration)]).GetBean<BeanInitializer>()!.Init();
        Assert.Equal(2, LogRecorder.Find($"ins={typeof(LivelyConfiguration).FullName} ").Length);
    }

    [Fact]
    public void ADefinitionNeedsAnInstanceOrAFactory()
    {
        BeanContainer Define(Thing? thing)
        {
            var builder = new BeanContainerBuilder(null, new Properties(new Dictionary<string, string>()));
            // The definition has no factory, so the instance is its only source, and with null
            // there is nothing to make the bean from.
            builder.RegisterBean(new BeanDefinition { ins = thing, name = "ready", type = typeof(Thing) });
            return builder.Build();
        }

        var ready = new Thing();
        Assert.Same(ready, Define(ready).GetBean<IThing>());
        Assert.Equal("logic error, bean instance null [ready]", Assert.ThrowsAny<Exception>(() => Define(null)).Message);
    }

    [Fact]
    public void ValuesComeFromThePropertiesOrTheDefault()
    {
        var cfgs = new Dictionary<string, string>
        {
            ["cfg.intv"] = "123456",
            ["cfg.intarr"] = "12,34,56",
            ["cfg.empty"] = "",
        };
        var bean = new Configured();
        var builder = new BeanContainerBuilder(null, new Properties(cfgs));
        builder.RegisterBean(bean, null);
        builder.Build();
        // The default starts after the first colon, so "${cfg.name:no:name}" gives "no:name". An
        // empty value leaves the member as it was: cfg.empty is set but empty, so neither it nor
        // the text "default" replaces "kept", and an empty default does the same.
        Assert.Equal((123456, "no:name", "kept", "kept"), (bean.Number, bean.Name, bean.Empty, bean.EmptyDefault));
        Assert.Equal([12, 34, 56], bean.Numbers);
    }

    /// <summary>
    /// Pairs an expected message with a build that must fail. The build is a function so that it
    /// runs inside the assertion and not while the cases are listed. Some cases depend on their
    /// order: MakesSparePart comes after NeedsPart, so the second IPart turns up when the first has
    /// already been wired in.
    /// </summary>
    public static TheoryData<string, Func<object>> BuildErrors => new()
    {
        {
            $"bean auto wire failed, left beans:{typeof(NeedsThing).FullName}[NeedsThing] "
            + $"missing required beans {typeof(IThing).FullName},\n",
            () => Build([typeof(NeedsThing)])
        },
        { "puzzle autowire IThing, expect 1 but find 2", () => Build([typeof(Arrays), typeof(Thing), typeof(NeedsThing)]) },
        {
            $"conflict bean autowire [{typeof(SparePart).FullName}]",
            () => Build([typeof(Part), typeof(NeedsPart), typeof(MakesSparePart)])
        },
        { "duplicate bean name Thing", () => Build([typeof(Thing), typeof(Thing)]) },
        { "duplicate bean in parent [Thing]", () => Build(Build([typeof(Thing)]), [typeof(Thing)]) },
        { "missing value properties [Unconfigured.cfg.none]", () => Build([typeof(Unconfigured)]) },
        { "value attribute format error [Int32.cfg.none]", () => Build([typeof(Misconfigured)]) },
        { "bean must class", () => Build([typeof(int)]) },
        { "configuration class [Nested] must be public class", () => Build([typeof(Nested)]) },
        { $"bean method must virtual object(void) [{typeof(NotVirtual).FullName}.Make]", () => Build([typeof(NotVirtual)]) },
        { $"bean method must virtual object(void) [{typeof(InternalMethod).FullName}.Make]", () => Build([typeof(InternalMethod)]) },
        { $"bean method must virtual object(void) [{typeof(SealsMethod).FullName}.Make]", () => Build([typeof(SealsMethod)]) },
        {
            $"bean processor method must void(T[]) {typeof(BadProcessorConfiguration).FullName}.Process",
            () => Build([typeof(BadProcessorConfiguration)])
        },
        {
            $"async method sign error {typeof(LivelyConfiguration).FullName}.Tick",
            () => Build([typeof(BeanSchedulerDriver), typeof(LivelyConfiguration)], new TaskSchedulerManager())
        },
        {
            $"server msg attribute method format error {typeof(LivelyConfiguration).FullName}.Handle",
            () => ServerMsgAttribute.CollectMethod(Build([typeof(LivelyConfiguration)]).GetBean<LivelyConfiguration>()!)
        },
        { $"bean definition create loop {typeof(MakesItself).FullName} --> MakesItself", () => Build([typeof(MakesItself)]) },
        { "logic error, bean instance null [Make]", () => Build([typeof(MakesNothing)]) },
        { $"bean processor method must void(T[]) {typeof(BadProcessor).FullName}.Process", () => Build([typeof(BadProcessor)]) },
        { "bean init method cant has parameter", () => Build([typeof(BeanInitializer), typeof(BadInit)]) },
        { "a failing constructor", () => Build([typeof(FailingConstructor)]) },
        {
            $"bean class [{typeof(Late).FullName}] has no public constructor without parameters",
            () => Build([typeof(Late)])
        },
    };

    /// <summary>
    /// ThrowsAny accepts derived exception types, so the message alone decides.
    /// </summary>
    [Theory]
    [MemberData(nameof(BuildErrors))]
    public void ABuildThatCanNotSucceedSaysWhy(string message, Func<object> build) =>
        Assert.Equal(message, Assert.ThrowsAny<Exception>(build).Message);

    [Fact]
    public void ChainsMergeUnlessTheyContradictThemselves()
    {
        // Makes a container with one property, k, and one bean, whose name is also its value.
        BeanContainer Link(BeanContainer? parent, string value, string bean) =>
            new(new Properties(new Dictionary<string, string> { ["k"] = value }), parent, [], new() { [bean] = bean });

        // Without a parent there is nothing to merge and the same container comes back. A property
        // may repeat along the chain if its value is the same, but a bean name may not, even for
        // an equal bean.
        BeanContainer root = Link(null, "same", "a");
        Assert.Same(root, BeanContainer.MergeBeanContainer(root));
        Assert.Equal("a", BeanContainer.MergeBeanContainer(Link(root, "same", "b"))!.GetBean("a"));
        Assert.Equal(
            "duplicate config key with name k",
            Assert.Throws<Exception>(() => BeanContainer.MergeBeanContainer(Link(root, "other", "b"))).Message);
        Assert.Equal(
            "duplicate bean with name a",
            Assert.Throws<Exception>(() => BeanContainer.MergeBeanContainer(Link(root, "same", "a"))).Message);

        // Each step becomes the child of the one before, so bean0 sits in the root, 127 containers
        // deep. That is the longest chain that merges; one more is refused.
        BeanContainer chain = Enumerable.Range(0, 127).Aggregate(
            (BeanContainer?)null, (parent, i) => Link(parent, "same", $"bean{i}"))!;
        Assert.True(BeanContainer.MergeBeanContainer(chain)!.HasBean("bean0"));
        Assert.Equal(
            "too many loop times",
            Assert.Throws<Exception>(() => BeanContainer.MergeBeanContainer(Link(chain, "same", "last"))).Message);
    }

    private static BeanContainer Build(Type[] types, params object[] beans) => Build(null, types, beans);

    /// <summary>
    /// With no properties at all, a value without a default can't be filled by this helper.
    /// Instances are registered without a name of their own.
    /// </summary>
    private static BeanContainer Build(BeanContainer? parent, Type[] types, params object[] beans)
    {
        var builder = new BeanContainerBuilder(parent, new Properties(new Dictionary<string, string>()));
        Array.ForEach(types, type => builder.RegisterBean(type));
        Array.ForEach(beans, bean => builder.RegisterBean(bean, null));
        return builder.Build();
    }

    private interface IThing;

    private class Thing : IThing;

    /// <summary>
    /// Arrays gets IThing only through this class, which shows that inherited interfaces count in a
    /// lookup although the base class itself does not.
    /// </summary>
    private class ArraysBase : IThing;

    private class Arrays : ArraysBase
    {
        [Autowired]
        public object[] All = null!;

        /// <summary>
        /// No bean matches, and an array member then becomes empty, where a required single member
        /// would fail the build.
        /// </summary>
        [Autowired]
        public IDisposable[] None = null!;
    }

    private class Named
    {
        /// <summary>
        /// Every bean fits the type object, so only the name decides which one is meant.
        /// </summary>
        [Autowired(Name = "second")]
        public object Second { get; private set; } = null!;

        public IThing[] Processed { get; private set; } = [];

        /// <summary>
        /// Adds to what is there instead of replacing it, so a second call with the same beans
        /// would show up as duplicates.
        /// </summary>
        [BeanPostProcess]
        private void Process(IThing[] things) => Processed = [.. Processed, .. things];
    }

    private class NeedsThing
    {
        /// <summary>
        /// Shows that a protected property is wired as well.
        /// </summary>
        [Autowired]
        protected IThing Thing { get; set; } = null!;
    }

    private class Configured
    {
        /// <summary>
        /// The container fills this field although it is readonly.
        /// </summary>
        [Value("${cfg.intv}")]
        public readonly int Number;

        [Value("${cfg.intarr}")]
        public readonly int[] Numbers = [];

        [Value("${cfg.name:no:name}")]
        public string Name { get; private set; } = "";

        [Value("${cfg.empty:default}")]
        public string Empty { get; private set; } = "kept";

        [Value("${cfg.none:}")]
        public string EmptyDefault { get; private set; } = "kept";
    }

    private class Unconfigured
    {
        [Value("${cfg.none}")]
        public int Number { get; set; }
    }

    private class Misconfigured
    {
        /// <summary>
        /// Without the surrounding "${" and "}" the text is refused as a format error, before any
        /// property is looked up.
        /// </summary>
        [Value("cfg.none")]
        public int Number { get; set; }
    }

    private class FailingConstructor
    {
        public FailingConstructor() => throw new Exception("a failing constructor");
    }

    [Component]
    private class MarkedBean;

    private sealed class DerivedBean : MarkedBean;

    private sealed class ComponentProcessor
    {
        public object[] Seen { get; private set; } = [];

        /// <summary>
        /// The array type lets any bean in, so the attribute is the only filter.
        /// </summary>
        [BeanPostProcess(WithAttribute = typeof(ComponentAttribute))]
        public void Process(object[] beans) => Seen = beans;
    }

    private class BadProcessor
    {
        /// <summary>
        /// A list is refused; the parameter has to be an array.
        /// </summary>
        [BeanPostProcess]
        public void Process(List<object> beans) => _ = beans;
    }

    private class BadInit
    {
        [BeanInit]
        public void Init(int level) => _ = level;
    }

    private class FailingStart(List<string> journal)
    {
        /// <summary>
        /// This step must come before the Start of an IStartable, or the journal would already hold
        /// "late".
        /// </summary>
        [BeanInit(BeanInitAttribute.ORDER_INIT)]
        public void Init()
        {
            journal.Add("failing");
            throw new Exception("a failing start-up");
        }
    }

    /// <summary>
    /// The constructor needs a journal, so this can be registered as an instance only. Registering
    /// the type is one of the build errors.
    /// </summary>
    private class Late(List<string> journal) : IStartable
    {
        public void Start() => journal.Add("late");

        public void Stop()
        {
        }
    }

    /// <summary>
    /// Public, yet refused, because it is nested in another class.
    /// </summary>
    [Configuration]
    public class Nested;
}
