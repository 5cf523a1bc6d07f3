/*
 * Compares MethodInvoker with FastMethodInfo, on a method with a result and on one without; both
 * are made in advance, so only the calls are measured.
 */
using System.Reflection;
using BenchmarkDotNet.Attributes;
using zorv.utils;

namespace Benchmarks.Framework.Core;

/// <summary>Calls of a discovered method with two arguments.</summary>
[MemoryDiagnoser]
public class MethodCall
{
    /// <summary>
    /// GetMethod by name alone finds only public methods and throws on overloads, so both targets
    /// must stay public and single.
    /// </summary>
    private static readonly MethodInfo target = typeof(MethodCall).GetMethod(nameof(Handle))!;
    private static readonly MethodInfo voidTarget = typeof(MethodCall).GetMethod(nameof(Run))!;

    private readonly MethodInvoker peer = MethodInvoker.Create(target);
    private readonly MethodInvoker voidPeer = MethodInvoker.Create(voidTarget);
    private readonly FastMethodInfo method = new(target);
    private readonly FastMethodInfo voidMethod = new(voidTarget);
    /// <summary>
    /// Made once, so that boxing the 5 isn't part of any call.
    /// </summary>
    private readonly object?[] arguments = ["text", 5];

    public object Handle(string text, int number) => text;

    public void Run(string text, int number)
    {
    }

    [Benchmark(Baseline = true)]
    public object? Invoker() => peer.Invoke(this, arguments.AsSpan());

    [Benchmark]
    public object? Prepared() => method.Delegate(this, arguments);

    [Benchmark]
    public object? InvokerWithoutResult() => voidPeer.Invoke(this, arguments.AsSpan());

    [Benchmark]
    public object? PreparedWithoutResult() => voidMethod.Delegate(this, arguments);
}
