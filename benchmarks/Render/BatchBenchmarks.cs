using BenchmarkDotNet.Attributes;
using Engine.Desktop;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Tests.Graphics;

namespace Benchmarks.Render;

/// <summary>
/// Our own work in a frame of baked skeletons, against posing the same on the processor. The draws are counted afterwards,
/// on a real device. Run it with --inProcess.
/// </summary>
[MemoryDiagnoser]
public class BatchBenchmarks
{
    private Dancers m_Dancers = null!;

    [GlobalSetup(Target = nameof(Posed10000))]
    public void SetUpPosed() => (m_Dancers = new Dancers()).AddPosed(10_000);

    [GlobalSetup(Target = nameof(Batched10000))]
    public void SetUpMany() => (m_Dancers = new Dancers()).AddBatched(10_000);

    [GlobalSetup(Target = nameof(Batched1000))]
    public void SetUpFew() => (m_Dancers = new Dancers()).AddBatched(1000);

    [Benchmark(Baseline = true)]
    public void Posed10000() => m_Dancers.RunFrame();

    [Benchmark]
    public void Batched10000() => m_Dancers.RunFrame();

    [Benchmark]
    public void Batched1000() => m_Dancers.RunFrame();

    [GlobalCleanup(Target = nameof(Posed10000))]
    public void CleanUp() => m_Dancers.Dispose();

    [GlobalCleanup(Targets = [nameof(Batched10000), nameof(Batched1000)])]
    public void CountDraws()
    {
        using DesktopWindow window = VirtualScreen.OpenWindow(540, 960);
        m_Dancers.Loop.World.Rendering.Device = window.Graphics;
        m_Dancers.RunFrame();
        DeviceCounters counted = window.Graphics.Counters;
        Console.WriteLine($"// One frame: {counted.Draws} draws of {counted.Instances} skeletons.");
        CleanUp();
    }
}
