/*
 * Checks the bridge that lets code written for Java classes run against C# types. A type is
 * registered under a Java name; JavaClass and JavaObject then find its constructors, methods and
 * fields by name and arguments. Thing plays such a class here, and the player's activity runs work
 * on its UI thread.
 */
using Engine.Java;

namespace Engine.Tests.Java;

public sealed class JavaBridgeTests
{
    private static readonly JavaClass s_Class = new("test.Thing");

    /// <summary>
    /// xUnit makes an instance per test, so the same name is registered repeatedly and that must be
    /// harmless.
    /// </summary>
    public JavaBridgeTests() => JavaClasses.Register("test.Thing", typeof(Thing));

    [Fact]
    public void CallsFindTheMemberThatTakesTheirArguments()
    {
        var thing = new JavaObject("test.Thing", "box");
        // The argument's type picks the overload: 2 goes to add(int), "three" to add(string).
        thing.Call("add", 2);
        thing.Call("add", "three");
        var map = new JavaObject("java.util.HashMap");
        // The map must receive the Thing itself and not its JavaObject, or the cast in describe
        // would give "nothing".
        map.Call("put", "thing", thing);

        Assert.Equal("box 2 three", thing.Call<string>("text"));
        Assert.Equal("box 2 three", s_Class.CallStatic<string>("describe", map));
        // The brackets make this one argument that is null, not a missing list of arguments.
        Assert.Equal("nothing", s_Class.CallStatic<string>("describe", [null]));
        Assert.Equal("shared", s_Class.GetStatic<JavaObject>("instance").Call<string>("text"));
    }

    [Fact]
    public void WhatJavaDoesntHaveIsAClearError()
    {
        // Each call fails at another point of the lookup: class, constructor, static method,
        // static field, overload.
        string[] errors = [.. new Action[]
        {
            () => new JavaClass("test.Missing").CallStatic("x"),
            () => new JavaObject("test.Thing"),
            () => s_Class.CallStatic("text"),
            () => s_Class.GetStatic<string>("missing"),
            () => new JavaObject("test.Thing", "x").Call("add", 1.5, null),
        }.Select(a => Assert.Throws<JavaException>(a).Message)];

        Assert.Equal(
            [
                "Nothing plays the Java class \"test.Missing\".",
                "test.Thing has no constructor for ().",
                "Thing has no static method text().",
                "Thing has no static field missing.",
                "Thing has no method add(Double, null).",
            ],
            errors);
        // Assert.Throws wants the exact type, so an exception of the called method must come out
        // unwrapped.
        Assert.Throws<InvalidOperationException>(() => s_Class.CallStatic("fail"));
    }

    [Fact]
    public void TheUiThreadRunsCallsInOrderAndOutlivesAFault()
    {
        using var done = new ManualResetEventSlim();
        var order = new List<int>();
        JavaObject activity = new JavaClass("engine.player.JavaPlayer").GetStatic<JavaObject>("currentActivity");
        void Run(Action action) => activity.Call("runOnUiThread", new JavaRunnable(action));

        Run(() => order.Add(Environment.CurrentManagedThreadId));
        Run(() => throw new InvalidOperationException("on purpose"));
        Run(() => order.Add(Environment.CurrentManagedThreadId));
        // Queued last, so once it has run, the three before it have too.
        Run(done.Set);
        done.Wait();

        // Two entries prove that the thread went on after the exception between them.
        Assert.Equal(2, order.Count);
        Assert.Equal(order[0], order[1]);
        Assert.NotEqual(Environment.CurrentManagedThreadId, order[0]);
    }

    public sealed class Thing(string name)
    {
        /// <summary>
        /// The members bear lower-case names because calls look them up just as Java code spells
        /// them.
        /// </summary>
        public static readonly Thing instance = new("shared");

        private string m_Text = name;

        public static string describe(HashMap? map) => (map?.get("thing") as Thing)?.m_Text ?? "nothing";

        public static void fail() => throw new InvalidOperationException();

        public void add(int number) => m_Text += $" {number}";

        public void add(string text) => m_Text += $" {text}";

        public string text() => m_Text;
    }
}
