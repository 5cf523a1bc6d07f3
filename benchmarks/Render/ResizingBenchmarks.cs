using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Engines;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Engine.Desktop;
using Engine.Tests.Graphics;

namespace Benchmarks.Render;

/// <summary>10,000 frames, each of another size: what lives on the device must not grow.</summary>
[Config(typeof(Once))]
public class ResizingBenchmarks
{
    private const int Frames = 10_000;

    private DesktopWindow m_Window = null!;
    private Crowd m_Crowd = null!;

    [GlobalSetup]
    public void SetUp()
    {
        m_Window = VirtualScreen.OpenWindow(54, 96);
        m_Crowd = new Crowd(m_Window.Graphics);
    }

    [Benchmark(OperationsPerInvoke = Frames)]
    public void Resized()
    {
        for (int i = 0; i < Frames; i++)
        {
            m_Crowd.RunResizedFrame(i);
            m_Window.Graphics.EndFrame();
            if (i is 99 or Frames - 1)
            {
                Console.WriteLine($"// After {i + 1} frames {m_Window.Graphics.Counters.LiveObjects} objects live on the device.");
            }
        }
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        m_Crowd.Dispose();
        m_Window.Dispose();
    }

    private sealed class Once : ManualConfig
    {
        public Once() => AddJob(Job.Default.WithToolchain(InProcessEmitToolchain.Instance).WithStrategy(RunStrategy.ColdStart)
            .WithWarmupCount(0).WithIterationCount(1).WithInvocationCount(1).WithUnrollFactor(1));
    }
}
